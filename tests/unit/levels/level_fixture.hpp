#pragma once
// Small level documents, written element by element so that they owe nothing to the bake tool.

#include <gmock/gmock.h>

#include <algorithm>

#include "app/games/level_actions.hpp"
#include "app_fixture.hpp"
#include "child.hpp"
#include "engine/files/files.hpp"
#include "levels/level_scene.hpp"
#include "levels/load_level.hpp"
#include "levels/nodes/layer.hpp"
#include "levels/nodes/sprite.hpp"
#include "lib/graphics/images.hpp"

namespace plist {

/// The lines of one element.
struct Element {
  Element() = default;
  Element(const char* text) : Element(std::string(text)) {}
  Element(const std::string& text) : lines("\t<string>" + text + "</string>\n") {}
  Element(int number) : lines("\t<integer>" + std::to_string(number) + "</integer>\n") {}
  Element(double number) : lines("\t<real>" + std::to_string(number) + "</real>\n") {}
  Element(bool yes) : lines(yes ? "\t<true/>\n" : "\t<false/>\n") {}
  std::string lines;
};
using Entries = std::vector<std::pair<std::string, Element>>;
using Elements = std::vector<Element>;

/// Makes a dictionary. A later entry replaces an earlier one of the same key, so `more` overrides `entries`.
inline Element dict(const Entries& entries, const Entries& more = {}) {
  Element element;
  element.lines = "<dict>\n";
  for (const auto* list : {&entries, &more})
    for (const auto& [key, value] : *list) element.lines += "\t<key>" + key + "</key>\n" + value.lines;
  element.lines += "</dict>\n";
  return element;
}

inline Element array(const Elements& elements) {
  Element element;
  element.lines = "<array>\n";
  for (const auto& value : elements) element.lines += value.lines;
  element.lines += "</array>\n";
  return element;
}

inline levels::QMDictionary read(const Element& element) { return levels::QMDictionary::read(element.lines, "test"); }

inline Element fixture(const Entries& more = {}) {
  return dict({{"Name", "box"},
               {"Tag", 0},
               {"Category", 1},
               {"Mask", 65535},
               {"Group", 0},
               {"Density", 1.0},
               {"Friction", 0.5},
               {"Restitution", 0.0},
               {"IsSensor", false},
               {"Fixture", array({})},
               {"IsCircle", false},
               {"QMWidth", 100.0},
               {"QMHeight", 100.0},
               {"QMShapePositionOffset", "{0, 0}"}},
              more);
}

enum BodyType { fixed = 0, dynamic = 2, none = 3 };

inline std::pair<std::string, Element> body(int type, const Elements& fixtures = {fixture()},
                                            const Entries& more = {}) {
  return {"PhysicProperties", dict({{"HandledByTB", false},
                                    {"Type", type},
                                    {"TB_ComplexShapes", array(fixtures)},
                                    {"FixedRot", false},
                                    {"IsBullet", false},
                                    {"CanSleep", true},
                                    {"LinearDamping", 0.0},
                                    {"AngularDamping", 0.0},
                                    {"AngularVelocity", 0.0},
                                    {"GravityScale", 1.0},
                                    {"LinearVelocity", "{0, 0}"}},
                                   more)};
}

inline std::pair<std::string, Element> triggers(const Entries& texts, const char* className = "Default") {
  return {"CustomClassInfo", dict({{"ClassName", className}, {"ClassRepresentation", dict(texts)}})};
}

inline Element texture(const Entries& more) {
  return dict({{"Scale", "{1, 1}"},
               {"FlipX", false},
               {"FlipY", false},
               {"Angle", 0.0},
               {"Opacity", 1.0},
               {"IsDrawable", true},
               {"Position", "{0, 0}"},
               {"Color", "{{1, 1}, {1, 0}}"},
               {"ZOrder", 0},
               {"Tag", 0}},
              more);
}

/// Makes a sprite that shows the frame "square", which is 100 units wide and high.
inline Element sprite(const std::string& name, const char* position = "{0, 0}", Entries more = {}, Entries look = {}) {
  look.emplace_back("Position", position);
  return dict({{"NodeType", "QMSprite"},
               {"UniqueName", name},
               {"TBSceneName", "toys.sheet"},
               {"TBSheetName", "toys"},
               {"TBSpriteName", "square"},
               {"SheetImage", "toys.png"},
               {"TextureProperties", texture(look)}},
              more);
}

inline Element tagged(const std::string& name, int tag) { return sprite(name, "{0, 0}", {}, {{"Tag", tag}}); }

inline Element branch(const char* type, const char* name, const Elements& children) {
  return dict({{"NodeType", type}, {"UniqueName", name}, {"ZOrder", 0}, {"Children", array(children)}});
}

/// Makes a path of straight lines through the given points.
inline Element line(const char* name, const std::vector<const char*>& points, int type = none) {
  Elements curves;
  for (size_t i = 1; i < points.size(); ++i)
    curves.push_back(dict({{"StartPoint", points[i - 1]}, {"EndPoint", points[i]}}));
  return dict({{"NodeType", "QMBezier"},
               {"TextureProperties", dict({{"UniqueName", name},
                                           {"Tag", 0},
                                           {"ZOrder", 0},
                                           {"IsPath", true},
                                           {"IsSimpleLine", true},
                                           {"Curves", array(curves)}})},
               {"PhysicsProperties", dict({{"Type", type}, {"Category", 1}, {"Mask", 1}})}});
}

inline std::pair<std::string, Element> path(const char* name, const Entries& more = {}) {
  return {"PathProperties", dict({{"PathName", name}, {"PathSpeed", 1.0}, {"PathStartAtLaunch", true}}, more)};
}

inline std::pair<std::string, Element> animation(const char* name, const Entries& more = {}) {
  return {"AnimationsProperties", dict({{"AnimName", name},
                                        {"AnimSpeed", 0.09},
                                        {"AnimAtStart", true},
                                        {"AnimLoop", true},
                                        {"AnimRepetitions", 1},
                                        {"AnimRestoreOriginalFrame", false}},
                                       more)};
}

inline Element joint(const char* name, int type, const char* a, const char* b, const Entries& more = {}) {
  return dict({{"UniqueName", name},
               {"Tag", 0},
               {"Type", type},
               {"ObjectA", a},
               {"ObjectB", b},
               {"CenterOfMass", false},
               {"AnchorA", "{0, 0}"},
               {"AnchorB", "{0, 0}"}},
              more);
}

inline Element level(const Elements& nodes, const Entries& more = {}) {
  return dict(
      {{"Author", "Idra Vossmer"},
       {"CreatedWith", "Quillmap"},
       {"ScenePreference", dict({{"GameWorld", "{{0, 0}, {800, 600}}"}, {"BackgroundColor", "{{1, 0}, {0.5, 0}}"}})},
       {"NODES_INFO", array({branch("QMLayer", "MAIN_LAYER", nodes)})},
       {"JOINTS_INFO", array({})},
       {"PARALLAX_INFO", array({})},
       {"Gravity", "{0, 0}"}},
      more);
}

/// Makes a sprite-sheet document. It has the frames "square", "f1", "f2" and "f3", of which the last three are 10, 20
/// and 30 wide, and the animations "grow" (f1, f2, f3) and "shrink" (f3, f1).
inline Element sheet(const char* squareFrame = "{{0, 0}, {100, 100}}") {
  const auto entry = [](const char* name, const char* frame) {
    return std::pair<std::string, Element>(name,
                                           dict({{"TBSheetName", "toys"},
                                                 {"TBSpriteName", name},
                                                 {"SheetImage", "toys.png"},
                                                 body(dynamic),
                                                 {"TextureProperties", texture({{"Name", name}, {"Frame", frame}})}}));
  };
  const auto animationOf = [](const char* name, const std::vector<const char*>& names) {
    Elements frames;
    for (const char* frame : names)
      frames.push_back(
          dict({{"spriteframe", frame}, {"delayPerUnit", 1.0}, {"notifications", dict({{"shows", frame}})}}));
    return dict({{"UniqueName", name},
                 {"SheetName", "toys"},
                 {"SheetImage", "toys.png"},
                 {"Repetitions", 1},
                 {"RestoreOriginalFrame", false},
                 {"DelayPerUnit", 0.09},
                 {"Loop", false},
                 {"StartAtLaunch", false},
                 {"Frames", array(frames)}});
  };
  const auto sprites = dict({entry("square", squareFrame), entry("f1", "{{0, 0}, {10, 10}}"),
                             entry("f2", "{{0, 0}, {20, 10}}"), entry("f3", "{{0, 0}, {30, 10}}")});
  return dict(
      {{"SHEETS_INFO",
        array({dict({{"SheetName", "toys"}, {"NpotSize", "{128, 128}"}, {"Sheet_Sprites_Info", sprites}})})},
       {"TB_ANIMATIONS_LIST", array({animationOf("grow", {"f1", "f2", "f3"}), animationOf("shrink", {"f3", "f1"})})}});
}

}  // namespace plist

