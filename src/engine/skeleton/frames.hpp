#pragma once
// Makes a new animation out of single keys of a skeleton's own ones, as a flick book is made of drawings.
//
//   const auto frames = readFrames(*parseJson(R"({"frames": [{"time": 0, "meta": "greeting-1"},
//                                                            {"time": 15, "meta": "scare-2"}]})"));
//   state.set(0, generateAnimation(*data, "startled", frames));

#include <optional>
#include <string>
#include <vector>

#include "engine/json/json.hpp"
#include "engine/skeleton/skeleton_data.hpp"

namespace engine::skeleton {

/// One moment of the new animation: it takes the key of that number from every timeline of a source.
struct Frame {
  double time = 0;     // seconds
  std::string source;  // the name of an animation
  size_t key = 0;      // counts from 0
  Point translate;     // moves the root, besides
};

/// Reads the list "frames" of a document. There, times are in thirtieths of a second and keys count from 1: "scare-2".
std::vector<Frame> readFrames(const Json& document);

/// What changes while the keys are copied.
struct FrameOptions {
  bool flipX = false, flipY = false;
  /// A bone, such as an eyeball, that stays within a radius around its `offset` from the setup pose.
  struct Bound {
    int bone;
    double radius;
    Point offset;
  };
  std::optional<Bound> bound = {};
};

/// A timeline without a key of that number takes no part in that frame, nor does a frame whose source is unknown.
std::shared_ptr<const Animation> generateAnimation(const SkeletonData&, std::string name, std::vector<Frame>,
                                                   const FrameOptions& = {});

}  // namespace engine::skeleton
