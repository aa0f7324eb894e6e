#include "dances.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <nlohmann/json.hpp>
#include <numbers>
#include <optional>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "list.hpp"
#include "text.hpp"

namespace bake {
namespace {

using Json = nlohmann::ordered_json;

constexpr double beat = .5;  // seconds
constexpr int rate = 120;    // poses computed in a second

/// The channels of a move, one for each word of the notation. Sideways is to the right of the screen; arms and feet
/// move outwards.
enum Word {
  // The whole figure.
  hop,
  step,
  lean,
  spin,
  roll,
  // The body over standing feet.
  sink,
  sway,
  bend,
  squash,
  // The head.
  nod,
  tilt,
  slide,
  // Arms turn; feet go aside and up.
  armL,
  armR,
  asideL,
  asideR,
  footL,
  footR,
  wordCount
};
const std::array<std::string, wordCount> names = {"hop",  "step", "lean",   "spin",   "roll",  "sink",
                                                  "sway", "bend", "squash", "nod",    "tilt",  "slide",
                                                  "armL", "armR", "asideL", "asideR", "footL", "footR"};
const std::array<int, wordCount> mirrored = {hop, step, lean,  spin, roll, sink,   sway,   bend,  squash,
                                             nod, tilt, slide, armR, armL, asideR, asideL, footR, footL};

bool isSideways(int word) {
  return word == step || word == lean || word == spin || word == roll || word == sway || word == bend || word == tilt ||
         word == slide;
}

/// How a value arrives at a key: flowing through it, with a rest, early, or late and hard.
enum class Manner { flow, soft, snap, drop };
const std::map<std::string, Manner> manners = {{"soft", Manner::soft}, {"snap", Manner::snap}, {"drop", Manner::drop}};

struct Key {
  double time, value;  // the time is in seconds
  Manner manner = Manner::flow;
};

struct Event {
  double time;
  std::string name;
};

struct Move {
  std::string name;
  std::string place = {};  // its file and line
  double length = 0;
  bool loops = false, stays = false;
  std::array<std::vector<Key>, wordCount> keys;
  std::vector<Event> events;
  std::vector<double> poseTimes;
};

Move mirror(const Move& move, const std::string& name) {
  Move other = move;
  other.name = name;
  for (int word = 0; word < wordCount; ++word) {
    other.keys[word] = move.keys[mirrored[word]];
    if (isSideways(word))
      for (Key& key : other.keys[word]) key.value = -key.value;
  }
  return other;
}

// Reading the notation.

/// Returns the channels that a word of the notation sets: one, or those of both sides.
std::vector<int> channelsOf(const std::string& word) {
  if (word == "arms") return {armL, armR};
  if (word == "aside") return {asideL, asideR};
  if (word == "feet") return {footL, footR};
  const auto found = std::ranges::find(names, word);
  if (found == names.end()) throw std::runtime_error("nobody knows how to " + word);
  return {int(found - names.begin())};
}

void addPose(Move& move, const std::string& line) {
  std::istringstream in(line);
  double time;
  if (!(in >> time)) throw std::runtime_error("a pose begins with its time");
  time *= beat;
  if (time > move.length + 1e-9) throw std::runtime_error("the move is over by then");
  move.poseTimes.push_back(time);
  Manner manner = Manner::flow;
  for (std::string word; in >> word;) {
    if (manners.contains(word)) {
      manner = manners.at(word);
    } else if (word == "event") {
      in >> word;
      move.events.push_back({time, word});
    } else if (word == "rest") {
      for (auto& keys : move.keys) keys.push_back({time, 0, manner});
    } else if (double value; in >> value) {
      for (const int channel : channelsOf(word)) move.keys[channel].push_back({time, value, manner});
    } else {
      throw std::runtime_error("how much " + word + "?");
    }
  }
}

/// Reads "move NAME BEATS", which "loops" or "stays" may follow, or "move NAME mirrors OTHER".
Move beginMove(const std::vector<std::string>& words, const std::vector<Move>& earlier) {
  if (words.size() < 3) throw std::runtime_error("a move needs its name and length");
  if (words[2] == "mirrors") {
    const auto other = std::ranges::find(earlier, words.back(), &Move::name);
    if (other == earlier.end()) throw std::runtime_error("there is no move " + words.back() + " above");
    return mirror(*other, words[1]);
  }
  Move move;
  move.name = words[1];
  move.length = numberOf(words[2]) * beat;
  for (size_t i = 3; i < words.size(); ++i) {
    if (words[i] == "loops")
      move.loops = true;
    else if (words[i] == "stays")
      move.stays = true;
    else
      throw std::runtime_error("a move loops or stays, but what is " + words[i] + "?");
  }
  return move;
}

void readMoves(const std::filesystem::path& file, std::vector<Move>& moves) {
  eachLine(read(file), file.string() + ":", [&](const std::string& line, int number) {
    if (const auto words = wordsOf(line); words[0] == "move") {
      Move move = beginMove(words, moves);
      const auto first = std::ranges::find(moves, move.name, &Move::name);
      if (first != moves.end()) throw std::runtime_error("there is a move " + move.name + " in " + first->place);
      move.place = file.string() + ":" + std::to_string(number);
      moves.push_back(std::move(move));
    } else if (moves.empty()) {
      throw std::runtime_error("expected a move");
    } else {
      addPose(moves.back(), line);
    }
  });
}

// Computing the poses.

/// The values of one channel over time. Unless a key has another manner, the value flows through it, and rests where it
/// turns back. A hop flies like a thrown ball.
class Timeline {
 public:
  Timeline(const Move& move, int word) : keys_(move.keys[word]), ballistic_(word == hop) {
    if (keys_.empty()) keys_.push_back({0, 0});
    std::ranges::stable_sort(keys_, {}, &Key::time);
    if (const auto twice = std::ranges::adjacent_find(keys_, {}, &Key::time); twice != keys_.end())
      throw std::runtime_error(move.name + ": two ways to " + names[word] + " at " +
                               std::to_string(twice->time / beat));
    if (word != hop && word != spin && word != roll) leaveAtRest(move.poseTimes);
    if (move.loops) {
      repeatOnBothSides(move.length);
    } else {
      beginAtRest();
      if (!move.stays && keys_.back().time < move.length) keys_.push_back({move.length, 0});
    }
    slopes_.assign(keys_.size(), 0);
    for (size_t i = 1; i + 1 < keys_.size(); ++i) {
      const double before = slope(i), after = slope(i + 1);
      if (before * after > 0) slopes_[i] = 2 * before * after / (before + after);  // this mean never overshoots
    }
  }