/// Writes and loads levels. Their documents lie in the temporary directory's folder "one".
class LevelFixture : public AppFixture {
 protected:
  static constexpr auto directory = engine::Directory::temporary;

  LevelFixture() { useFolder("one"); }

  /// Makes later levels come from another folder, which gets a sheet document and the smallest picture of the app.
  void useFolder(const std::string& name, const plist::Element& sheet = plist::sheet()) {
    folder = name;
    write("sprites/toys.sheet", sheet.lines);
    const auto picture = std::ranges::min(app.images->getImagesPathByPattern(".png"), {}, [&](auto& path) {
      return app.images->getImageInfo(path)->width * app.images->getImageInfo(path)->height;
    });
    write("sprites/toys.png", run.files->read(picture, engine::Directory::resource).value());
    settings = levels::Level::levelPath(folder, {.directory = directory});
  }
  void write(const std::string& file, const std::string& text) {
    const std::string path = folder + "/" + file;
    run.files->makeDirP(path.substr(0, path.rfind('/')), directory);
    ASSERT_TRUE(run.files->write(path, text, directory));
  }

  levels::LevelRef load(const plist::Element& document, const levels::LoadOptions& options = {}) {
    write("test.pqms", document.lines);
    if (options.isPhysics) run.physics->start();
    return levels::Level::loadLevel("test", settings, options);
  }

