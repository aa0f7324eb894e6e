/*
 * Builds one scene that puts the engine's features side by side: repeated fills, meshes, effects,
 * canvases, clipping, masks, sprites, tweens, a skeleton and physics. create() calls one function
 * after another, and each adds its exhibit to the view. They share a few helpers: cut() lays paper
 * shapes over their shadows, everyFrame() drives movement from the clock, and onTouch() joins a
 * sound to an answer. Physics starts while the blocks are added and runs until destroy() stops it.
 */
#include "engine.hpp"

#include <cmath>
#include <map>
#include <nlohmann/json.hpp>

#include "engine/audio/audio.hpp"
#include "engine/display/sprite.hpp"
#include "engine/display/text.hpp"
#include "engine/files/files.hpp"
#include "engine/physics/physics.hpp"
#include "engine/run.hpp"
#include "engine/scene/scenes.hpp"
#include "engine/skeleton/skeleton.hpp"
#include "engine/touch/touch.hpp"
#include "lib/graphics/shader.hpp"

namespace scenes {
namespace {

using namespace engine;

constexpr Color ink{0.23, 0.16, 0.15}, tomato{0.89, 0.34, 0.18}, cream{1, 0.96, 0.9}, shade{0.2, 0.09, 0.05, 0.22};
constexpr double lawn = 1900;  // where things stand

/// The numbers of some papers in assets/images/textures.
enum Paper {
  sunflower = 1,
  red = 2,
  blue = 3,
  dots = 100,
  stars = 102,
  stripes = 104,
  hearts = 105,
  daisies = 730,
  bricks = 901,
  wood = 902,
  white = 1060,
  plum = 1064,
  leaves = 1070,
  scales = 2710,
  green = 3000,
  rose = 3001,
  gold = 6000,
  fish = 9013,
  clouds = 9019,
  grass = 9021
};

Json readJson(const std::string& file) {
  return parseJson(run().files->read("assets/" + file, Directory::resource).value()).value();
}

// Throws at once for a file that can't be loaded, so the callers can use the texture without a
// check.
TextureRef picture(const std::string& file, Wrap wrap = Wrap::clamp) {
  if (auto texture = run().textures->load("assets/" + file, Directory::resource, wrap)) return texture;
  throw Error("There is no picture " + file);
}

// The value itself is the file's name: stars loads large/102.jpg. The texture has to repeat,
// because cut() may make the pattern smaller than the shape.
TextureRef paper(Paper number) {
  return picture("images/textures/large/" + std::to_string(number) + ".jpg", Wrap::repeat);
}

std::shared_ptr<Group> addGroup(Group& parent, const char* name, Point place, double rotation = 0) {
  auto group = parent.add<Group>();
  group->name = name;
  group->setPosition(place);
  group->setRotation(rotation);
  return group;
}

/// Adds a shape that is filled with a paper, above its shadow. The paper's pattern repeats every `size` units.
template <class T, class... Args>
std::shared_ptr<T> cut(Group& parent, Paper number, double size, const Args&... args) {
  // Both get the same arguments, and the shadow comes first so that it lies below. Only the upper
  // shape is returned, and moving it leaves the shadow behind; put the pair in a group when both
  // must move.
  auto shadow = parent.add<T>(args...), shape = parent.add<T>(args...);
  shadow->setColor(shade);
  shadow->translate(3, 6);
  shape->setFill(paper(number));
  // The scale is the pattern's share of the shape: a size of 512 on a width of 1024 gives 0.5, so
  // the pattern appears twice. Neither side of the shape may be zero.
  shape->setFillScale(size / shape->width(), size / shape->height());
  return shape;
}

// Moving the mesh by its offset puts the corners at the coordinates given, so cut() can place a
// triangle just like a rectangle or a circle.
struct Triangle : Mesh {
  Triangle(Point a, Point b, Point c) : Mesh({a, b, c}, {0, 1, 2}) { setPosition(offset()); }
};

/// Calls `step` with the clock's time, now and in every frame for as long as the object lives.
void everyFrame(DisplayObject& object, std::function<void(double seconds)> step) {
  // The first call sets the pose before anything is drawn. Because the object owns the listener, a
  // step may hold the object and its children by plain reference; a shared pointer to the object
  // would keep it alive in a circle.
  step(run().now / 1000);
  object.own(run().events.listen<FrameEvent>([=](FrameEvent& e) { step(e.time / 1000); }));
}

/// Plays a sound and calls `answer` whenever a finger comes down on the object.
void onTouch(DisplayObject& object, const std::string& sound, std::function<void()> answer) {
  // The sound is loaded once, when the listener is made, and not at each touch.
  object.listen<TouchEvent>([=, sound = run().audio->load("assets/audios/" + sound)](TouchEvent& touch) {
    if (touch.phase == TouchPhase::began) {
      run().audio->play(sound);
      answer();
    }
    return true;
  });
}

/// Shows shapes with papers as repeated fills.
void addLandscape(Group& view) {
  const auto [width, height] = run().screen.visible;
  cut<Rectangle>(view, clouds, 1024, 768, 1024, width, height);
  // Circles 1800 wide stand 1500 apart, so they overlap. The dips between them lie near y = 1653,
  // above the upper edge of the grass at 1830, and no gap opens. The next row is shifted so that
  // its tops fall between these.
  for (double x = -3000; x < 4600; x += 1500) cut<Circle>(view, leaves, 512, x + 200, 2150, 900);
  for (double x = -3000; x < 4600; x += 1500) cut<Circle>(view, green, 512, x + 1150, 2330, 950);
  // Half the height is added to the centre, so the upper edge stays at lawn - 70 on a screen of
  // any height.
  cut<Rectangle>(view, grass, 512, 768, lawn - 70 + height / 2, width, height);
}

/// Shows meshes and text.
void addTitle(Group& view) {
  const Paper papers[] = {red, dots, sunflower, daisies, hearts, stars, stripes};
  // Enough flags to pass both edges: a width of 1536 gives 5 + 1 = 6, so 13 flags, the outer ones
  // 840 from the middle.
  const int half = static_cast<int>(run().screen.visible.width / 2 / 140) + 1;
  for (int i = -half; i <= half; ++i) {
    // The string hangs in a parabola: `along` runs from -1 to 1, and the ends are 100 higher than
    // the middle. The slope is the curve's derivative turned into degrees; with half = 6 the last
    // flag tilts by about -13.6.
    const double along = double(i) / half, slope = -200 * along / (half * 140) * 180 / M_PI;
    auto flag = addGroup(view, "flag", {768 + i * 140.0, run().screen.origin.y + 120 - 100 * along * along}, slope);
    // The cloth has a group of its own so that it can flutter without the band. Its upper edge
    // lies at y = 0, which scaling leaves in place.
    auto cloth = flag->add<Group>();
    // Adding `half` keeps the index from going below zero, since i starts at -half.
    cut<Triangle>(*cloth, papers[(i + half) % 7], 300, Point{-60, 0}, Point{60, 0}, Point{0, 140});
    flag->add<Rectangle>(0, 0, 144, 7)->setColor(cream);
    everyFrame(*flag, [i, &cloth = *cloth](double t) { cloth.setYScale(0.94 + 0.06 * std::sin(3 * t + i)); });
  }
  auto sign = addGroup(view, "title", {768, 380}, -2);
  cut<Rectangle>(*sign, white, 512, 0, 0, 1020, 170);
  auto seam = sign->add<Rectangle>(0, 0, 990, 140);
  seam->setFilled(false);
  seam->setStroke(5, {0.95, 0.72, 0.29});
  sign->add<Text>("Paper playground", 0, -4, Font::app, 104)->setColor(tomato);

  auto way = addGroup(view, "effects", {1130, 520}, 3);
  cut<Rectangle>(*way, gold, 512, 0, 0, 260, 84);
  way->add<Text>("Effects", 0, -3, Font::app, 52)->setColor(ink);
  onTouch(*way, "tap.mp3", [] { run().scenes->go("engine_effects"); });
}

/// Shows a composite fill under an effect: gold foil in the shape of a stamp.
void addStars(Group& view, Point place) {
  auto foil = view.add<Rectangle>(place.x, place.y, 200, 200);
  foil->name = "stars";
  foil->setFill(picture("images/brushes/brush13.png"), paper(gold));
  foil->setEffect(lib::shader::composites::texture_ignore);
  // The place serves as the phase, so foils at different x turn out of step.
  everyFrame(*foil, [&foil = *foil, phase = place.x](double t) {
    foil.setRotation(10 * std::sin(t + phase));
    for (const char* scale : {"scaleX", "scaleY"}) foil.setEffectParameter(scale, 0.5 + 0.05 * std::sin(2 * t));
  });
}

/// Paints half-transparent dabs whose colour runs through the rainbow.
struct Brush {
  // A copy of the brush shares this canvas but has fingers and a hue of its own.
  std::shared_ptr<CanvasTexture> canvas;
  std::map<TouchId, Point> fingers = {};
  double hue = 0;

