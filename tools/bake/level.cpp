/*
 * Turns lines of text about pictures, cutouts, animations and levels into property lists for
 * sprite sheets and levels, and into a JSON list of the roads to choose from. A LevelWriter takes
 * the lines one by one and adds what they say to the newest Sheet or Level. The order of the lines
 * matters, since a name has to stand above the line that uses it. Sprites in a level inherit the
 * values of their cutout, and both are built by the same code. Everything is gathered in memory as
 * JSON and is written after the last line.
 */
#include "level.hpp"

#include <algorithm>
#include <list>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>
#include <stdexcept>

#include "text.hpp"

namespace bake {
namespace {

using Json = nlohmann::ordered_json;

/// Appends a value as a property list. Each element gets a line of its own, as the level reader needs it.
void writeValue(const Json& value, std::string& out) {
  // An ordered_json keeps its keys in the order in which they were added, and so does the
  // document. An empty object or array is a single self-closing tag, so the closing tag below is
  // only for one with content.
  if (value.is_object()) {
    out += value.empty() ? "<dict/>\n" : "<dict>\n";
    for (const auto& [key, entry] : value.items()) {
      out += "<key>" + key + "</key>\n";
      writeValue(entry, out);
    }
    if (!value.empty()) out += "</dict>\n";
  } else if (value.is_array()) {
    out += value.empty() ? "<array/>\n" : "<array>\n";
    for (const Json& entry : value) writeValue(entry, out);
    if (!value.empty()) out += "</array>\n";
  } else if (value.is_boolean()) {
    out += value.get<bool>() ? "<true/>\n" : "<false/>\n";
  } else if (value.is_number_integer()) {
    // This test has to come before is_number, which is true for whole numbers too. The C++ type
    // decides, not the value: an int 1 is written as an integer "1", a double 1 as a real "1.0".
    out += "<integer>" + value.dump() + "</integer>\n";
  } else if (value.is_number()) {
    out += "<real>" + value.dump() + "</real>\n";
  } else {
    // Whatever is left has to be a string. For a null, get throws.
    out += "<string>" + value.get<std::string>() + "</string>\n";
  }
}

std::string propertyList(const Json& root) {
  std::string out = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<plist version=\"1.0\">\n";
  writeValue(root, out);
  return out + "</plist>\n";
}

// Reading a line.

struct Pair {
  double x = 0, y = 0;
  // Json prints the shortest digits that read back as the same double, and keeps a fraction on
  // whole numbers: 3 and 4.5 become "{3.0, 4.5}".
  std::string text() const { return "{" + Json(x).dump() + ", " + Json(y).dump() + "}"; }
};

/// Reads "x,y". A single number stands for both.
Pair pairOf(const std::string& text) {
  // Without a comma, find returns npos. The first substr then takes the whole text, and so does
  // the second, as npos + 1 wraps to 0. "0.5" gives 0.5 twice.
  const size_t comma = text.find(',');
  return {numberOf(text.substr(0, comma)), numberOf(text.substr(comma + 1))};
}

// Nests two pairs, as in "{{0.0, 0.0}, {64.0, 32.0}}".
std::string rectangleText(Pair origin, Pair size) { return "{" + origin.text() + ", " + size.text() + "}"; }

/// The triggers that the levels' parser knows. Those of the car have twins whose names end in 1.
const std::set<std::string> triggerNames{"onLoad",
                                         "onTouch",
                                         "onButtonPress",
                                         "onButtonRelease",
                                         "onCollidedWith",
                                         "onRptCollidedWith",
                                         "onCollidedWithEnded",
                                         "onRptCollidedWithEnded",
                                         "onCounter",
                                         "onRptCounter",
                                         "onRoleCollied",
                                         "onCarEnd",
                                         "onRepeatableCollided",
                                         "onReCarEnd",
                                         "onPlayerTrigger",
                                         "onCamera"};

/// Reads the words and values of a line. It remembers which values were asked for, so that a misspelt one is noticed.
class LevelLine {
 public:
  // The object has its own copy of the line, so takeOver leaves the caller's line as it was.
  explicit LevelLine(Line line) : line_(std::move(line)) {}
  /// Takes values for whatever the line itself leaves open.
  void takeOver(const Values& values) { line_.values.insert(values.begin(), values.end()); }

