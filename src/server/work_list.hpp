#pragma once
// The server's list of the newest or the best works. Nothing in it is trusted.
//
//   {"thumb_url": "https://files.example/works", "items": [{"id": 7, "tb": "7/thumb.png", "dn": 12}]}

#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/json/json.hpp"

namespace server {

struct ListItem {
  /// The server's id of the work: a number or a text, as it was received.
  engine::Json id;
  /// The path of the thumbnail below the list's `thumb_url`. It is safe to use as a local path.
  std::string tb;
  /// How often the work was downloaded.
  double dn = 0;

  /// Returns the path of the archive of its paintings, which lies beside the thumbnail.
  std::string archivePath() const;
  /// Returns the id percent-encoded, for a URL.
  std::string encodedId() const;
};

struct WorkList {
  /// Returns nothing for an answer that is no list, or is longer than 4 MB. Items without an id, or whose thumbnail's
  /// path could lead out of a folder, are left out.
  static std::optional<WorkList> parse(std::string_view answer);

  /// The address below which the works' files lie, without a closing slash.
  std::string thumb_url;
  std::vector<ListItem> items = {};
};

}  // namespace server
