#pragma once

#include <string>

#include "engine/files/directory.hpp"

namespace app {

/// Where a character's document lies: a course among the assets, or a saved work. The folder ends with "/".
struct CharacterSource {
  std::string folder;
  engine::Directory directory = engine::Directory::documents;
  friend bool operator==(const CharacterSource&, const CharacterSource&) = default;
};

}  // namespace app