  /// Returns the value at a time in seconds.
  double at(double time) const {
    size_t i = 0;
    while (i < keys_.size() && keys_[i].time <= time) ++i;
    if (i == 0) return keys_.front().value;
    if (i == keys_.size()) return keys_.back().value;
    const Key &from = keys_[i - 1], &to = keys_[i];
    const double length = to.time - from.time, t = (time - from.time) / length, change = to.value - from.value;
    if (ballistic_) return from.value + change * (change > 0 ? t * (2 - t) : t * t);
    if (to.manner == Manner::snap) {
      const double early = t * (2 - t);
      return from.value + change * early * early * (3 - 2 * early);
    }
    if (to.manner == Manner::drop) return from.value + change * t * t * t;
    // The rest are cubic Hermite curves.
    const double out = to.manner == Manner::soft ? 0 : slopes_[i - 1], in = to.manner == Manner::soft ? 0 : slopes_[i];
    return from.value + change * t * t * (3 - 2 * t) + length * t * (1 - t) * (out * (1 - t) - in * t);
  }

 private:
  void beginAtRest() {
    if (keys_.front().time > 0) keys_.insert(keys_.begin(), {0, 0});
  }

  /// Adds keys so that a value at rest stays so until the pose before the one that moves it.
  void leaveAtRest(const std::vector<double>& poseTimes) {
    beginAtRest();
    for (size_t i = 1; i < keys_.size(); ++i) {
      double start = keys_[i - 1].time;
      for (const double pose : poseTimes)
        if (pose < keys_[i].time) start = std::max(start, pose);
      if (keys_[i - 1].value != 0 || start == keys_[i - 1].time) continue;
      keys_.insert(keys_.begin() + i, {start, 0});
      ++i;
    }
  }

  /// Adds a pass before and after the keys, so that a loop flows through its seam.
  void repeatOnBothSides(double length) {
    const std::vector<Key> pass = std::exchange(keys_, {});
    for (const double shift : {-length, 0., length})
      for (const Key& key : pass) keys_.push_back({key.time + shift, key.value, key.manner});
  }

  /// Returns the slope of the straight line that ends in a key.
  double slope(size_t i) const { return (keys_[i].value - keys_[i - 1].value) / (keys_[i].time - keys_[i - 1].time); }

  std::vector<Key> keys_;
  std::vector<double> slopes_;  // at each key
  bool ballistic_;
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

/// A damped spring, for what hangs on a moving joint: it comes late and overshoots.
struct Follower {
  double stiffness;  // its angular frequency, per second
  double damping;    // as a share of the critical damping
  double value = 0, speed = 0;

