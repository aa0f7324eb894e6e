#include "dances.hpp"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <optional>
#include <sstream>
#include <stdexcept>

namespace bake {
namespace {

using Json = nlohmann::ordered_json;

constexpr double beat = .5;  // seconds
constexpr int rate = 120;    // poses computed in a second

/// What a dancer can do; sideways is to the right of the screen, arms and feet move outwards.
enum Word {
  hop,
  step,
  lean,
  spin,
  roll,  // the whole figure
  sink,
  sway,
  bend,
  squash,  // the body over standing feet
  nod,
  tilt,
  slide,  // the head
  armL,
  armR,
  asideL,
  asideR,
  footL,
  footR,  // arms turn; feet go aside and up
  words
};
const std::array<std::string, words> names = {"hop",  "step", "lean",   "spin",   "roll",  "sink",
                                              "sway", "bend", "squash", "nod",    "tilt",  "slide",
                                              "armL", "armR", "asideL", "asideR", "footL", "footR"};
const std::array<int, words> mirrored = {hop, step, lean,  spin, roll, sink,   sway,   bend,  squash,
                                         nod, tilt, slide, armR, armL, asideR, asideL, footR, footL};

bool isSideways(int word) {
  return word == step || word == lean || word == spin || word == roll || word == sway || word == bend || word == tilt ||
         word == slide;
}

struct Key {
  double time, value;
  std::string manner;  // how it gets there
};

struct Event {
  double time;
  std::string name;
};

struct Move {
  std::string name;
  double length = 0;
  bool loops = false, stays = false;
  std::array<std::vector<Key>, words> keys;
  std::vector<Event> events;
  std::vector<double> poses;  // their times
};

Move mirror(const Move& move, const std::string& name) {
  Move other = move;
  other.name = name;
  for (int word = 0; word < words; ++word) {
    other.keys[word] = move.keys[mirrored[word]];
    if (isSideways(word))
      for (Key& key : other.keys[word]) key.value = -key.value;
  }
  return other;
}

// ---- reading ----

void addPose(Move& move, std::istringstream& in) {
  double time;
  in >> time;
  time *= beat;
  if (time > move.length + 1e-9) throw std::runtime_error("the move is over by then");
  move.poses.push_back(time);
  std::string word, manner;
  while (in >> word) {
    double value;
    if (word == "soft" || word == "snap" || word == "drop") {
      manner = word;
    } else if (word == "event") {
      in >> word;
      move.events.push_back({time, word});
    } else if (word == "rest") {
      for (auto& keys : move.keys) keys.push_back({time, 0, manner});
    } else if (in >> value) {
      const auto add = [&](const std::string& name) {
        const auto found = std::find(names.begin(), names.end(), name);
        if (found == names.end()) throw std::runtime_error("nobody knows how to " + word);
        move.keys[found - names.begin()].push_back({time, value, manner});
      };
      if (word == "arms" || word == "aside" || word == "feet") {
        const std::string limb = word == "arms" ? "arm" : word == "feet" ? "foot" : word;
        add(limb + "L");
        add(limb + "R");
      } else {
        add(word);
      }
    } else {
      throw std::runtime_error("how much " + word + "?");
    }
  }
}

void readMoves(const std::filesystem::path& file, std::vector<Move>& moves) {
  std::istringstream lines(read(file));
  std::string text;
  for (int number = 1; std::getline(lines, text); ++number) try {
      text.erase(std::min(text.find("//"), text.size()));
      std::istringstream in(text);
      std::string first, name, length, word;
      if (!(in >> first)) continue;
      if (first != "move") {
        if (moves.empty()) throw std::runtime_error("expected a move");
        in.seekg(0);
        addPose(moves.back(), in);
        continue;
      }
      in >> name >> length;
      if (length == "mirrors") {
        in >> word;
        const auto other = std::find_if(moves.begin(), moves.end(), [&](const Move& m) { return m.name == word; });
        if (other == moves.end()) throw std::runtime_error("there is no move " + word + " above");
        moves.push_back(mirror(*other, name));
        continue;
      }
      Move& move = moves.emplace_back();
      move.name = name;
      move.length = std::stod(length) * beat;
      while (in >> word) (word == "loops" ? move.loops : move.stays) = true;
    } catch (const std::exception& error) {
      throw std::runtime_error(file.string() + ":" + std::to_string(number) + ": " + error.what());
    }
}

// ---- moving ----

/// A word's value at a time. Without another manner it flows through its keys and rests where it turns back.
class Course {
 public:
  Course(const Move& move, int word) : keys(move.keys[word]), ballistic(word == hop) {
    if (keys.empty()) keys.push_back({0, 0, {}});
    std::stable_sort(keys.begin(), keys.end(), [](const Key& a, const Key& b) { return a.time < b.time; });
    for (size_t i = 1; i < keys.size(); ++i)
      if (keys[i].time == keys[i - 1].time)
        throw std::runtime_error(move.name + ": two ways to " + names[word] + " at " +
                                 std::to_string(keys[i].time / beat));
    if (word != hop && word != spin && word != roll) leaveAtRest(move.poses);
    if (move.loops) {
      const std::vector<Key> pass = keys;
      for (Key key : pass) key.time += move.length, keys.push_back(key);
      for (size_t i = 0; i < pass.size(); ++i) {
        Key key = pass[pass.size() - 1 - i];
        key.time -= move.length;
        keys.insert(keys.begin(), key);
      }
    } else {
      if (keys.front().time > 0) keys.insert(keys.begin(), {0, 0, {}});
      if (!move.stays && keys.back().time < move.length) keys.push_back({move.length, 0, {}});
    }
    slopes.assign(keys.size(), 0);
    for (size_t i = 1; i + 1 < keys.size(); ++i) {
      const double before = slope(i), after = slope(i + 1);
      if (before * after > 0) slopes[i] = 2 * before * after / (before + after);
    }
  }