  size_t wordCount() const { return line_.words.size(); }
  const std::string& word(size_t index) const { return line_.word(index); }
  Pair twoWords(size_t first) const { return {numberOf(word(first)), numberOf(word(first + 1))}; }

  const Values& values() const { return line_.values; }
  // Asking this does not count as using the value. Code that acts on a value's presence must also
  // read it, through text or a method that calls text, or rejectUnusedValues will refuse it.
  bool has(const std::string& key) const { return line_.values.contains(key); }
  std::string text(const std::string& key, const std::string& otherwise = "") {
    used_.insert(key);
    return has(key) ? line_.values.at(key) : otherwise;
  }
  double number(const std::string& key, double otherwise = 0) { return has(key) ? numberOf(text(key)) : otherwise; }
  int whole(const std::string& key, int otherwise = 0) { return int(number(key, otherwise)); }
  bool flag(const std::string& key) { return number(key) != 0; }
  Pair pair(const std::string& key, Pair otherwise = {}) { return has(key) ? pairOf(text(key)) : otherwise; }
  /// Returns the position of the value among the choices. An absent value is the empty text.
  int choice(const std::string& key, const std::vector<std::string>& choices) {
    // Callers write the position into the document or compare it with a number, so the order of
    // the choices is part of the format. A list without an empty text would make the value
    // mandatory.
    const auto found = std::ranges::find(choices, text(key));
    if (found == choices.end()) throw std::runtime_error(key + " cannot be \"" + text(key) + "\"");
    return int(found - choices.begin());
  }
  /// Returns the values whose names begin with "on" and a capital.
  Json triggers() {
    Json found = Json::object();
    for (const auto& [key, value] : line_.values) {
      // For a key of just "on", key[2] is the terminating null character, which is no capital, so
      // the key is skipped.
      if (!key.starts_with("on") || !std::isupper(key[2])) continue;
      // One trailing 1 is ignored for the lookup only: onTouch1 is checked as onTouch but stored
      // under its full name.
      if (!triggerNames.contains(key.ends_with('1') ? key.substr(0, key.size() - 1) : key)) {
        std::string known;
        for (const auto& name : triggerNames) known += " " + name;
        throw std::runtime_error("there is no trigger " + key + ". These exist:" + known);
      }
      found[key] = text(key);
    }
    return found;
  }

  // Call this after the line has been turned into its node, since reading is what marks a value.
  // It thereby also refuses values that need another one: on a sprite, `density` without `body` or
  // `seconds` without `path` is never read.
  void rejectUnusedValues() const {
    for (const auto& [key, value] : line_.values)
      if (!used_.contains(key)) throw std::runtime_error(key + " has no meaning here");
  }