  /// Loads a document into `scene`, with the actions in `actions`.
  void play(const plist::Element& document) { play(document.lines); }
  void play(const std::string& text) {
    scene.reset();
    write("test.pqms", text);
    scene.emplace(host, *run.stage, "test",
                  levels::LevelSceneOptions{.loadPath = folder, .directory = directory, .actions = actions});
  }
  engine::DisplayObject& object(const std::string& name) {
    const auto found = scene->level().getSpriteByUniqueName(name);
    if (!found) throw engine::Error("There is no sprite " + name);
    return *found;
  }

  /// Returns the names, separated by spaces.
  static std::string names(const levels::Objects& objects) {
    std::string text;
    for (const auto& object : objects) text += (text.empty() ? "" : " ") + levels::qmNode(*object).qmUniqueName;
    return text;
  }

  /// Returns the message of what a call throws, or an empty text.
  static std::string failureOf(const std::function<void()>& call) {
    try {
      call();
      return "";
    } catch (const engine::Error& error) {
      return error.what();
    }
  }

  /// Where an object stands, and how it is turned.
  struct Place {
    double x, y, angle = 0;
  };
  /// Plays a level with the sprite "thing", a square of 100 units at (500, 500), and "other", a fixed one at (900,
  /// 500). The actions run on "thing" for that long. Returns where it is then. With `isBody`, both have bodies without
  /// weight.
  Place playActions(const std::string& actionString, double milliseconds, bool isBody = true) {
    actions = app::levelActions();
    const auto body = [&](int type) {
      return isBody ? plist::Entries{plist::body(type, {plist::fixture()}, {{"GravityScale", 0.0}})} : plist::Entries();
    };
    play(plist::level({plist::sprite("thing", "{500, 500}", body(plist::dynamic)),
                       plist::sprite("other", "{900, 500}", body(plist::fixed))}));
    engine::DisplayObject& thing = object("thing");
    scene->context().runActions(actionString, thing);
    wait(milliseconds);
    return {thing.x(), thing.y(), thing.rotation()};
  }

  std::string folder;
  levels::QuillmapSettings settings;
  lib::Context host;
  levels::ActionManager actions;
  std::optional<levels::LevelScene> scene;
};