  double at(double time) const {
    size_t i = 0;
    while (i < keys.size() && keys[i].time <= time) ++i;
    if (i == 0) return keys.front().value;
    if (i == keys.size()) return keys.back().value;
    const Key &from = keys[i - 1], &to = keys[i];
    const double length = to.time - from.time, t = (time - from.time) / length, change = to.value - from.value;
    if (ballistic) return from.value + change * (change > 0 ? t * (2 - t) : t * t);
    if (to.manner == "snap") {
      const double early = t * (2 - t);
      return from.value + change * early * early * (3 - 2 * early);
    }
    if (to.manner == "drop") return from.value + change * t * t * t;
    const double out = to.manner == "soft" ? 0 : slopes[i - 1], in = to.manner == "soft" ? 0 : slopes[i];
    return from.value + change * t * t * (3 - 2 * t) + length * t * (1 - t) * (out * (1 - t) - in * t);
  }

 private:
  /// What is at rest stays so until the pose before the one that moves it.
  void leaveAtRest(const std::vector<double>& poses) {
    if (keys.front().time > 0) keys.insert(keys.begin(), {0, 0, {}});
    for (size_t i = 1; i < keys.size(); ++i) {
      double start = keys[i - 1].time;
      for (const double pose : poses)
        if (pose < keys[i].time) start = std::max(start, pose);
      if (keys[i - 1].value == 0 && start > keys[i - 1].time) keys.insert(keys.begin() + i++, {start, 0, {}});
    }
  }

  double slope(size_t i) const { return (keys[i].value - keys[i - 1].value) / (keys[i].time - keys[i - 1].time); }

  std::vector<Key> keys;
  std::vector<double> slopes;
  bool ballistic;
};

struct Point {
  double x = 0, y = 0;
};
Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y}; }
Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
Point operator*(Point p, double k) { return {p.x * k, p.y * k}; }

Point turned(Point p, double degrees) {
  const double angle = degrees * std::numbers::pi / 180, c = std::cos(angle), s = std::sin(angle);
  return {p.x * c - p.y * s, p.x * s + p.y * c};
}

/// Something that hangs on a moving joint by a soft spring: it comes late and swings over.
struct Follower {
  double stiffness, damping;  // per second
  double value = 0, speed = 0;

  void follow(double target, double push) {
    speed += ((target - value) * stiffness * stiffness - 2 * damping * stiffness * speed + push) / rate;
    value += speed / rate;
  }
};

