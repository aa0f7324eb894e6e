#pragma once
// Where the documents directory lies, and the lock that keeps a second copy of the program out of it.

#include <string>

namespace engine {

/// Returns the absolute path of `given`, or of the user's own documents directory when `given` is empty.
std::string documentsPath(const std::string& given);

/// Holds a documents directory for this process while it lives; a crash frees it too. A program takes it before it
/// makes its `Run`, which empties the temporary directory.
class DocumentsLock {
 public:
  /// Makes the directory if it is missing. Throws an `Error` with a plain message when somebody else holds it. On a
  /// file system without locks it holds nothing.
  explicit DocumentsLock(const std::string& documents = {});
  ~DocumentsLock();
  DocumentsLock(const DocumentsLock&) = delete;
  DocumentsLock& operator=(const DocumentsLock&) = delete;

 private:
  int descriptor_;
};

}  // namespace engine