  /// Advances by one pose. `push` is an acceleration from outside.
  void follow(double target, double push) {
    speed += ((target - value) * stiffness * stiffness - 2 * damping * stiffness * speed + push) / rate;
    value += speed / rate;
  }
};

// The joints of a figure at rest, y upwards. `hand` and `neck` are measured from the hips, the others from the ground
// between the feet.
constexpr Point hips{0, 180}, leg{44, 160}, hand{68, 184}, neck{0, 206}, middle{0, 400};

enum Bone { root, body, head, handL, handR, legL, legR, boneCount };
const std::array<std::string, boneCount> boneNames = {"root", "body", "head", "handL", "handR", "legL", "legR"};

/// The change of a bone's place, rotation and scale against the figure at rest.
struct Pose {
  Point place;
  double rotation = 0;
  Point scale{1, 1};
};
using Figure = std::array<Pose, boneCount>;

/// Plays one move on a figure whose head and arms swing by themselves.
class Dancer {
 public:
  explicit Dancer(const Move& move) : move_(move) {
    for (int word = 0; word < wordCount; ++word) timelines_.emplace_back(move, word);
  }

  /// Returns `rate` figures for each second of the move, and one for its end.
  std::vector<Figure> dance() {
    const int count = static_cast<int>(std::lround(move_.length * rate));
    std::vector<Figure> figures;
    if (move_.loops) {
      for (int i = 0; i < 3 * count; ++i) figures.push_back(pose(static_cast<double>(i % count) / rate, 1));
      figures.erase(figures.begin(), figures.end() - count);  // the springs need two passes to settle
      figures.push_back(figures.front());
      return figures;
    }
    for (int i = 0; i <= count; ++i) {
      // What still swings at the end comes to rest, so that the next dance can begin.
      const double left = std::min(1., (count - i) / (.16 * rate));
      figures.push_back(pose(static_cast<double>(i) / rate, move_.stays ? 1 : left * left * (3 - 2 * left)));
    }
    return figures;
  }

 private:
  using Channels = std::array<double, wordCount>;

  /// Advances the springs, so it must be called for one time after the other. `swing` runs from 0 to 1 and tells how
  /// much of their movement is shown.
  Figure pose(double time, double swing) {
    Channels now;
    for (int word = 0; word < wordCount; ++word) now[word] = timelines_[word].at(time);
    Figure figure;

    // The whole figure rocks on the foot to which it leans. Seen from its edge, paper is never quite gone.
    const double edge = now[lean] > 0 ? 70 : -70, turn = std::cos(now[spin] * std::numbers::pi / 180);
    const Point upright = Point{now[step] + edge, now[hop]} + turned({-edge, 0}, -now[lean]);
    figure[root].place = upright + middle - turned(middle, -now[roll]);
    figure[root].rotation = -now[lean] - now[roll];
    figure[root].scale.x = std::copysign(std::max(std::abs(turn), .06), turn);

    figure[body].place = {now[sway], -now[sink]};
    figure[body].rotation = -now[bend];
    figure[body].scale = {1 + now[squash] / 100, 1 - now[squash] / 100};
    figure[legL] = legPose(-1, figure[body].place, now[bend], {now[asideL], now[footL]});
    figure[legR] = legPose(1, figure[body].place, now[bend], {now[asideR], now[footR]});

    const Point push =
        moveShoulders(upright + turned(figure[body].place + hips + turned(neck, -now[bend]), -now[lean]));
    const double trunk = -now[bend] - now[lean];
    figure[head] = headPose(now, trunk, push, swing);
    figure[handL] = armPose(-1, armSwingL_, now[armL], trunk, push, swing);
    figure[handR] = armPose(1, armSwingR_, now[armR], trunk, push, swing);
    return figure;
  }

  /// Makes a leg reach from the hips to its foot, which is moved outwards and up by `footMove`. `side` is -1 for the
  /// left and 1 for the right.
  static Pose legPose(double side, Point bodyPlace, double bent, Point footMove) {
    const Point hip = bodyPlace + hips + turned(Point{side * leg.x, leg.y} - hips, -bent / 2);
    const Point reach = Point{side * (leg.x + footMove.x), footMove.y} - hip;
    Pose pose;
    pose.place = hip - Point{side * leg.x, leg.y};
    pose.rotation = std::atan2(reach.x, -reach.y) * 180 / std::numbers::pi;
    pose.scale.y = std::clamp(std::hypot(reach.x, reach.y) / leg.y, .6, 1.25);
    pose.scale.x = 1 + (1 - pose.scale.y) * .35;
    return pose;
  }