 private:
  Line line_;
  std::set<std::string> used_;
};

// Bodies.

/// Returns the number by which documents name the kind of body. The last one means none.
int bodyType(LevelLine& line) { return line.choice("body", {"static", "kinematic", "dynamic", ""}); }

// Reads the contact values that the shapes of sprites and the curves have in common.
Json material(LevelLine& line) {
  return {{"Density", line.number("density", 5)},
          {"Friction", line.number("friction", 0.5)},
          {"Restitution", line.number("bounce", 0.1)},
          {"IsSensor", line.flag("sensor")},
          {"Category", line.whole("category", 1)},
          {"Mask", line.whole("mask", 0xffff)},
          {"Group", line.whole("group")}};
}

/// `shape` is "box", "circle", or the corners of a polygon, "x,y;x,y;x,y".
Json fixture(LevelLine& line, const std::string& shape, Pair size) {
  // A box or circle is told by its size alone, so its `Fixture` stays an empty array. A polygon
  // puts one array of corners into it, where "10,-20" becomes "{10.0, 20.0}".
  Json polygons = Json::array();
  if (shape != "box" && shape != "circle") {
    Json& corners = polygons.emplace_back(Json::array());
    for (const auto& corner : piecesOf(shape, ';'))
      corners.push_back(Pair{pairOf(corner).x, -pairOf(corner).y}.text());  // documents count y upwards here
  }
  Json result = material(line);
  result.update({{"Name", shape == "box" || shape == "circle" ? shape : "polygon"},
                 {"Tag", 0},
                 {"Fixture", polygons},
                 {"IsCircle", shape == "circle"},
                 {"QMWidth", size.x},
                 {"QMHeight", size.y},
                 {"QMShapePositionOffset", line.pair("offset").text()}});
  return result;
}

/// Reads "x,y;x,y;...", from the left to the right: the surface of the ground in a cutout, from its upper left corner.
std::vector<Pair> surfaceOf(const std::string& text) {
  // The points are not sorted. addTile takes the first for the left end and the last for the right
  // end, and columnsBelow joins neighbours, so their order in the text counts.
  std::vector<Pair> surface;
  for (const auto& point : piecesOf(text, ';')) surface.push_back(pairOf(point));
  if (surface.size() < 2) throw std::runtime_error("a surface needs two points");
  return surface;
}

/// Returns the ground below a surface as a row of columns, which are the shapes of a body. Thin pieces at the surface
/// would let a fast wheel through.
std::vector<std::string> columnsBelow(const std::vector<Pair>& surface, Pair cutoutSize) {
  std::vector<std::string> columns;
  // Measures a point from the cutout's centre instead of its upper left corner. In a cutout of 100
  // by 60, the point 0,10 becomes "-50.0,-20.0".
  const auto corner = [&](double x, double y) {
    return Json(x - cutoutSize.x / 2).dump() + "," + Json(y - cutoutSize.y / 2).dump();
  };
  // Each pair of neighbouring points makes one column, so three points give two. A column has four
  // corners: the two on the surface and the two below them on the cutout's lower edge. The text is
  // in the form that `fixture` takes for a polygon, and y is turned round there, not here.
  for (size_t i = 1; i < surface.size(); ++i) {
    const Pair left = surface[i - 1], right = surface[i];
    columns.push_back(corner(left.x, left.y) + ";" + corner(right.x, right.y) + ";" + corner(right.x, cutoutSize.y) +
                      ";" + corner(left.x, cutoutSize.y));
  }
  return columns;
}

Json spriteBody(LevelLine& line, Pair cutoutSize) {
  Json body{{"HandledByTB", false}, {"Type", bodyType(line)}};
  // Both are read before the early return, so that a cutout without a body may still have them
  // without being refused. In a body, a surface takes precedence over `shape`, which can name
  // several shapes separated by "|".
  const std::string surface = line.text("surface"), shape = line.text("shape", "box");
  if (!line.has("body")) return body;
  for (const auto& part : surface.empty() ? piecesOf(shape, '|') : columnsBelow(surfaceOf(surface), cutoutSize))
    body["TB_ComplexShapes"].push_back(fixture(line, part, line.pair("size", cutoutSize)));
  body.update({{"FixedRot", line.flag("upright")},
               {"IsBullet", line.flag("bullet")},
               {"CanSleep", true},
               {"LinearDamping", line.number("drag")},
               {"AngularDamping", line.number("spinDrag")},
               {"AngularVelocity", line.number("spin")},
               {"GravityScale", line.number("gravity", 1)},
               {"LinearVelocity", line.pair("velocity").text()}});
  return body;
}

Json joint(LevelLine& line) {
  // The numbers go into the document as they stand, so renumbering them would turn one kind of
  // joint into another.
  static const std::map<std::string, int> types{{"distance", 0}, {"pivot", 1}, {"piston", 2},  {"pulley", 3},
                                                {"wheel", 5},    {"weld", 6},  {"friction", 8}};
  const std::string& kind = line.word(2);
  if (!types.contains(kind)) throw std::runtime_error("there is no joint " + kind);
  // The reader turns a motor's direction round, multiplies the figures of a wheel and halves the limits of a piston.
  const double factor = kind == "wheel" ? 1e-4 : 1, strength = line.number("strength", 1000);
  // For a wheel, motor=200 is written as a MotorSpeed of -0.02, and the default strength as a
  // MaxTorque of 0.1. With limits=-10,30 the translations are -20 and 60, while the angles stay
  // -10 and 30. The mere presence of `motor` or `limits` enables it, so motor=0 gives a motor with
  // the speed 0.
  const Pair limits = line.pair("limits");
  return {{"UniqueName", line.word(1)},
          {"Type", types.at(kind)},
          {"Tag", line.whole("tag")},
          {"ObjectA", line.word(3)},
          {"ObjectB", line.word(4)},
          {"CenterOfMass", false},
          {"AnchorA", line.pair("at").text()},
          {"AnchorB", line.pair("to").text()},
          {"Axis", line.pair("axis", {0, 1}).text()},
          {"Frequency", line.number("frequency")},
          {"Damping", line.number("damping")},
          {"EnableMotor", line.has("motor")},
          {"MotorSpeed", -line.number("motor") * factor},
          {"MaxTorque", strength * factor},
          {"MaxMotorForce", strength},
          {"MaxForce", strength},
          {"EnableLimit", line.has("limits")},
          {"LowerAngle", limits.x},
          {"UpperAngle", limits.y},
          {"LowerTranslation", limits.x * 2},
          {"UpperTranslation", limits.y * 2},
          {"GroundAnchorRelativeA", line.pair("hookA").text()},
          {"GroundAnchorRelativeB", line.pair("hookB").text()},
          {"Ratio", line.number("ratio", 1)}};
}

// Nodes.

Json curveNode(LevelLine& line) {
  const bool straight = line.word(0) == "line";
  // Word 1 is the name, so the points begin at word 2. After its start, a straight piece needs one
  // more point, and a curved one needs three: two control points and its end.
  const size_t first = 2, stride = straight ? 1 : 3;
  // A line takes two points or more, a curve 4, 7, 10 and so on. The first test also keeps the
  // subtraction in the second from wrapping below zero, as the counts are unsigned.
  if (line.wordCount() < first + stride + 1 || (line.wordCount() - first - 1) % stride != 0)
    throw std::runtime_error("the number of points is wrong");
  const auto point = [&](size_t word) { return pairOf(line.word(word)).text(); };
  Json curves = Json::array();
  // Each piece starts at the end of the one before, so neighbours share a point. With a stride of
  // 1, the two control points fall on the piece's own end and start.
  for (size_t start = first; start + stride < line.wordCount(); start += stride)
    curves.push_back({{"StartPoint", point(start)},
                      {"StartControlPoint", point(start + 1)},
                      {"EndControlPoint", point(start + stride - 1)},
                      {"EndPoint", point(start + stride)}});
  Json body = material(line);
  body.update({{"Type", bodyType(line)}, {"FixedRot", line.flag("upright")}, {"TileVertices", Json::array()}});
  return {{"NodeType", "QMBezier"},
          {"PhysicsProperties", body},
          {"TextureProperties",
           {{"UniqueName", line.word(1)},
            {"Tag", line.whole("tag")},
            {"ZOrder", 0},
            {"IsPath", true},
            {"IsSimpleLine", straight},
            {"Curves", curves}}}};
}

Json pathProperties(LevelLine& line) {
  // repeat=back sets only PathIsCyclic, repeat=again sets PathOtherEnd as well. The position of
  // `mirror` works like two bits: 1 is x, 2 is y, and 3 is both.
  const int repeat = line.choice("repeat", {"", "back", "again"}), mirror = line.choice("mirror", {"", "x", "y", "xy"});
  return {{"PathName", line.text("path")},
          {"PathSpeed", line.number("seconds", 5)},
          {"PathIsCyclic", repeat != 0},
          {"PathOtherEnd", repeat == 2},
          {"PathFlipX", mirror == 1 || mirror == 3},
          {"PathFlipY", mirror >= 2},
          {"PathOrientation", line.choice("turn", {"", "x", "y"})},
          {"PathStartPoint", line.choice("from", {"", "end"})},
          {"PathMoveDelta", line.flag("relative")},
          {"PathStartAtLaunch", !line.flag("wait")}};
}

/// Documents write a colour as a rectangle.
std::string colourText(const std::string& hex) {
  if (hex.size() != 7 || hex[0] != '#') throw std::runtime_error(hex + " is no colour");
  // Scales two hexadecimal digits to the range from 0 to 1. In #FF8000, channel 1 is 80, which is
  // 128 / 255 or about 0.502.
  const auto channel = [&](int index) { return std::stoi(hex.substr(1 + 2 * index, 2), nullptr, 16) / 255.0; };
  // The last number is fixed at 1. Opacity is a property of its own.
  return rectangleText({channel(0), channel(1)}, {channel(2), 1});
}

// A shelter is not drawn, whatever `hide` says, and its tag is 1 unless the line gives another.
Json textureProperties(LevelLine& line, Pair position, bool isShelter) {
  return {{"Position", position.text()},
          {"Scale", line.pair("scale", {1, 1}).text()},
          {"Angle", line.number("angle")},
          {"Opacity", line.number("opacity", 1)},
          {"IsDrawable", !line.flag("hide") && !isShelter},
          {"Color", colourText(line.text("tint", "#FFFFFF"))},
          {"FlipX", line.flag("flip")},
          {"FlipY", line.flag("flipY")},
          {"ZOrder", 0},
          {"Tag", line.whole("tag", isShelter ? 1 : 0)}};
}

/// A picture with its cutouts and animations, which becomes a sprite-sheet document.
struct Sheet {
  std::string folder, name;  // the picture is FOLDER/sprites/NAME.png
  Json cutouts = Json::object(), animations = Json::object();
  // addCutout fills this map, `values` and `cutouts` under the same names. Once sizeOf has
  // accepted a name, the other two can be asked for it as well.
  std::map<std::string, Pair> sizes = {};
  std::map<std::string, Values> values = {};  // what the sprites of a cutout take over from it

