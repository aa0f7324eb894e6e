#pragma once
// The documents among the assets that a developer's scene can show.

#include <algorithm>
#include <string>
#include <vector>

#include "engine/files/files.hpp"
#include "engine/run.hpp"

namespace scenes {

/// A document's folder and its name without the ending.
struct Document {
  std::string folder, name;
};

/// Returns the documents with this ending below a folder of the assets.
inline std::vector<Document> documentsIn(const std::string& folder, const std::string& ending) {
  const auto& files = *engine::run().files;
  std::vector<Document> found;
  for (const std::string& name : files.list(folder, engine::Directory::resource)) {
    const std::string path = folder + "/" + name;
    if (name.ends_with(ending)) {
      found.push_back({folder, name.substr(0, name.size() - ending.size())});
    } else if (files.isDirectory(path, engine::Directory::resource)) {
      std::ranges::copy(documentsIn(path, ending), std::back_inserter(found));
    }
  }
  return found;
}

}  // namespace scenes