  /// Returns the acceleration of the shoulders, which shakes head and arms. It is smoothed, as soft limbs take up a
  /// jerk within a few hundredths of a second.
  Point moveShoulders(Point place) {
    const Point before = speed_, moved = place - shoulders_.value_or(place);
    shoulders_ = place;
    speed_ = before + (moved * rate - before) * .24;
    return (speed_ - before) * rate;
  }

  /// `trunk` is the body's angle on the screen, in degrees.
  Pose headPose(const Channels& now, double trunk, Point push, double swing) {
    headTurn_.follow(trunk - now[tilt], push.x * .5);
    headSink_.follow(0, -push.y * .3);
    const double bounce = std::clamp(headSink_.value, -16., 10.) * swing / 180;
    const double stretch = bounce + now[squash] / 200;  // a face gives only half as much as the body under it
    return {.place = {now[slide], -now[nod] + std::clamp(headSink_.value, -16., 2.) * swing},
            .rotation = -now[tilt] + std::clamp(headTurn_.value - (trunk - now[tilt]), -14., 14.) * swing,
            .scale = {1 - stretch, 1 + stretch}};
  }

  static Pose armPose(double side, Follower& arm, double angle, double trunk, Point push, double swing) {
    const double target = side * angle;
    // A hanging arm is thrown aside, a level one up and down.
    const Point along = turned({0, -1}, arm.value + side * 38);
    arm.follow(target + trunk, -(along.x * push.y - along.y * push.x) * .25);
    const double rotation = target + (arm.value - target - trunk) * swing;
    // Heads are big: raised arms grow and leave the neck, so that the hands show beside them.
    const double raised = std::clamp((side * rotation - 36) / 44, 0., 1.);
    return {.place = {side * 16 * raised, 0}, .rotation = rotation, .scale = Point{1, 1} * (1 + .26 * raised)};
  }

  const Move& move_;
  std::vector<Timeline> timelines_;
  std::optional<Point> shoulders_;
  Point speed_;  // of the shoulders, in units a second
  Follower headTurn_{26, .45}, headSink_{30, .4}, armSwingL_{20, .5}, armSwingR_{20, .5};
};

/// Returns the same pose for a figure without a body: head and legs stand on the root, the hands hang on the head.
Figure withoutBody(const Figure& figure) {
  Figure other = figure;
  const Pose &trunk = figure[body], &old = figure[head];
  other[head].place = trunk.place + old.place;  // right on the legs, so a bend must not carry it off them
  other[head].rotation = trunk.rotation + old.rotation;
  other[head].scale = {trunk.scale.x * old.scale.x, trunk.scale.y * old.scale.y};
  for (const int arm : {handL, handR}) other[arm].rotation -= old.rotation;
  return other;
}

// Writing the animations.

/// Rounds a number and writes it as short as it can be, since the app reads thousands before a character can move.
Json number(double value, int digits) {
  const double unit = std::pow(10, digits), count = std::round(value * unit);
  if (std::fmod(count, unit) == 0) return static_cast<int>(count / unit);
  return count / unit;
}

/// How the keys of one kind of track are written.
struct TrackFormat {
  const char* name;
  const char *x, *y;  // the names of the two values; `y` is null for a rotation
  double rest;
  double tolerance;  // how far the curves may stray from the samples
  int digits;
};
constexpr TrackFormat rotateFormat{"rotate", "angle", nullptr, 0, .8, 1};
constexpr TrackFormat translateFormat{"translate", "x", "y", 0, 2, 1};
constexpr TrackFormat scaleFormat{"scale", "x", "y", 1, .02, 3};

/// Reduces the samples of a bone's place, rotation or scale to a few keys with curves between them.
class Track {
 public:
  Track(std::vector<Point> samples, const TrackFormat& format) : samples_(std::move(samples)), format_(format) {}

  /// Returns the keys, in which values at rest are left out. There are none when the bone never leaves its rest.
  Json keys() const {
    const double rest = format_.rest;
    Json keys = Json::array();
    if (std::ranges::all_of(samples_, [&](Point p) { return near(p, {rest, rest}); })) return keys;
    const auto add = [&](int i) {
      Json& key = keys.emplace_back(Json{{"time", number(static_cast<double>(i) / rate, 3)}});
      if (const Json value = number(samples_[i].x, format_.digits); value != rest) key[format_.x] = value;
      if (const Json value = number(samples_[i].y, format_.digits); value != rest && format_.y) key[format_.y] = value;
    };
    const int last = static_cast<int>(samples_.size()) - 1;
    for (int i = 0; i < last;) {
      // The next key is the farthest one, within two seconds, that one curve can reach.
      int next = i + 1;
      Curve curve = fit(i, next);
      for (int j = i + 2; j <= std::min(last, i + 2 * rate); ++j) {
        const Curve longer = fit(i, j);
        if (!fits(i, j, longer)) continue;
        next = j;
        curve = longer;
      }
      add(i);
      if (!fits(i, next, straight)) keys.back()["curve"] = {number(curve.y1, 2), number(curve.y2, 2)};
      i = next;
    }
    add(last);
    return keys;
  }

