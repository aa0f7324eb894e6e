#pragma once
// Works that are unlike a course sample, for the tests that every character fits its place. Each function writes a work
// without a picture and returns where it lies.

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "app/character/character_source.hpp"
#include "engine/files/files.hpp"
#include "engine/json/json.hpp"
#include "engine/run.hpp"

inline app::CharacterSource writeWork(const std::string& name, const engine::Json& document) {
  auto& files = *engine::run().files;
  const app::CharacterSource work{"data/" + name + "/"};
  EXPECT_TRUE(files.makeDirP(work.folder) && files.write(work.folder + "data.json", document.dump()));
  return work;
}

/// Returns the document of a course sample, to be changed.
inline engine::Json sampleDocument() {
  return engine::Json::parse(*engine::run().files->read("assets/course/5/data.json", engine::Directory::resource));
}

/// Writes a head without a body.
inline app::CharacterSource bareHeadWork() {
  engine::Json document = sampleDocument();
  std::erase_if(document["info"].get_ref<engine::Json::array_t&>(),
                [](const engine::Json& element) { return element["spineType"] == "other"; });
  return writeWork("head", document);
}

/// Writes a character that is more than twice as wide as it is high.
inline app::CharacterSource wideWork() {
  engine::Json document = sampleDocument();
  for (engine::Json& element : document["info"])
    if (element["spineType"] == "head") element["transform"]["xScale"] = 4 * element["transform"].value("xScale", 1.0);
  return writeWork("wide", document);
}

/// Writes a character that is cut from paper altogether, with long arms that hang down.
inline app::CharacterSource cutWork() {
  using engine::Json;
  const auto at = [](engine::Point place) {
    return Json{{"x", place.x}, {"y", place.y}, {"xScale", 1}, {"yScale", 1}, {"rotation", 0}};
  };
  const auto part = [&](const char* kind, const std::string& type, engine::Point place, engine::Size size) {
    const auto [width, height] = size;
    const Json paper{{"material", "large/2"}, {"vertices", {0, 0, width, 0, width, height, 0, height}}};
    return Json{{"spineType", kind},
                {"spine", type + "/custom"},
                {"transform", at(place)},
                {"children", Json::array({{{"spineType", "cutoff"}, {"transform", at({})}, {"custom", paper}}})}};
  };
  Json parts{part("customGroup", "body", {0, 0}, {260, 400}), part("headGroup", "headGroup", {0, -350}, {300, 300})};
  for (const double side : {-1, 1}) {
    parts.push_back(part("customGroup", "hand", {side * 170, 20}, {70, 400}));
    parts.push_back(part("customGroup", "leg", {side * 70, 320}, {70, 250}));
  }
  return writeWork("cut", {{"info", parts}});
}