  Pair sizeOf(const std::string& cutout) const {
    if (!sizes.contains(cutout)) throw std::runtime_error("there is no cutout " + cutout + " in " + name);
    return sizes.at(cutout);
  }

  /// Returns the entry that tells a sprite to play an animation as the sheet describes it.
  Json useOf(const std::string& animation, bool atOnce) const {
    if (!animations.contains(animation)) throw std::runtime_error("there is no animation " + animation + " in " + name);
    // This is a copy, so dropping the frames leaves the sheet's own entry whole. The sprite names
    // the sheet's document instead of repeating them.
    Json use = animations[animation];
    use.erase("Frames");
    use.update({{"StartAtLaunch", atOnce}, {"TBScene", name + ".sheet"}});
    return use;
  }

  // Builds both the sheet's entry for a cutout and the sprites in a level. That is why addSprite
  // can compare their bodies.
  Json sprite(LevelLine& line, const std::string& cutout, const std::string& uniqueName, Pair position) const {
    Json node{{"NodeType", "QMSprite"},
              {"UniqueName", line.text("name", uniqueName)},
              {"TBSceneName", name + ".sheet"},
              {"TBSheetName", name},
              {"TBSpriteName", cutout},
              {"SheetImage", name + ".png"},
              {"PhysicProperties", spriteBody(line, sizeOf(cutout))},
              {"TextureProperties", textureProperties(line, position, line.word(0) == "shelter")}};
    if (line.has("path")) node["PathProperties"] = pathProperties(line);
    // play=walk,jump makes walk the main animation, which starts at once unless `still` is set,
    // and puts jump among the others without starting it. The animations have to stand above this
    // line, or useOf throws.
    for (const auto& animation : piecesOf(line.text("play"), ',')) {
      Json& main = node["AnimationsProperties"];
      // Looking up the missing key has created it as null, which marks the first animation.
      if (main.is_null())
        main = useOf(animation, !line.flag("still"));
      else
        main["OtherAnimations"].push_back(useOf(animation, false));
    }
    if (const Json triggers = line.triggers(); !triggers.empty())
      node["CustomClassInfo"] = {{"ClassName", "Default"}, {"ClassRepresentation", triggers}};
    return node;
  }