  void stroke(Point from, Point to) {
    // About one dab every 4 units, and at least one, so a finger that doesn't move still leaves a
    // dot. A distance of 10 gives 3 dabs. Counting from 1 leaves out the start, which the stroke
    // before has painted already.
    const int dabs = 1 + static_cast<int>(std::hypot(to.x - from.x, to.y - from.y) / 4);
    for (int i = 1; i <= dabs; ++i) {
      const Point place = from + (to - from) * (double(i) / dabs);
      // The shifts set red, green and blue about a third of a turn apart. Each value stays between
      // 0.22 and 0.98, and a full round of colours takes about 251 dabs.
      const auto wave = [&](double shift) { return float(0.6 + 0.38 * std::cos(hue - shift)); };
      canvas->list().add<Circle>(place.x, place.y, 18)->setColor({wave(0), wave(2.1), wave(4.2), 0.3});
      hue += 0.025;
    }
    // The order matters: the dabs are drawn onto the canvas first and then dropped from the list.
    // If they stayed, the next stroke would paint them again, and being half transparent they
    // would grow denser.
    canvas->render();
    canvas->list().clear();
  }
};

/// Shows a canvas that fingers paint on.
void addEasel(Group& view) {
  auto easel = addGroup(view, "easel", {400, 860}, -3);
  for (double side : {-1, 1})
    cut<Rectangle>(*addGroup(*easel, "leg", {side * 210, 130}, side * -6), wood, 512, 0, 0, 40, 960);
  cut<Rectangle>(*easel, white, 512, 0, 0, 620, 520);
  cut<Rectangle>(*easel, wood, 512, 0, 275, 680, 44);
  easel->add<Text>("Paint here!", 0, 205, Font::app, 52)->setColor(ink);
  Brush brush{run().textures->makeCanvas(620, 520, run().screen.ratio)};
  const auto heart = [](double t) {
    return Point{16 * std::pow(std::sin(t), 3),
                 -13 * std::cos(t) + 5 * std::cos(2 * t) + 2 * std::cos(3 * t) + std::cos(4 * t) - 7} *
           10;
  };
  // 63 short strokes. The last one ends at 6.3, just past a full turn, so the outline closes.
  for (double t = 0; t < 2 * M_PI; t += 0.1) brush.stroke(heart(t), heart(t + 0.1));

  auto sheet = easel->add<Image>(brush.canvas);
  sheet->name = "sheet";
  // The listener keeps its own brush and changes it from touch to touch, hence `mutable`. The hue
  // goes on from where the heart ended.
  sheet->listen<TouchEvent>([brush](TouchEvent& touch) mutable {
    // Keeps the finger's later events coming to the sheet even when it slides off the edge.
    run().touches->setFocus(*touch.target, touch.id);
    const Point place = touch.target->toLocal(touch.point());
    // A new finger starts at its present place, so its first stroke is a single dot. For a known
    // finger try_emplace leaves the stored place alone, and the stroke runs from there to the new
    // one.
    Point& last = brush.fingers.try_emplace(touch.id, place).first->second;
    brush.stroke(std::exchange(last, place), place);
    // Forgets the finger after its last stroke. Otherwise a later touch with the same id would
    // draw a line from the old place.
    if (touch.phase == TouchPhase::ended || touch.phase == TouchPhase::cancelled) brush.fingers.erase(touch.id);
    return true;
  });
}

/// Shows a rotated container that clips something moving.
void addKite(Group& view) {
  auto kite = addGroup(view, "kite", {1000, 700});
  auto tail = kite->add<Group>();
  // The beads all start at one point; the step below strings them out by their index in the tail.
  for (int i = 0; i < 6; ++i) cut<Circle>(*addGroup(*tail, "bead", {}), i % 2 ? sunflower : red, 300, 0, 0, 24 - 2 * i);
  cut<Rectangle>(*addGroup(*kite, "rim", {}, 45), white, 512, 0, 0, 254, 254);
  auto sail = kite->add<Container>(230, 230);
  sail->setRotation(45);
  // The group turns back the 45 degrees of the sail, so the water lies level with the kite while
  // the sail clips it to a diamond.
  auto water = cut<Rectangle>(*addGroup(*sail, "water", {}, -45), fish, 400, 0, 0, 800, 400);
  everyFrame(*kite, [&kite = *kite, &tail = *tail, &water = *water](double t) {
    kite.setRotation(12 + 7 * std::sin(t));
    // Runs from -200 to 200 and jumps back. The jump is exactly one pattern of 400, so it can't be
    // seen, and with a width of 800 the water covers the sail at both ends.
    water.setX(std::fmod(50 * t, 400) - 200);
    for (int i = 0; i < tail.count(); ++i)
      tail.child(i).setPosition(6 * i * std::sin(2.5 * t - i), 200 + 46 * i - i * i);
  });
}

/// Shows a mask over something that moves.
void addTower(Group& view) {
  const std::string folder = "psd/game_hide_and_seek/images/";
  auto tower = addGroup(view, "tower", {1290, 1190});
  cut<Rectangle>(*tower, bricks, 400, 0, 235, 360, 870);
  cut<Triangle>(*tower, scales, 400, Point{-220, -190}, Point{220, -190}, Point{0, -440});
  auto window = addGroup(*tower, "window", {0, 10});
  window->setScale(0.62);
  auto room = window->add<Group>();
  // The mask belongs to the room, so it cuts off the cat as well. The window's frame is added
  // outside the room, above it, and stays whole.
  room->setMask(picture(folder + "frame1_mask.png"));
  room->add<Image>(picture(folder + "frame1.png"));
  auto cat = room->add<Image>(picture(folder + "cat.png"), Size{390, 345});
  cat->name = "cat";
  window->add<Image>(picture(folder + "window1.png"));
  everyFrame(*cat,
             [&cat = *cat](double t) { cat.setPosition(40 + 90 * std::sin(0.7 * t), 160 - 100 * std::cos(1.4 * t)); });
}

/// Shows an animated sprite, and a tween when it is touched.
void addFlower(Group& view) {
  std::vector<Sheet::Frame> frames;
  for (const Json& frame : readJson("images/sprite/sheet/smile.json"))
    frames.push_back({frame["x"], frame["y"], frame["width"], frame["height"]});
  // The stem comes before the flower and reaches up to lawn - 220, behind the petals, whose lower
  // edge is at lawn - 144.
  cut<Rectangle>(view, scales, 200, 170, lawn - 90, 18, 260);
  auto flower = addGroup(view, "flower", {170, lawn - 270});
  // Eight petals, 45 degrees apart. Neighbouring centres are about 64 apart and a petal is 84
  // wide, so the ring has no gaps.
  for (int i = 0; i < 8; ++i)
    cut<Circle>(*flower, rose, 300, 84 * std::cos(i * M_PI / 4), 84 * std::sin(i * M_PI / 4), 42);
  auto face = flower->add<Sprite>(loadSheet("assets/images/sprite/smile.png", frames),
                                  std::vector<Sprite::Sequence>{{.name = "moods", .frames = {1, 3}, .time = 3000}});
  face->setScale(0.8);
  face->play();
  onTouch(*flower, "tap.mp3", [&flower = *flower] {
    flower.setScale(1.4);
    run().tweens->to(flower, {.time = 900, .easing = Easing::outElastic, .xScale = 1, .yScale = 1});
  });
}

/// Returns the template skeleton with its dances, dressed in one role's limbs and a few pieces for a head.
std::shared_ptr<skeleton::SkeletonData> readDancer() {
  Json document = readJson("spine/shape/roles1/template/export/skeleton.json");
  const Json role = readJson("spine/shape/roles1/boy1/export/skeleton.json");
  // The role's slots and skins replace the template's before the head is built, because
  // addToHead() appends to them. The template's other entries, such as the animations, stay.
  document["slots"] = role["slots"];
  document["skins"] = role["skins"];
  const auto addToHead = [&](const std::string& part, double x, double y, double scale) {
    // The slot's name includes x, since both eyes use the same picture and would otherwise share
    // one slot. The path names the attachment and also leads the loader below to the file.
    const std::string slot = part + std::to_string(x), path = "thumbnails/" + part + "_large";
    const TextureRef paper = picture(path + ".png");
    document["slots"].push_back({{"name", slot}, {"bone", "head"}, {"attachment", path}});
    document["skins"]["default"][slot][path] = {{"x", x},
                                                {"y", y},
                                                {"scaleX", scale},
                                                {"scaleY", std::abs(scale)},
                                                {"width", paper->width()},
                                                {"height", paper->height()}};
  };
  // Later slots lie above earlier ones, so the face comes first and the hair last. The negative
  // scale mirrors the left eye for the other side; scaleY takes its absolute value, so the eye
  // isn't turned upside down.
  addToHead("face/3", 0, 160, 0.8);
  addToHead("eye/1_l", -72, 160, 0.7);
  addToHead("eye/1_l", 72, 160, -0.7);
  addToHead("mouth/1", 0, 65, 0.8);
  addToHead("hair/2", 0, 255, 0.85);
  // The pieces of the head are found from the root of the assets, and the limbs in the role's own
  // folder.
  const auto load = [](const std::string& path) {
    return picture((path.starts_with("thumbnails/") ? "" : "spine/shape/roles1/boy1/images/") + path + ".png");
  };
  const auto read = skeleton::readSkeleton(document, {.picture = load});
  if (!read) throw Error(read.error);
  return read.data;
}

/// Shows a skeleton. Each slot is a mesh of two triangles.
class Dancer : public Group {
 public:
  Dancer() : body_(readDancer()), state_(body_.data()) {
    state_.mixAll(0.2);
    state_.set(0, "home1", true);
    // Makes one mesh for each slot, in the order of the slots. step() finds a mesh by that index,
    // so the dancer must have no other children before or between them. The corners are all zero
    // until the first step, which everyFrame() takes at once; the meshes must exist by then.
    for (const auto& slot : body_.slots())
      add<Mesh>(std::vector<Point>(4), std::vector<std::uint32_t>{0, 1, 2, 0, 2, 3})
          ->setFill(std::static_pointer_cast<Texture>(slot.attachment->picture));
    everyFrame(*this, [this](double t) { step(t - std::exchange(last_, t)); });
    // The greeting plays once, and the queued dance then loops until the next touch.
    onTouch(*this, "play/greeting.mp3", [this] {
      state_.set(0, "greeting");
      state_.add(0, "home2", true);
    });
  }