 private:
  /// A Bézier curve from 0 to 1. Its control points lie at a third and two thirds of the time.
  struct Curve {
    double y1, y2;
    double at(double t) const { return 3 * t * (1 - t) * ((1 - t) * y1 + t * y2) + t * t * t; }
  };
  static constexpr Curve straight{1 / 3., 2 / 3.};

  bool near(Point a, Point b) const {
    return std::abs(a.x - b.x) <= format_.tolerance && std::abs(a.y - b.y) <= format_.tolerance;
  }

  /// Returns the least-squares curve from one sample to another, for that of the two values which changes more.
  Curve fit(int i, int j) const {
    const Point change = samples_[j] - samples_[i];
    const bool x = std::abs(change.x) >= std::abs(change.y);
    const double whole = x ? change.x : change.y;
    double aa = 0, ab = 0, bb = 0, av = 0, bv = 0;
    for (int k = i + 1; k < j; ++k) {
      const double t = static_cast<double>(k - i) / (j - i), a = 3 * t * (1 - t) * (1 - t), b = 3 * t * t * (1 - t);
      const Point gone = samples_[k] - samples_[i];
      const double value = whole == 0 ? t : (x ? gone.x : gone.y) / whole;
      aa += a * a;
      ab += a * b;
      bb += b * b;
      av += a * (value - t * t * t);
      bv += b * (value - t * t * t);
    }
    const double det = aa * bb - ab * ab;
    if (j - i < 3 || det == 0) return straight;
    return {std::clamp((av * bb - bv * ab) / det, -9., 9.), std::clamp((bv * aa - av * ab) / det, -9., 9.)};
  }

  /// Returns whether a curve stays near all samples between two.
  bool fits(int i, int j, const Curve& curve) const {
    for (int k = i + 1; k < j; ++k) {
      const double part = curve.at(static_cast<double>(k - i) / (j - i));
      const Point change = samples_[j] - samples_[i];
      if (!near(samples_[k], {samples_[i].x + change.x * part, samples_[i].y + change.y * part})) return false;
    }
    return true;
  }

  std::vector<Point> samples_;
  TrackFormat format_;
};

Json animation(const Move& move, const std::vector<Figure>& figures) {
  Json animation{{"bones", Json::object()}};
  for (int bone = 0; bone < boneCount; ++bone) {
    const auto write = [&](const TrackFormat& format, auto valueOf) {
      std::vector<Point> samples;
      for (const Figure& figure : figures) samples.push_back(valueOf(figure[bone]));
      Json keys = Track(std::move(samples), format).keys();
      if (!keys.empty()) animation["bones"][boneNames[bone]][format.name] = std::move(keys);
    };
    write(rotateFormat, [](const Pose& pose) { return Point{pose.rotation, 0}; });
    write(translateFormat, [](const Pose& pose) { return pose.place; });
    write(scaleFormat, [](const Pose& pose) { return pose.scale; });
  }
  for (const Event& event : move.events) animation["events"].push_back({{"time", event.time}, {"name", event.name}});
  return animation;
}

/// Returns the template's bones at rest, without animations.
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

void writeDances(const std::filesystem::path& folder, const std::string& name, Assets& assets) {
  std::vector<Move> moves;
  for (const auto& file : filesBelow(folder))
    if (file.extension() == ".dance") readMoves(file, moves);

  Json whole = skeleton(true), bodiless = skeleton(false);
  const std::string place = "spine/shape/roles1/" + name + "/export/";
  assets.write(place + "psd.json", whole.dump() + "\n");
  assets.write(place + "psd-nobody.json", bodiless.dump() + "\n");
  for (const Move& move : moves) {
    std::vector<Figure> figures = Dancer(move).dance();
    whole["animations"][move.name] = animation(move, figures);
    std::ranges::transform(figures, figures.begin(), withoutBody);
    bodiless["animations"][move.name] = animation(move, figures);
  }
  assets.write(place + "skeleton.json", whole.dump() + "\n");
  assets.write(place + "skeleton-nobody.json", bodiless.dump() + "\n");
}

}  // namespace bake
