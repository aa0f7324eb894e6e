#pragma once
// Packs and unpacks beside the loop, one job after the other. Each job tells its end once, in a later frame. Nothing is
// called back once the utility is gone; it waits for the job that has begun.
//
//   zip.uncompress({.zipFile = "paint.zip", .dstBaseDir = Directory::caches}, [this](auto& files) { adopt(files); });

#include <string>
#include <vector>

#include "engine/files/directory.hpp"
#include "lib/system/callback.hpp"
#include "lib/system/job_queue.hpp"

namespace lib {

class ZipUtility {
 public:
  using Paths = std::vector<std::string>;
  struct Packing {
    std::string zipFile;
    engine::Directory zipBaseDir = engine::Directory::temporary;
    Paths srcFiles = {};  // each goes in under its bare name
    engine::Directory srcBaseDir = engine::Directory::documents;
  };
  struct Unpacking {
    std::string zipFile;
    engine::Directory zipBaseDir = engine::Directory::temporary;
    engine::Directory dstBaseDir = engine::Directory::caches;
  };

  void compress(Packing, Callback<> onComplete, Callback<> onBlock = {});
  /// Tells the paths of the files in `dstBaseDir`. Of a damaged or unsafe archive nothing is kept.
  void uncompress(Unpacking, Callback<const Paths&> onComplete, Callback<> onBlock = {});

 private:
  JobQueue jobs_;
};

}  // namespace lib
