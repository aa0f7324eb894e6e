#pragma once
// Reads skeleton documents: JSON of the form
//
//   {"skeleton": {"config": "..."},
//    "bones": [{"name", "parent", "x", "y", "rotation", "scaleX", "scaleY", "shearX", "shearY"}, ...],   parents first
//    "slots": [{"name", "bone", "attachment", "color", "blend"}, ...],                                in drawing order
//    "skins": {"default": {SLOT: {ATTACHMENT: {"x", "y", "rotation", "scaleX", "scaleY", "width", "height", "path",
//                                              "color"}}}},
//    "events": {NAME: {"int", "float", "string"}},
//    "animations": {NAME: {"bones": {BONE: {"rotate": [{"time", "angle", "curve"}, ...], "translate": [{"time", "x",
//                                           "y", "curve"}, ...], "scale": [...], "shear": [...]}},
//                          "slots": {SLOT: {"attachment": [{"time", "name"}, ...], "color": [{"time", "color"}, ...]}},
//                          "events": [{"time", "name", "int", "float", "string"}, ...]}}}
//
// An attachment with "type": "mesh" bends. Besides "width" and "height" of its picture it has "uvs" [u, v, ...],
// "triangles" [vertex, ...] and "vertices": [x, y, ...] on the slot's bone, or for each vertex the number of its bones
// and for each of these its place in "bones", x, y and a weight. An animation adds to these x and y, from the number at
// "offset" on, by "deform": {SKIN: {SLOT: {ATTACHMENT: [{"time", "offset", "vertices", "curve"}, ...]}}}.
//
// y points up, angles are degrees counter-clockwise, times seconds, colours "rrggbbaa". Keys are relative to the setup
// pose: scales multiply it, the others add to it. What is missing is 0, 1 for scales, or the name for a path. A curve
// is "stepped", the two inner points [x1, y1, x2, y2] of a Bezier curve from (0, 0) to (1, 1), or [y1, y2] with x at
// the thirds; without one a value changes evenly.

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/json/json.hpp"
#include "engine/skeleton/skeleton_data.hpp"

namespace engine::skeleton {

struct ReadOptions {
  double scale = 1;                                                                 // of lengths, places and sizes
  std::function<std::shared_ptr<void>(const std::string& path)> picture = nullptr;  // asked once for each attachment
};

/// Either data, or the reason why there is none.
struct ReadResult {
  std::shared_ptr<SkeletonData> data;
  std::string error;

  explicit operator bool() const { return data != nullptr; }
};

/// Reads a skeleton document, from its text or already decoded. Unknown keys are passed over, values of a wrong type
/// count as missing, and so do timelines and attachments of bones and slots that the document doesn't hold, meshes
/// whose lists don't fit together, and attachments of other types.
[[nodiscard]] ReadResult parseSkeleton(std::string_view text, const ReadOptions& options = {});
[[nodiscard]] ReadResult readSkeleton(const Json& document, const ReadOptions& options = {});

}  // namespace engine::skeleton
