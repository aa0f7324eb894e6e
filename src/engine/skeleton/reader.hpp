#pragma once
// Reads skeleton documents.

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
/// count as missing, and so do timelines and attachments of bones and slots that the document doesn't hold.
[[nodiscard]] ReadResult parseSkeleton(std::string_view text, const ReadOptions& options = {});
[[nodiscard]] ReadResult readSkeleton(const Json& document, const ReadOptions& options = {});

}  // namespace engine::skeleton