// Where the joints of a figure are: hips and legs from the ground between the feet, the others from the hips. y is up.
constexpr Point hips{0, 180}, leg{44, 160}, hand{68, 184}, neck{0, 206}, middle{0, 400};

enum Bone { root, body, head, handL, handR, legL, legR, bones };
const std::array<std::string, bones> boneNames = {"root", "body", "head", "handL", "handR", "legL", "legR"};

/// The change of a bone's place, rotation and scale against the figure at rest.
struct Pose {
  Point place;
  double rotation = 0;
  Point scale{1, 1};
};
using Figure = std::array<Pose, bones>;

class Dancer {
 public:
  explicit Dancer(const Move& move) : move(move) {
    for (int word = 0; word < words; ++word) courses.emplace_back(move, word);
  }

  std::vector<Figure> dance() {
    const int count = static_cast<int>(std::lround(move.length * rate));
    std::vector<Figure> figures;
    if (move.loops) {
      for (int i = 0; i < 3 * count; ++i) figures.push_back(pose(static_cast<double>(i % count) / rate, 1));
      figures.erase(figures.begin(), figures.end() - count);  // it needs a while to swing in
      figures.push_back(figures.front());
      return figures;
    }
    for (int i = 0; i <= count; ++i) {
      // What still swings at the end comes to rest, so that the next dance can begin.
      const double left = std::min(1., (count - i) / (.16 * rate));
      figures.push_back(pose(static_cast<double>(i) / rate, move.stays ? 1 : left * left * (3 - 2 * left)));
    }
    return figures;
  }

 private:
  Figure pose(double time, double calm) {
    std::array<double, words> w;
    for (int word = 0; word < words; ++word) w[word] = courses[word].at(time);
    Figure figure;

    // The whole figure rocks on the foot to which it leans. Seen from its edge, paper is never quite gone.
    const double edge = w[lean] > 0 ? 70 : -70, turn = std::cos(w[spin] * std::numbers::pi / 180);
    const Point upright = Point{w[step] + edge, w[hop]} + turned({-edge, 0}, -w[lean]);
    figure[root].place = upright + middle - turned(middle, -w[roll]);
    figure[root].rotation = -w[lean] - w[roll];
    figure[root].scale.x = std::copysign(std::max(std::abs(turn), .06), turn);

    figure[body].place = {w[sway], -w[sink]};
    figure[body].rotation = -w[bend];
    figure[body].scale = {1 + w[squash] / 100, 1 - w[squash] / 100};

    // Legs reach from the hips to where the feet stand.
    for (const double side : {-1., 1.}) {
      const Point hip = figure[body].place + hips + turned(Point{side * leg.x, leg.y} - hips, -w[bend] / 2);
      const Point foot{side * (leg.x + w[side < 0 ? asideL : asideR]), w[side < 0 ? footL : footR]}, reach = foot - hip;
      Pose& pose = figure[side < 0 ? legL : legR];
      pose.place = hip - Point{side * leg.x, leg.y};
      pose.rotation = std::atan2(reach.x, -reach.y) * 180 / std::numbers::pi;
      pose.scale.y = std::clamp(std::hypot(reach.x, reach.y) / leg.y, .6, 1.25);
      pose.scale.x = 1 + (1 - pose.scale.y) * .35;
    }

    // What hangs on the joints is shaken by their jerks, which soft limbs take up within a few hundredths of a second.
    const Point joint = upright + turned(figure[body].place + hips + turned(neck, -w[bend]), -w[lean]);
    const Point before = speed, moved = joint - shoulders.value_or(joint);
    shoulders = joint;
    speed = before + Point{moved.x * rate - before.x, moved.y * rate - before.y} * .24;
    const Point push = (speed - before) * rate;

    const double trunk = -w[bend] - w[lean];
    headTurn.follow(trunk - w[tilt], push.x * .5);
    headSink.follow(0, -push.y * .3);
    figure[head].rotation = -w[tilt] + std::clamp(headTurn.value - (trunk - w[tilt]), -14., 14.) * calm;
    figure[head].place = {w[slide], -w[nod] + std::clamp(headSink.value, -16., 2.) * calm};
    const double bounce = std::clamp(headSink.value, -16., 10.) * calm / 180;
    const double kept = bounce + w[squash] / 200;  // a face gives only half as much as the body under it
    figure[head].scale = {1 - kept, 1 + kept};

    for (const double side : {-1., 1.}) {
      const double target = side * w[side < 0 ? armL : armR];
      Follower& arm = side < 0 ? armSwingL : armSwingR;
      // A hanging arm is thrown aside, a level one up and down.
      const Point along = turned({0, -1}, arm.value + side * 38);
      arm.follow(target + trunk, -(along.x * push.y - along.y * push.x) * .25);
      Pose& pose = figure[side < 0 ? handL : handR];
      pose.rotation = target + (arm.value - target - trunk) * calm;
      // Heads are big: raised arms grow and leave the neck, so that the hands show beside them.
      const double raised = std::clamp((side * pose.rotation - 36) / 44, 0., 1.);
      pose.scale = Point{1, 1} * (1 + .26 * raised);
      pose.place = {side * 16 * raised, 0};
    }
    return figure;
  }

