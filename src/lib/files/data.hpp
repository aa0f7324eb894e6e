#pragma once
// The app's small records. Each is a file that holds one JSON value.
//
//   const int best = Data::load("best_score", 0);
//   if (score > best && !Data::save("best_score", score)) return;

#include <nlohmann/json.hpp>
#include <optional>
#include <string>

#include "engine/files/directory.hpp"
#include "engine/json/json.hpp"

namespace lib {

using engine::Directory;
using engine::Json;

struct Data {
  /// Writes a record atomically. If that fails, it keeps the old value, alerts the user and returns false. It also
  /// returns false for null, for false and for values that JSON cannot carry, such as NaN.
  [[nodiscard]] static bool save(const std::string& name, const Json&, Directory = Directory::documents);

  /// Returns the record. If there is none, it saves and returns `init`. If the record is damaged, or if `init` is an
  /// array or an object and the record has another type, it returns `init` and leaves the file alone. Without `init`
  /// the fallback is an empty object, which is not saved.
  static Json load(const std::string& name, const Json& init = {}, Directory = Directory::documents);

  /// Returns the content of any JSON file, or nothing if it is missing or damaged.
  static std::optional<Json> loadJson(const std::string& name, Directory = Directory::documents);

  /// Shows the alert that tells the user that something could not be saved.
  static void alertNoStorage();
};

}  // namespace lib
