#pragma once
// The app's small records: one JSON value a file.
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
  /// The record holds the new value whole, or stays as it was: then the answer is false, and a full disk is told to the
  /// user. Nothing, false and what JSON cannot carry are no records.
  [[nodiscard]] static bool save(const std::string& name, const Json&, Directory = Directory::documents);

  /// The record; else `init`, which is saved where there is no record yet. A damaged one is left as it is; so is one
  /// that is no list, or no object, where `init` is one. Without `init` the fallback is an empty object, which is not
  /// saved.
  static Json load(const std::string& name, const Json& init = {}, Directory = Directory::documents);

  /// Nothing for a missing or damaged record.
  static std::optional<Json> loadJson(const std::string& name, Directory = Directory::documents);

  /// Tells the user that something could not be written.
  static void alertNoStorage();
};

}  // namespace lib
