#pragma once
// Whole files in the base directories. A path is relative to one of them, with "/" between its parts:
//
//   if (auto saved = files.write("data/7/data.json", text); !saved) Log.error(saved.error);
//
// No path leads out of its directory: one with a ".." names nothing.

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/directory.hpp"

namespace engine {

/// True, or the reason why not.
struct Result {
  std::string error;
  explicit operator bool() const { return error.empty(); }
};

class Files {
 public:
  /// `documents`: the documents directory, made if missing; empty: the user's own. Empties the temporary directory.
  explicit Files(const std::string& documents = {});

  /// The full path; empty when it would leave the directory.
  std::string path(const std::string& name, Directory = Directory::documents) const;
  bool exists(const std::string& name, Directory = Directory::documents) const;
  bool isDirectory(const std::string& name, Directory = Directory::documents) const;

  std::optional<std::string> read(const std::string& name, Directory = Directory::documents) const;
  /// The file holds the new content whole, or stays as it was, whatever happens meanwhile.
  [[nodiscard]] Result write(const std::string& name, std::string_view data, Directory = Directory::documents);
  [[nodiscard]] Result append(const std::string& name, std::string_view data, Directory = Directory::documents);
  [[nodiscard]] Result copy(const std::string& from, Directory, const std::string& to, Directory);
  /// The source stays until the copy is whole.
  [[nodiscard]] Result move(const std::string& from, Directory, const std::string& to, Directory);
  /// Over an existing file in one step.
  [[nodiscard]] Result rename(const std::string& from, const std::string& to, Directory = Directory::documents);
  /// A file or an empty folder.
  Result remove(const std::string& name, Directory = Directory::documents);

  /// Makes every missing folder of the path.
  Result makeDirP(const std::string& name, Directory = Directory::documents);
  /// A file, or a folder with everything in it. Never follows links.
  Result removeDirRecursive(const std::string& name, Directory = Directory::documents, bool childrenOnly = false);
  /// Sorted names of what lies in a folder, without hidden ones.
  std::vector<std::string> list(const std::string& name, Directory = Directory::documents) const;

 private:
  std::string bases_[4];
};

}  // namespace engine
