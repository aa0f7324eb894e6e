#pragma once
// Reads and writes whole files: `run().files`. A name is a path relative to a base directory, with "/" between its
// parts.
//
//   if (auto saved = files.write("data/7/data.json", text); !saved) log.error(saved.error);
//
// No name leads out of its base directory: one that contains ".." as a part counts as missing and cannot be written.

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/directory.hpp"

namespace engine {

/// The outcome of an operation. It converts to true on success; otherwise `error` tells the reason.
struct Result {
  std::string error;
  explicit operator bool() const { return error.empty(); }
};

/// The parts of a path, which joined give the path again. The ending begins at the first dot of the file's name.
struct PathInfo {
  std::string dirname;            // with its closing "/"; empty if there is none
  std::string filename;           // the rest: `basename` and `extname`
  std::string basename, extname;  // the ending includes its dot
};
PathInfo pathinfo(const std::string& path);

class Files {
 public:
  /// Takes the documents directory, or an empty text for the user's own. Creates it if it is missing, and empties the
  /// temporary directory.
  explicit Files(const std::string& documents = {});

  /// Returns the absolute path, or an empty text for a name that would leave the directory.
  std::string path(const std::string& name, Directory = Directory::documents) const;
  bool exists(const std::string& name, Directory = Directory::documents) const;
  bool isDirectory(const std::string& name, Directory = Directory::documents) const;

  /// Returns nothing if the file is missing or cannot be read.
  std::optional<std::string> read(const std::string& name, Directory = Directory::documents) const;
  /// Replaces a file atomically: it has either all the new content or the old one, even after a crash. Its folder must
  /// exist.
  [[nodiscard]] Result write(const std::string& name, std::string_view data, Directory = Directory::documents);
  /// Creates the file if it is missing. After a failure it is cut back to its old length.
  [[nodiscard]] Result append(const std::string& name, std::string_view data, Directory = Directory::documents);
  /// Writes the copy atomically, like `write`.
  [[nodiscard]] Result copy(const std::string& from, Directory, const std::string& to, Directory);
  /// Copies a file, and removes the source only when the copy is complete.
  [[nodiscard]] Result move(const std::string& from, Directory, const std::string& to, Directory);
  /// Renames a file or a folder. An existing file of the new name is replaced atomically.
  [[nodiscard]] Result rename(const std::string& from, const std::string& to, Directory = Directory::documents);
  /// Waits until the names of a documents folder are on the disk: what was written or renamed there before then
  /// survives a power cut.
  void syncFolder(const std::string& name) const;
  /// Removes a file or an empty folder.
  Result remove(const std::string& name, Directory = Directory::documents);

  /// Creates every missing folder of the path.
  Result makeDirP(const std::string& name, Directory = Directory::documents);
  /// Removes a file, or a folder with everything in it; with `childrenOnly`, the emptied folder stays. A link is
  /// removed, not followed. It is no failure if there is nothing to remove.
  Result removeDirRecursive(const std::string& name, Directory = Directory::documents, bool childrenOnly = false);
  /// Returns the sorted names in a folder, without those that begin with a dot. A missing folder gives an empty list.
  std::vector<std::string> list(const std::string& name, Directory = Directory::documents) const;

 private:
  std::string bases_[4];  // the absolute path of each `Directory`
};

}  // namespace engine