  /// A cutout is written as a whole sprite, so that code can build one without a level.
  void addCutout(LevelLine& line) {
    const std::string& cutout = line.word(1);
    // The line is "cutout NAME X Y WIDTH HEIGHT". The size must be stored before `sprite` is
    // called, which asks sizeOf for it.
    sizes[cutout] = line.twoWords(4);
    values[cutout] = line.values();
    cutouts[cutout] = sprite(line, cutout, cutout, {});
    cutouts[cutout]["TextureProperties"].update(
        {{"Frame", rectangleText(line.twoWords(2), sizes[cutout])}, {"Name", cutout}});
  }

  void addAnimation(LevelLine& line) {
    Json frames = Json::array();
    // The name and the delay come first, then the frames. The word "step*3" gives the cutout step
    // a delayPerUnit of 3, and a plain "step" gives it 1.
    for (size_t i = 3; i < line.wordCount(); ++i) {
      const auto frame = piecesOf(line.word(i), '*');
      sizeOf(frame.at(0));  // throws for an unknown cutout
      frames.push_back({{"spriteframe", frame[0]}, {"delayPerUnit", frame.size() > 1 ? numberOf(frame[1]) : 1.0}});
    }
    // Without `passes` the animation loops. passes=3 turns Loop off and sets Repetitions to 3.
    // StartAtLaunch is replaced in useOf for each sprite that plays it.
    animations[line.word(1)] = {{"UniqueName", line.word(1)},
                                {"SheetName", name},
                                {"SheetImage", name + ".png"},
                                {"DelayPerUnit", numberOf(line.word(2))},
                                {"Loop", !line.has("passes")},
                                {"Repetitions", line.whole("passes", 1)},
                                {"RestoreOriginalFrame", line.flag("rewind")},
                                {"StartAtLaunch", true},
                                {"Frames", frames}};
  }

