#include "lib/files/zip_util.hpp"

#include "engine/files/archive.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"

namespace lib {
namespace zip_util {

void tellEnd(const std::string& type) {
  app().log.debug("event.name:zip");
  app().log.debug("event.type:" + type);
}

}  // namespace zip_util

void ZipUtility::compress(Packing job, Callback<> onComplete, Callback<> onBlock) {
  const auto pack = [job = std::move(job), &files = *engine::run().files] {
    return static_cast<bool>(engine::compress(files, job.srcFiles, job.srcBaseDir, job.zipFile, job.zipBaseDir));
  };
  jobs_.add(pack, [=](bool packed) {
    if (packed) {
      zip_util::tellEnd("compress");
      return onComplete();
    }
    app().log.error("Zip error");
    onBlock();
  });
}

void ZipUtility::uncompress(Unpacking job, Callback<const Paths&> onComplete, Callback<> onBlock) {
  const auto unpack = [job = std::move(job), &files = *engine::run().files] {
    return engine::uncompress(files, job.zipFile, job.zipBaseDir, job.dstBaseDir);
  };
  jobs_.add(unpack, [=](const engine::Unpacked& unpacked) {
    if (unpacked) {
      zip_util::tellEnd("uncompress");
      for (const std::string& file : unpacked.names) app().log.debug(file);
      return onComplete(unpacked.names);
    }
    app().log.error("Unzip error");
    onBlock();
  });
}

}  // namespace lib
