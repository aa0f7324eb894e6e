#pragma once
// Packs and unpacks zip archives on a worker thread, one job after the other. In a later frame, each job calls
// `onComplete` if it succeeded or `onBlock` if it failed. The destructor waits for the running job, and nothing is
// called back after that.
//
//   zip.uncompress({.zipFile = "paint.zip", .dstBaseDir = Directory::caches}, [this](auto& files) { adopt(files); });

#include <string>
#include <vector>

#include "engine/files/directory.hpp"
#include "lib/core/callback.hpp"
#include "lib/core/job_queue.hpp"

namespace lib {

class ZipUtility {
 public:
  using Paths = std::vector<std::string>;
  struct Packing {
    std::string zipFile;
    engine::Directory zipBaseDir = engine::Directory::temporary;
    Paths srcFiles = {};  // each is stored under its name without the folder
    engine::Directory srcBaseDir = engine::Directory::documents;
  };
  struct Unpacking {
    std::string zipFile;
    engine::Directory zipBaseDir = engine::Directory::temporary;
    engine::Directory dstBaseDir = engine::Directory::caches;
  };

  void compress(Packing, Callback<> onComplete, Callback<> onBlock = {});
  /// `onComplete` receives the names of the files in `dstBaseDir`. Nothing is kept of a damaged or unsafe archive.
  void uncompress(Unpacking, Callback<const Paths&> onComplete, Callback<> onBlock = {});

 private:
  JobQueue jobs_;
};

}  // namespace lib