  void write(Assets& assets) const {
    const std::string stem = folder + "/sprites/" + name;
    const Image& picture = assets.image(stem + ".png");
    const Json info{{"SheetName", name},
                    {"SheetImage", name + ".png"},
                    {"NpotSize", Pair{double(picture.width), double(picture.height)}.text()},
                    {"Sheet_Sprites_Info", cutouts}};
    Json list = Json::array();
    // Going through a JSON object yields its values, so the names used as keys are dropped here.
    // Each animation still has its UniqueName.
    for (const Json& animation : animations) list.push_back(animation);
    assets.write(stem + ".sheet", propertyList({{"SHEETS_INFO", Json::array({info})}, {"TB_ANIMATIONS_LIST", list}}));
  }
};

Json branchNode(const char* type, const std::string& name) {
  return {{"NodeType", type}, {"UniqueName", name}, {"ZOrder", 0}, {"Children", Json::array()}};
}

struct Level {
  std::string name;
  // Not owned: it points into the LevelWriter's sheets.
  const Sheet* sheet;
  /// The main layer, and in it the layers and the batch that have not met their `end` yet.
  std::vector<Json> open = {branchNode("QMLayer", "MAIN_LAYER")};
  Json joints = Json::array();
  // The names of the sprites in all layers so far. addJoint looks its two ends up here, and
  // addSprite numbers sprites by the count.
  std::set<std::string> sprites = {};

  void add(Json node) {
    const bool isSprite = node["NodeType"] == "QMSprite";
    // Layers and batches get here when their `end` is read. One that was opened inside a batch is
    // therefore refused at its end, not at its beginning.
    if (!isSprite && open.back()["NodeType"] == "QMBatch") throw std::runtime_error("a batch holds only sprites");
    if (isSprite) sprites.insert(node["UniqueName"]);
    open.back()["Children"].push_back(std::move(node));
  }

  void close() {
    if (open.size() == 1) throw std::runtime_error("there is nothing to end");
    // The node has to leave the stack before it is added, so that it lands in the layer around it
    // and not in itself. The main layer at the bottom is never closed.
    Json node = std::move(open.back());
    open.pop_back();
    add(std::move(node));
  }

  void addJoint(LevelLine& line) {
    for (const auto& sprite : {line.word(3), line.word(4)})
      if (!sprites.contains(sprite)) throw std::runtime_error("there is no sprite " + sprite + " above");
    joints.push_back(joint(line));
  }

  void write(Assets& assets) const {
    // With only the main layer left, NODES_INFO is an array of exactly one node that holds all the
    // others.
    if (open.size() > 1) throw std::runtime_error("level " + name + " lacks an end");
    const Json scene{{"SafeFrame", "{1536, 2048}"},
                     {"GameWorld", "{{0, 0}, {1536, 2048}}"},
                     {"BackgroundColor", "{{1, 1}, {1, 1}}"}};
    assets.write(sheet->folder + "/" + name + ".pqms", propertyList({{"Author", "Idra Vossmer"},
                                                                     {"CreatedWith", "Quillmap"},
                                                                     {"ScenePreference", scene},
                                                                     {"Gravity", "{0, 0}"},
                                                                     {"JOINTS_INFO", joints},
                                                                     {"PARALLAX_INFO", Json::array()},
                                                                     {"NODES_INFO", open}}));
  }
};

class LevelWriter {
 public:
  void read(const Line& source) {
    const std::string& kind = source.words[0];
    // A first word that is a path below levels/ names a picture and begins its sheet.
    if (kind.starts_with("levels/")) return addSheet(kind);
    LevelLine line(source);
    // The second method is tried only if the first does not know the kind. A line that neither
    // knows is passed over, and its values are not checked.
    if (readSheetLine(kind, line) || readLevelLine(kind, line)) line.rejectUnusedValues();
  }

