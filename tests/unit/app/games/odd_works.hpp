#pragma once
// Works that are unlike a course sample, for the tests that every character fits its place. Each function writes a work
// without a picture and returns its data path.

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/files/files.hpp"
#include "engine/json/json.hpp"
#include "engine/run.hpp"

inline std::string writeWork(const std::string& name, const engine::Json& document) {
  auto& files = *engine::run().files;
  const std::string dataPath = "data/" + name + "/";
  EXPECT_TRUE(files.makeDirP(dataPath) && files.write(dataPath + "data.json", document.dump()));
  return dataPath;
}

/// The document of a course sample, to be changed.
inline engine::Json sampleDocument() {
  return engine::Json::parse(*engine::run().files->read("assets/course/5/data.json", engine::Directory::resource));
}

/// A head without a body, which cannot play.
inline std::string bareHeadWork() {
  engine::Json document = sampleDocument();
  std::erase_if(document["info"].get_ref<engine::Json::array_t&>(),
                [](const engine::Json& element) { return element["spineType"] == "other"; });
  return writeWork("head", document);
}

/// More than twice as wide as it is high.
inline std::string wideWork() {
  engine::Json document = sampleDocument();
  for (engine::Json& element : document["info"])
    if (element["spineType"] == "head") element["transform"]["xScale"] = 4 * element["transform"].value("xScale", 1.0);
  return writeWork("wide", document);
}
