#pragma once
// Adds new animations to a skeleton's document, made of keys of its own ones, so that an artist can keep them.
// `engine::skeleton::generateAnimation` makes one for a skeleton that is already in use.
//
//   AnimeCombine tool(*lib::Data::loadJson(path));
//   if (tool.generate("startled", engine::skeleton::readFrames(list))) tool.saveToFile();

#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "engine/json/json.hpp"
#include "engine/skeleton/frames.hpp"

namespace app {

class AnimeCombine {
 public:
  using Frame = engine::skeleton::Frame;

  explicit AnimeCombine(engine::Json skeleton) : data(std::move(skeleton)) {}

  engine::Json data;
  /// Stores an animation, in place of an earlier one of that name. Returns false if it is empty, because the document
  /// has none of the frames' sources.
  bool generate(const std::string& name, const std::vector<Frame>&);
  /// Writes the document to "skeleton_combine.json" in the documents directory.
  [[nodiscard]] bool saveToFile() const;

 private:
  void addTranslate(engine::Json& animation, const Frame&) const;
};

}  // namespace app
