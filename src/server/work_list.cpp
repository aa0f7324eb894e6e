#include "server/work_list.hpp"

#include <algorithm>

#include "server/percent_encode.hpp"

namespace server {
namespace work_list {

using engine::Json;

constexpr std::string_view thumbnailEnding = "thumb.png";
constexpr size_t longestAnswer = 4 << 20;

bool isThumbnailPath(const std::string& path) {
  const std::string enclosed = "/" + path;
  const auto has = [&](const char* text) { return enclosed.find(text) != enclosed.npos; };
  return path.ends_with(thumbnailEnding) && !has("//") && !has("/./") && !has("/../") &&
         std::ranges::none_of(path, [](unsigned char c) { return c < 0x20; });
}

/// Returns null for a missing key, and for a value that is no object.
const Json& member(const Json& object, const char* key) {
  static const Json missing;
  return object.contains(key) ? object[key] : missing;
}

std::optional<ListItem> readItem(const Json& entry) {
  const Json &id = member(entry, "id"), &tb = member(entry, "tb"), &dn = member(entry, "dn");
  if (!id.is_number() && !id.is_string()) return {};
  if (!tb.is_string() || !isThumbnailPath(tb.get<std::string>())) return {};
  return ListItem{id, tb.get<std::string>(), dn.is_number() ? dn.get<double>() : 0};
}

}  // namespace work_list

std::string ListItem::archivePath() const {
  return tb.substr(0, tb.size() - work_list::thumbnailEnding.size()) + "custom.zip";
}

std::string ListItem::encodedId() const {
  constexpr std::string_view unreserved = "-._~";
  std::string encoded;
  for (const char byte : id.is_string() ? id.get<std::string>() : engine::printJson(id))
    encoded += unreserved.find(byte) != unreserved.npos ? std::string(1, byte) : percentEncode(byte);
  return encoded;
}

std::optional<WorkList> WorkList::parse(std::string_view answer) {
  using namespace work_list;
  const auto json = answer.size() <= longestAnswer ? engine::parseJson(answer) : std::nullopt;
  if (!json || !member(*json, "items").is_array() || !member(*json, "thumb_url").is_string()) return {};
  WorkList list{member(*json, "thumb_url").get<std::string>()};
  for (const Json& entry : member(*json, "items"))
    if (auto item = readItem(entry)) list.items.push_back(std::move(*item));
  return list;
}

}  // namespace server
