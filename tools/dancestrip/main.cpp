// Shows dances as strips of pictures, so that whoever writes one sees it at once.
//   dancestrip ROOT OUT.png COURSE[+COURSE...][,COURSE...] ANIMATION[/PICTURES]...
// Courses with a plus dance side by side. Ten pictures a second, or as many as asked for.
#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <nlohmann/json.hpp>
#include <numbers>
#include <sstream>

#include "engine/skeleton/skeleton.hpp"

namespace {

using engine::Bounds;
using engine::Json;
using engine::Point;
using namespace engine::skeleton;

// Set once by main before anything is loaded.
std::filesystem::path shapes;  // where skeletons and their pictures are

std::string read(const std::filesystem::path& file) {
  std::ifstream in(file);
  if (!in) throw std::runtime_error("cannot read " + file.string());
  return {std::istreambuf_iterator<char>(in), {}};
}

using Surface = std::shared_ptr<cairo_surface_t>;
// Takes over the caller's reference; the surface is destroyed with the last copy of the pointer.
Surface surface(cairo_surface_t* made) { return {made, cairo_surface_destroy}; }

// Each file is decoded once and its surface shared by all who ask for it, so nobody may paint on
// it.
Surface picture(const std::filesystem::path& file) {
  static std::map<std::string, Surface> known;
  Surface& found = known[file];
  if (!found) found = surface(cairo_image_surface_create_from_png(file.c_str()));
  return found;
}

/// Draws the way the app does: places by the bones' matrices, turns and scales by their sums and products.
void draw(cairo_t* cr, const Skeleton& skeleton) {
  for (const Slot& slot : skeleton.slots()) {
    if (!slot.attachment) continue;
    const Attachment& region = *slot.attachment;
    const Bone& bone = *slot.bone;
    const Point at = bone.world.apply({region.x, region.y});
    const double x = bone.totalScaleX * region.scaleX, y = bone.totalScaleY * region.scaleY;
    // A picture this thin would hardly show, and a scale of zero would put the cairo context into
    // an error state that stops all later drawing.
    if (std::abs(x) < .02 || std::abs(y) < .02) continue;
    cairo_surface_t* image = static_cast<cairo_surface_t*>(region.picture.get());
    const int width = cairo_image_surface_get_width(image), height = cairo_image_surface_get_height(image);
    cairo_save(cr);
    cairo_translate(cr, at.x, at.y);
    // Angles are negated for cairo, whose y axis points down. When just one axis is mirrored, the
    // turn is reversed as well: a bone at 20 degrees with a region at 10 is turned by -30, or by
    // 30 when mirrored.
    cairo_rotate(cr, -(bone.totalRotation + region.rotation) * (x * y < 0 ? -1 : 1) * std::numbers::pi / 180);
    // Stretches the picture's pixels to the region's size: 200 pixels for a region 100 wide give a
    // factor of .5. The offset in the next call is therefore in picture pixels, and puts the
    // picture's centre on the region's place.
    cairo_scale(cr, x * region.width / width, y * region.height / height);
    cairo_set_source_surface(cr, image, -width / 2., -height / 2.);
    cairo_paint(cr);
    cairo_restore(cr);
  }
}

Skeleton load(const std::string& part) {
  const auto folder = shapes / part;
  const ReadOptions options{
      .picture = [&](const std::string& name) { return picture(folder / "images" / (name + ".png")); }};
  const ReadResult result = parseSkeleton(read(folder / "export/skeleton.json"), options);
  if (!result) throw std::runtime_error(part + ": " + result.error);
  return Skeleton(result.data);
}

/// The box around the pictures whose names begin so.
Bounds box(const Skeleton& skeleton, const std::string& beginning = {}) {
  // An empty beginning matches every name, so the default takes in all attached pictures.
  Bounds box;
  for (const Slot& slot : skeleton.slots())
    if (slot.attachment && slot.attachment->name.starts_with(beginning))
      for (const Vertex& corner : skeleton.cornersOf(slot)) box.add(Point{corner.x, corner.y});
  return box;
}

/// A face with all that lies on it, in its own size.
Surface drawHead(const Json& head, double width, double height) {
  const Surface canvas = surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
  cairo_t* cr = cairo_create(canvas.get());
  const auto add = [&](std::string part, const Json& transform) {
    // A right part has no skeleton of its own: "ear_r" loads "ear_l" and is mirrored by a negative
    // x scale.
    const bool mirrored = part.ends_with("_r");
    if (mirrored) part.back() = 'l';
    const Skeleton skeleton = load(part);
    const Point centre = box(skeleton).centre();
    cairo_save(cr);
    cairo_translate(cr, width / 2 + transform.value("x", 0.), height / 2 + transform.value("y", 0.));
    cairo_scale(cr, transform.value("xScale", 1.) * (mirrored ? -1 : 1), transform.value("yScale", 1.));
    // Puts the part's centre on the origin before the scale applies, so that it grows and mirrors
    // around its own middle.
    cairo_translate(cr, -centre.x, -centre.y);
    draw(cr, skeleton);
    cairo_restore(cr);
  };
  // The empty transform leaves the face in the middle of the canvas at scale 1. The children are
  // painted over it in their order, placed from that middle.
  add(head["spine"], Json::object());
  for (const Json& child : head["children"]) add(child["spine"], child["transform"]);
  cairo_destroy(cr);
  return canvas;
}

/// The whole character as one skeleton with the template's bones.
Skeleton assemble(const std::string& course) {
  const Json document = Json::parse(read(shapes / "../../course" / course / "data.json"));
  SkeletonData data;
  // Bones name their parent by index: root is 0 and body is 1, which the code below relies on. The
  // body gets its real offset once its element is found.
  data.bones.push_back(std::make_shared<BoneData>(BoneData{"root", -1, {}}));
  data.bones.push_back(std::make_shared<BoneData>(BoneData{"body", 0, {}}));
  Skin skin{"default", {}};
  Point ground, hips;
  // Legs hang on the root and everything else on the body, so legs stay put when the body moves.
  // Screen y points down and bone y up: a joint at y 40 with the hips at 100 gets a y of 60.
  const auto add = [&](const std::string& name, Point joint) {  // on the screen
    const bool onRoot = name.starts_with("leg");
    const Point from = onRoot ? ground : hips;
    data.bones.push_back(
        std::make_shared<BoneData>(BoneData{name, onRoot ? 0 : 1, {.x = joint.x - from.x, .y = from.y - joint.y}}));
    return static_cast<int>(data.bones.size()) - 1;
  };
  // The slot is made first because it copies the region's name, which the move then takes away.
  const auto show = [&](int bone, Attachment region) {
    const int slot = static_cast<int>(data.slots.size());
    data.slots.push_back(std::make_shared<SlotData>(SlotData{region.name, bone, region.name, {}}));
    skin.slots[slot].push_back(std::make_shared<Attachment>(std::move(region)));
  };
  // The body may stand anywhere in the list, but every joint is measured from its ground or hips.
  // The first pass finds only these; the second adds the pictures in the document's order.
  for (const bool bodyOnly : {true, false})
    for (const Json& element : document["info"]) {
      const Point place{element["transform"]["x"], element["transform"]["y"]};
      if (element["spineType"] == "head") {
        if (bodyOnly) continue;
        const double scale = element["transform"]["xScale"];
        const Bounds face = box(load(element["spine"]));
        const double room = 1.6;  // for hair and hats
        const Surface drawn = drawHead(element, face.width() * room, face.height() * room * 1.2);
        const double half = face.height() * scale / 2;
        // The joint is at the lower edge of the face, so the head tilts from there, and the
        // region's y lifts the picture back to its place. A face of 100 by 100 at scale .5 has a
        // half of 25, a canvas of 160 by 192 and a region of 80 by 96.
        show(add("head", {place.x, place.y + half}), {.name = "head",
                                                      .path = {},
                                                      .y = half,
                                                      .width = face.width() * scale * room,
                                                      .height = face.height() * scale * room * 1.2,
                                                      .color = {},
                                                      .picture = drawn});
        continue;
      }
      const std::string limb = element["partials"][0][0];
      const Skeleton role = load(element["spine"]);
      // The document places the centre of the limb's pictures. The difference carries any point of
      // the role's skeleton to the screen.
      const Point centre = box(role, limb).centre(), moved = place - centre;
      const Bone& bone =
          *std::find_if(role.bones().begin(), role.bones().end(), [&](const Bone& b) { return b.data->name == limb; });
      const Point joint = Point{bone.world.tx, bone.world.ty} + moved;
      if (bodyOnly && limb == "body") {
        // The ground is where the role's origin lands. With the place at (50, 80), the centre at
        // (0, -120) and the body bone at (0, -100), the ground is (50, 200), the hips are (50,
        // 100) and the body's y is 100.
        ground = moved, hips = joint;
        data.bones[1] =
            std::make_shared<BoneData>(BoneData{"body", 0, {.x = hips.x - ground.x, .y = ground.y - hips.y}});
      }
      if (bodyOnly) continue;
      const int index = limb == "body" ? 1 : add(limb, joint);
      for (const Slot& slot : role.slots())
        if (slot.attachment && slot.attachment->name.starts_with(limb)) show(index, *slot.attachment);
    }
  data.skins.push_back(std::make_shared<Skin>(std::move(skin)));
  return Skeleton(std::make_shared<SkeletonData>(std::move(data)));
}

}  // namespace