  void write(Assets& assets) const {
    for (const Sheet& sheet : sheets_)
      if (!sheet.cutouts.empty()) sheet.write(assets);
    for (const Level& level : levels_) level.write(assets);
    writeChoices(assets);
  }

 private:
  void addSheet(const std::filesystem::path& picture) {
    // levels/car/sprites/road.png gives the folder levels/car and the name road.
    sheets_.push_back({picture.parent_path().parent_path(), picture.stem()});
  }

  // These return false for a line of another kind.
  bool readSheetLine(const std::string& kind, LevelLine& line) {
    if (kind != "cutout" && kind != "animation") return false;
    if (sheets_.empty()) throw std::runtime_error("there is no picture above");
    if (kind == "cutout")
      sheets_.back().addCutout(line);
    else
      sheets_.back().addAnimation(line);
    return true;
  }

  // A `level` line makes its level the current one until the next such line. "shelter X Y" has no
  // word for a cutout, as it takes the one called shelter, so its place begins at word 1.
  bool readLevelLine(const std::string& kind, LevelLine& line) {
    if (kind == "level")
      levels_.push_back({line.word(1), &sheet(line.word(2))});
    else if (kind == "scenery")
      addScenery(line);
    else if (kind == "run")
      addRun(line);
    else if (kind == "shelter")
      addSprite(line, "shelter", line.twoWords(1));
    else if (kind == "curve" || kind == "line")
      level().add(curveNode(line));
    else if (kind == "layer" || kind == "batch")
      level().open.push_back(branchNode(kind == "layer" ? "QMLayer" : "QMBatch", line.word(1)));
    else if (kind == "end")
      level().close();
    else if (kind == "joint")
      level().addJoint(line);
    else
      return false;
    return true;
  }

  /// Adds one sprite for each place of "scenery CUTOUT X Y X Y ...".
  void addScenery(LevelLine& line) {
    // The first place is kept for last and uses the line itself, because only values read from
    // that object count as used in rejectUnusedValues. For "scenery tree 1 2 3 4", the sprite at
    // 3,4 is added first and the one at 1,2 after it.
    for (size_t i = 4; i + 1 < line.wordCount(); i += 2) {
      LevelLine copy = line;
      addSprite(copy, line.word(1), line.twoWords(i));
    }
    addSprite(line, line.word(1), line.twoWords(2));
  }

  /// `source` is a cutout of the level's picture, or "PICTURE/CUTOUT".
  void addSprite(LevelLine& line, const std::string& source, Pair position) {
    const size_t slash = source.find('/');
    const Sheet& from = slash == source.npos ? *level().sheet : sheet(source.substr(0, slash));
    // A sprite names its sheet without a folder, so a picture from elsewhere could not be told
    // from one beside the level.
    if (from.folder != level().sheet->folder) throw std::runtime_error(from.name + " lies in another folder");
    // Without a slash, npos + 1 wraps to 0 and the whole text is the cutout.
    const std::string cutout = source.substr(slash + 1);
    from.sizeOf(cutout);  // throws for an unknown one
    line.takeOver(from.values.at(cutout));
    // If the level has four sprite names so far, a cutout tree gives the name tree5, unless the
    // line has a `name`.
    Json sprite = from.sprite(line, cutout, cutout + std::to_string(level().sprites.size() + 1), position);
    // A line that changes only the look, such as by `scale`, leaves the body equal to the
    // cutout's, and the single flag is enough. A line that gives a body another density keeps the
    // full description.
    Json& body = sprite["PhysicProperties"];
    if (body == from.cutouts[cutout]["PhysicProperties"]) body = {{"HandledByTB", true}};  // the sheet tells the rest
    level().add(std::move(sprite));
  }

  /// Lays ground end to end: "run X Y fill=CUTOUT,BOTTOM TILE -TILE TILE*3 ...", where X, Y is the surface's left end.
  void addRun(LevelLine& run) {
    const auto fill = piecesOf(run.text("fill"), ',');
    Pair end = run.twoWords(1);
    for (size_t i = 3; i < run.wordCount(); ++i) {
      const auto repeated = piecesOf(run.word(i), '*');
      // A count is cut down to a whole number, and 0 or less lays nothing.
      for (int left = repeated.size() > 1 ? int(numberOf(repeated[1])) : 1; left > 0; --left)
        end = addTile(repeated.at(0), end, fill);
    }
  }