  const Move& move;
  std::vector<Course> courses;
  std::optional<Point> shoulders;
  Point speed;
  Follower headTurn{26, .45}, headSink{30, .4}, armSwingL{20, .5}, armSwingR{20, .5};
};

/// The same dance for a figure without a body: head and legs stand on the root, the hands hang on the head.
Figure withoutBody(const Figure& figure) {
  Figure other = figure;
  const Pose &trunk = figure[body], &old = figure[head];
  other[head].place = trunk.place + old.place;  // right on the legs, so a bend must not carry it off them
  other[head].rotation = trunk.rotation + old.rotation;
  other[head].scale = {trunk.scale.x * old.scale.x, trunk.scale.y * old.scale.y};
  for (const int arm : {handL, handR}) other[arm].rotation -= old.rotation;
  return other;
}

// ---- writing ----

/// As short as its digits allow: the app reads thousands of them before a character can move.
Json number(double value, int digits) {
  const double unit = std::pow(10, digits), count = std::round(value * unit);
  if (std::fmod(count, unit) == 0) return static_cast<int>(count / unit);
  return count / unit;
}

/// One of a bone's values through the dance, as few keys with curves between them.
class Track {
 public:
  Track(std::vector<Point> samples, double tolerance) : samples(std::move(samples)), tolerance(tolerance) {}

  /// Values at rest are left out.
  Json keys(const char* x, const char* y, double rest, int digits) const {
    Json keys = Json::array();
    if (std::all_of(samples.begin(), samples.end(), [&](Point p) { return near(p, {rest, rest}); })) return keys;
    const auto add = [&](int i) {
      Json& key = keys.emplace_back(Json{{"time", number(static_cast<double>(i) / rate, 3)}});
      if (const Json value = number(samples[i].x, digits); value != rest) key[x] = value;
      if (const Json value = number(samples[i].y, digits); value != rest && *y) key[y] = value;
    };
    const int last = static_cast<int>(samples.size()) - 1;
    for (int i = 0; i < last;) {
      int next = i + 1;
      Curve curve = fit(i, next);
      for (int j = i + 2; j <= std::min(last, i + 2 * rate); ++j) {
        const Curve longer = fit(i, j);
        if (fits(i, j, longer)) next = j, curve = longer;
      }
      add(i);
      if (!fits(i, next, {1 / 3., 2 / 3.})) keys.back()["curve"] = {number(curve.y1, 2), number(curve.y2, 2)};
      i = next;
    }
    add(last);
    return keys;
  }

 private:
  struct Curve {
    double y1, y2;  // with x1 and x2 at the thirds, time runs evenly
    double at(double t) const { return 3 * t * (1 - t) * ((1 - t) * y1 + t * y2) + t * t * t; }
  };

  bool near(Point a, Point b) const { return std::abs(a.x - b.x) <= tolerance && std::abs(a.y - b.y) <= tolerance; }