int main(int argc, char** argv) try {
  if (argc < 5) {
    std::cerr << "dancestrip ROOT OUT.png COURSE[+COURSE...][,COURSE...] ANIMATION[/PICTURES]...\n";
    return 2;
  }
  shapes = std::filesystem::path(argv[1]) / "assets/spine/shape";
  // Only this skeleton is animated; the dancers copy its movement bone by bone.
  Skeleton guide = load("roles1/template");
  // Cells point into this vector, so it must not grow once the layout begins.
  std::vector<std::vector<Skeleton>> groups;
  std::istringstream courses(argv[3]);
  for (std::string group; std::getline(courses, group, ',');) {
    std::istringstream members(group);
    groups.emplace_back();
    for (std::string course; std::getline(members, course, '+');) groups.back().push_back(assemble(course));
  }

  // One dancer needs 142 pixels, which gives 11 columns; a pair needs 222, which gives 7.
  constexpr int sheetWidth = 1562, width = 142, height = 190, apart = 80;
  constexpr double size = .165;
  struct Cell {
    std::string animation;
    std::vector<Skeleton>* group;
    double time;
    int x, y;
  };
  std::vector<Cell> cells;
  int bottom = 0;
  for (int i = 4; i < argc; ++i)
    for (auto& group : groups) {
      std::istringstream wanted(argv[i]);
      std::string name, pictures;
      std::getline(wanted, name, '/');
      // "wave/5" gives a picture every .2 seconds, and "wave" alone one every .1.
      const double interval = std::getline(wanted, pictures) ? 1 / std::stod(pictures) : .1;
      const auto animation = guide.data()->findAnimation(name);
      if (!animation) throw std::runtime_error("there is no dance " + name);
      const int room = width + apart * (static_cast<int>(group.size()) - 1), columns = std::max(1, sheetWidth / room);
      // The margin of .01 keeps the picture at the very end despite rounding: a dance of 1 second
      // gets 11 pictures, from 0 to 1.
      for (int frame = 0; frame * interval < animation->duration + .01; ++frame)
        cells.push_back({name, &group, frame * interval, frame % columns * room, bottom + frame / columns * height});
      bottom = cells.back().y + height;
    }

  // The height is known only after all cells are laid out, which is why drawing is a second pass.
  const Surface sheet = surface(cairo_image_surface_create(CAIRO_FORMAT_RGB24, sheetWidth, bottom));
  cairo_t* cr = cairo_create(sheet.get());
  cairo_set_source_rgb(cr, .96, .92, .84);
  cairo_paint(cr);
  for (const Cell& cell : cells) {
    // A new state starts at zero, so it is moved on by the cell's full time and not by a step.
    AnimationState state(guide.data());
    state.set(0, cell.animation);
    state.update(cell.time);
    state.apply(guide);

    cairo_save(cr);
    cairo_translate(cr, cell.x, cell.y);
    cairo_set_source_rgb(cr, .75, .66, .55);
    // This ground line stays in the path until the fill for the first dancer's mark paints both.
    cairo_rectangle(cr, 0, height - 12, width + apart * (cell.group->size() - 1), 1);
    // Repeats the name at the start of each row.
    if (cell.x == 0) {
      cairo_move_to(cr, 4, 12);
      cairo_show_text(cr, cell.animation.c_str());
    }
    cairo_translate(cr, width / 2., height - 12);
    for (Skeleton& dancer : *cell.group) {
      // Dancers are used again in every cell, so without this the movements added below would pile
      // up.
      dancer.setToSetupPose();
      // Adds only how far the guide has moved from its setup, which keeps each dancer's own
      // proportions: a bone set up at 10 degrees and posed at 35 turns the dancer's by 25. Bones
      // the dancer lacks are skipped.
      for (const Bone& bone : guide.bones())
        if (Bone* own = dancer.findBone(bone.data->name)) own->pose += bone.pose - bone.setup;
      dancer.updateWorld();
      cairo_rectangle(cr, 0, 0, 1, 4);
      cairo_fill(cr);
      // Keeps the scale away from the step to the next dancer, which is in pixels of the sheet.
      cairo_save(cr);
      cairo_scale(cr, size, size);
      draw(cr, dancer);
      cairo_restore(cr);
      cairo_translate(cr, apart, 0);
    }
    cairo_restore(cr);
  }
  cairo_destroy(cr);
  cairo_surface_write_to_png(sheet.get(), argv[2]);
} catch (const std::exception& error) {
  std::cerr << error.what() << "\n";
  return 1;
}
