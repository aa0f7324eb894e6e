/*
 * Gives character tests one shared base: builders that put together JSON for parts and whole
 * characters, readers that turn such JSON or a source into a document, and helpers that show, save
 * and photograph parts. A test usually goes from JSON through documentOf() to a document, or
 * straight to show(), and compares two pictureOf() results with difference(). The stage, files and
 * renderer come from `run` in the base class.
 */
#pragma once
// Characters for tests: built from courses or from documents in the test, saved as works, and seen as pictures.

#include <nlohmann/json.hpp>

#include "app/character/head_group.hpp"
#include "app/character/member_container.hpp"
#include "app/character/spine_monster.hpp"
#include "app/character/spine_partial.hpp"
#include "app/works/course.hpp"
#include "app/works/works.hpp"
#include "app_fixture.hpp"
#include "engine/files/files.hpp"
#include "engine/graphics/renderer.hpp"
#include "engine/graphics/texture.hpp"

class CharacterFixture : public AppFixture {
 protected:
  using Json = engine::Json;
  using Point = engine::Point;
  const app::CharacterSource work{"data/work/"}, course = app::Course{"5"}.source();

  CharacterFixture() { run.files->makeDirP(work.folder); }

  // Documents.

  static Json transform(Point place, double xScale = 1, double yScale = 1, double rotation = 0) {
    return {{"x", place.x}, {"y", place.y}, {"xScale", xScale}, {"yScale", yScale}, {"rotation", rotation}};
  }
  static Json element(const char* type, const std::string& spine, Point place = {}, Json children = Json::array()) {
    return {{"spineType", type}, {"spine", spine}, {"transform", transform(place)}, {"children", children}};
  }
  static Json limb(const char* prefix, Point place = {}, const std::string& role = "roles1/princess") {
    Json limb = element("other", role, place);
    // Both levels need Json::array, because the library reads a braced list of pairs that start
    // with a string as an object: braces alone would give {"handL": 1}.
    limb["partials"] = Json::array({Json::array({prefix, 1})});
    return limb;
  }
  /// Returns a rectangle that was cut in the middle of the screen.
  static Json piece(double width, double height, const char* material = "large/1", Point place = {}) {
    const double x = 500, y = 700;
    Json piece = element("cutoff", "", place);
    // The vertices are one flat list of x and y in turn, whatever `place` says: piece(200, 60)
    // runs from (500, 700) to (700, 760).
    piece["custom"] = {{"material", material},
                       {"vertices", {x, y, x + width, y, x + width, y + height, x, y + height}}};
    return piece;
  }
  static Json cutPart(const std::string& type, Point place, double width, double height, const char* material) {
    return element("customGroup", type + "/custom", place, Json::array({piece(width, height, material)}));
  }
  /// Returns a character that is all cut paper but for its eyes and its mouth. Its parts just touch.
  static Json cutCharacter() {
    Json face = element(
        "headGroup", "headGroup/custom", {0, -550},
        {piece(800, 800, "large/3001"), element("eye", "eye/1_l", {-180, -120}), element("eye", "eye/1_r", {180, -120}),
         element("headComponent", "mouth/1", {0, 220}), cutPart("nose", {0, 60}, 90, 120, "large/2")});
    face["custom"] = {{"cutoffGroup", {{"x", 10}, {"y", 20}}}, {"othersGroup", {{"x", 0}, {"y", -5}}}};
    // Replaces the place given above. With parts centred on their places, the paper's lower edge
    // is at -360 + 0.5 * (20 + 400) = -150, which is the top of the 300 high body.
    face["transform"] = transform({0, -360}, 0.5, 0.5);
    return {cutPart("leg", {-70, 250}, 70, 200, "large/3"),      cutPart("leg", {70, 250}, 70, 200, "large/3"),
            cutPart("hand", {-230, -90}, 200, 60, "large/3000"), cutPart("hand", {230, -90}, 200, 60, "large/3000"),
            cutPart("body", {}, 260, 300, "large/100"),          face};
  }

  app::CharacterDocument documentOf(const Json& info) {
    return app::CharacterDocument::read({{"info", info}}, work).value();
  }
  static app::CharacterDocument load(const app::CharacterSource& source) {
    return app::CharacterDocument::load(source).value();
  }

  template <class T, class... Args>
  std::shared_ptr<T> show(Args&&... args) {
    auto object = run.stage->add<T>(std::forward<Args>(args)...);
    object->setPosition(768, 1024);
    return object;
  }

  // A fatal assertion leaves only this helper, so the test that called it runs on after a failed
  // save.
  void save(engine::Group& role) { ASSERT_TRUE(app::Works::save(app::Work::at(work), role)); }

  // Pictures.

  engine::Picture pictureOf(engine::DisplayObject& object, engine::Bounds box = {268, 324, 1268, 1724}) {
    // The default box has its middle at (768, 1024), where show() puts things; at scale 0.25 it
    // gives 250 by 350 pixels.
    return run.renderer->picture(object, box, 0.25);
  }
  /// Returns the share of clearly different pixels among those that show anything.
  static double difference(const engine::Picture& a, const engine::Picture& b, int tolerance = 24) {
    if (a.pixels.size() != b.pixels.size()) return 1;
    double shown = 0, differing = 0;
    for (size_t i = 0; i < a.pixels.size(); i += 4) {
      bool differs = false;
      for (size_t c = i; c < i + 4; ++c) differs |= std::abs(a.pixels[c] - b.pixels[c]) > tolerance;
      shown += a.pixels[i + 3] || b.pixels[i + 3];
      differing += differs;
    }
    // Two blank pictures count as wholly different, so a part that fails to draw cannot pass for a
    // match.
    return shown ? differing / shown : 1;
  }
};