  /// Adds a piece of ground whose surface begins at `start`, with the `fill` below it. Returns the surface's right end.
  Pair addTile(const std::string& word, Pair start, const std::vector<std::string>& fill) {
    const Sheet& from = *level().sheet;
    const bool mirrored = word.starts_with('-');
    // The flag counts as 1 or 0 here, so just the minus sign is dropped.
    const std::string tile = word.substr(mirrored);
    const Pair size = from.sizeOf(tile);
    if (!from.values.at(tile).contains("surface")) throw std::runtime_error(tile + " has no surface");
    const auto surface = surfaceOf(from.values.at(tile).at("surface"));
    // Mirroring swaps the heights of the two ends. Take a tile of 200 by 100 with the surface
    // 0,30;200,50 and a start of 0,500. Its top is at 470, its centre at 100,520, and the surface
    // ends at 200,520. Mirrored, the top is at 450 and the surface ends at 200,480.
    const double first = mirrored ? surface.back().y : surface.front().y;
    const double last = mirrored ? surface.front().y : surface.back().y;
    const double middle = start.x + size.x / 2, top = start.y - first;
    // Unless `fill` has exactly two parts, nothing is laid below the tile.
    if (fill.size() == 2) {
      constexpr double overlap = 2;
      const Pair patch = from.sizeOf(fill[0]);
      // The fill begins 2 above the tile's lower edge, so that no gap opens between them. For the
      // unmirrored tile above, with a fill cutout of 50 by 50 and a bottom of 1000, `upper` is
      // 568. The fill is then scaled by 4 and 8.64 and centred at 100,784.
      const double upper = top + size.y - overlap, lower = numberOf(fill[1]);
      LevelLine line(
          {.words = {"scenery"},
           .values = {{"scale", Json(size.x / patch.x).dump() + "," + Json((lower - upper) / patch.y).dump()}}});
      // The fill is added before the tile, so it comes first among the layer's children.
      addSprite(line, fill[0], {middle, (upper + lower) / 2});
    }
    // `flip` is given even when it is 0. Otherwise the cutout's own `flip` would be taken over and
    // contradict the height worked out here.
    LevelLine line({.words = {"scenery"}, .values = {{"flip", mirrored ? "1" : "0"}}});
    addSprite(line, tile, {middle, top + size.y / 2});
    // The next piece starts a full cutout width further on, whatever x the last point of the
    // surface has.
    return {start.x + size.x, top + last};
  }

  /// Lists the roads of the car game that a child can choose: "level1", "level2" and so on.
  void writeChoices(Assets& assets) const {
    Json choices = Json::array();
    // The number grows with the list, so the search ends at the first gap: level1, level2 and
    // level4 give only the first two.
    const auto next = [&] { return "level" + std::to_string(choices.size() + 1); };
    while (std::ranges::count(levels_, next(), &Level::name) > 0) choices.push_back(next());
    assets.write("levels/build/levels.setting", choices.dump() + "\n");
  }

  /// Returns the last picture of that name.
  const Sheet& sheet(const std::string& name) const {
    // Searching from the back lets a later picture take over a name for the lines below it. Levels
    // begun earlier keep pointing to the earlier picture.
    const auto found = std::ranges::find(sheets_.rbegin(), sheets_.rend(), name, &Sheet::name);
    if (found == sheets_.rend()) throw std::runtime_error("there is no picture " + name + " above");
    return *found;
  }

  // The reference holds only until the next `level` line, which can move the vector's contents.
  Level& level() {
    if (levels_.empty()) throw std::runtime_error("there is no level above");
    return levels_.back();
  }

  // A list leaves its elements in place when another picture is added. A vector could move them
  // and leave Level::sheet dangling.
  std::list<Sheet> sheets_;  // levels point into it
  std::vector<Level> levels_;
};

}  // namespace

void writeLevels(const std::vector<Line>& lines, Assets& assets) {
  LevelWriter writer;
  for (const Line& line : lines) blame(line.place, [&] { writer.read(line); });
  // Writing waits for the last line, because until then a sheet can still gain cutouts and a level
  // can gain nodes.
  writer.write(assets);
}

}  // namespace bake