  /// The curve with the smallest squares of errors, for the value that changes most.
  Curve fit(int i, int j) const {
    const Point change = samples[j] - samples[i];
    const bool x = std::abs(change.x) >= std::abs(change.y);
    const double whole = x ? change.x : change.y;
    double aa = 0, ab = 0, bb = 0, av = 0, bv = 0;
    for (int k = i + 1; k < j; ++k) {
      const double t = static_cast<double>(k - i) / (j - i), a = 3 * t * (1 - t) * (1 - t), b = 3 * t * t * (1 - t);
      const Point gone = samples[k] - samples[i];
      const double value = whole == 0 ? t : (x ? gone.x : gone.y) / whole;
      aa += a * a, ab += a * b, bb += b * b, av += a * (value - t * t * t), bv += b * (value - t * t * t);
    }
    const double det = aa * bb - ab * ab;
    if (j - i < 3 || det == 0) return {1 / 3., 2 / 3.};
    return {std::clamp((av * bb - bv * ab) / det, -9., 9.), std::clamp((bv * aa - av * ab) / det, -9., 9.)};
  }

  bool fits(int i, int j, const Curve& curve) const {
    for (int k = i + 1; k < j; ++k) {
      const double part = curve.at(static_cast<double>(k - i) / (j - i));
      const Point change = samples[j] - samples[i];
      if (!near(samples[k], {samples[i].x + change.x * part, samples[i].y + change.y * part})) return false;
    }
    return true;
  }

  std::vector<Point> samples;
  double tolerance;
};

Json animation(const Move& move, const std::vector<Figure>& figures) {
  Json animation{{"bones", Json::object()}};
  for (int bone = 0; bone < bones; ++bone) {
    const auto write = [&](const char* name, double tolerance, auto value, auto... form) {
      std::vector<Point> samples;
      for (const Figure& figure : figures) samples.push_back(value(figure[bone]));
      Json keys = Track(std::move(samples), tolerance).keys(form...);
      if (!keys.empty()) animation["bones"][boneNames[bone]][name] = std::move(keys);
    };
    const auto rotation = [](const Pose& pose) { return Point{pose.rotation, 0}; };
    write("rotate", .8, rotation, "angle", "", 0, 1);
    write(
        "translate", 2, [](const Pose& pose) { return pose.place; }, "x", "y", 0, 1);
    write(
        "scale", .02, [](const Pose& pose) { return pose.scale; }, "x", "y", 1, 3);
  }
  for (const Event& event : move.events) animation["events"].push_back({{"time", event.time}, {"name", event.name}});
  return animation;
}

Json skeleton(bool withBody) {
  Json document{{"skeleton", Json::object()}, {"bones", Json::array()}, {"slots", Json::array()}};
  document["skins"]["default"] = Json::object();
  const auto bone = [&](Bone name, const char* parent, Point place) {
    Json record{{"name", boneNames[name]}};
    if (*parent) record["parent"] = parent;
    record["x"] = place.x;
    record["y"] = place.y;
    document["bones"].push_back(std::move(record));
  };
  bone(root, "", {});
  bone(body, "root", hips);
  bone(head, withBody ? "body" : "root", withBody ? neck : hips + neck);
  const char* arms = withBody ? "body" : "head";
  for (const double side : {-1., 1.}) {
    const Point shoulder{side * hand.x, hand.y};
    bone(side < 0 ? handL : handR, arms, withBody ? shoulder : shoulder - neck);
    bone(side < 0 ? legL : legR, "root", {side * leg.x, leg.y});
  }
  return document;
}

}  // namespace

void writeDances(const std::filesystem::path& folder, Assets& assets) {
  std::vector<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::directory_iterator(folder))
    if (entry.path().extension() == ".dance") files.push_back(entry.path());
  std::sort(files.begin(), files.end());
  std::vector<Move> moves;
  for (const auto& file : files) readMoves(file, moves);

  Json whole = skeleton(true), headed = skeleton(false);
  const std::string place = "spine/shape/roles1/template/export/";
  assets.write(place + "psd.json", whole.dump() + "\n");
  assets.write(place + "psd-nobody.json", headed.dump() + "\n");
  for (const Move& move : moves) {
    std::vector<Figure> figures = Dancer(move).dance();
    whole["animations"][move.name] = animation(move, figures);
    std::transform(figures.begin(), figures.end(), figures.begin(), withoutBody);
    headed["animations"][move.name] = animation(move, figures);
  }
  assets.write(place + "skeleton.json", whole.dump() + "\n");
  assets.write(place + "skeleton-nobody.json", headed.dump() + "\n");
}

}  // namespace bake