 private:
  // Each stage needs the one before: the time moves on, the animation poses the bones, the world
  // transforms follow from the pose, and only then are the corners right. A mesh has room for four
  // corners per slot.
  void step(double seconds) {
    state_.update(seconds);
    state_.apply(body_);
    body_.updateWorld();
    for (int i = 0; const auto& slot : body_.slots())
      std::ranges::transform(body_.cornersOf(slot), static_cast<Mesh&>(child(i++)).edit().begin(), [](auto& corner) {
        return Mesh::Vertex{float(corner.x), float(corner.y), float(corner.u), float(corner.v)};
      });
  }

  // Must be declared before state_, which is built from its data.
  skeleton::Skeleton body_;
  skeleton::AnimationState state_;
  // Set before the constructor's body runs, so the first step measures from the dancer's creation
  // and not from the clock's zero.
  double last_ = run().now / 1000;
};

/// Shows a pile of bodies that jump at a touch.
void addBlocks(Group& view) {
  Physics& physics = *run().physics;
  physics.start();
  auto pile = addGroup(view, "pile", {});
  const auto wall = [&](double x, double y, double width, double height) {
    auto box = pile->add<Rectangle>(x, y, width, height);
    box->setVisible(false);
    physics.addBody(*box, BodyKind::fixed);
  };
  // The floor's upper edge is at lawn + 60, and the inner edges of the side walls are at x = 0 and
  // 1536. The side walls reach up to y = -2500, so a jumping block can't leave over them easily;
  // there is no ceiling.
  wall(768, lawn + 160, 2000, 200);
  wall(-100, 0, 200, 5000);
  wall(1636, 0, 200, 5000);

  const Paper papers[] = {red, blue, plum, sunflower, green, rose};
  // A pyramid of three, two and one, measured from lawn - 150. The lowest blocks start 145 above
  // their resting height, so the pile drops into place.
  const Point places[] = {{1060, 0}, {1210, 0}, {1365, 0}, {1130, -170}, {1290, -190}, {1215, -380}};
  for (int i = 0; i < 6; ++i) {
    auto block = addGroup(*pile, "block", places[i] + Point{0, lawn - 150}, i * 2 - 5);
    cut<Rectangle>(*block, papers[i], 512, 0, 0, 130, 130)->setStroke(7, cream);
    // The letters follow the places from the bottom up: D, E and F below, then B and C, with A on
    // top.
    block->add<Text>(std::string(1, "DEFBCA"[i]), 0, -2, Font::app, 100)->setColor(cream);
    const BodyRef body = physics.addBody(*block, BodyKind::dynamic);
    onTouch(*block, "drop_block.mp3", [body] {
      // One random number sets both drift and spin, so they share a direction: 0.5 gives 150 to
      // the right and a spin of 200. The upward speed is the same each time, negative because y
      // grows downwards.
      const double side = std::uniform_real_distribution(-1.0, 1.0)(run().random);
      body->setVelocity({300 * side, -1400});
      body->setAngularVelocity(400 * side);
    });
  }
}

}  // namespace

void EngineScene::create(const std::any&) {
  // Later exhibits lie above earlier ones, so the landscape has to come first.
  addLandscape(view());
  addTitle(view());
  addStars(view(), {130, 390});
  addStars(view(), {1400, 560});
  addEasel(view());
  addTower(view());
  addKite(view());
  addFlower(view());
  auto dancer = view().add<Dancer>();
  dancer->name = "dancer";
  dancer->setPosition(660, lawn + 60);
  dancer->setScale(0.85);
  addBlocks(view());
}

// The simulation belongs to the run and not to the view, so removing the scene's objects wouldn't
// end it.
void EngineScene::destroy() { run().physics->stop(); }

}  // namespace scenes
