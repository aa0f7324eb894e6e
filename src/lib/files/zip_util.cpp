#include "lib/files/zip_util.hpp"

#include "engine/files/archive.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"

namespace lib {

void ZipUtility::compress(Packing job, Callback<> onComplete, Callback<> onBlock) {
  const auto pack = [job = std::move(job), &files = *engine::run().files] {
    return static_cast<bool>(engine::compress(files, job.srcFiles, job.srcBaseDir, job.zipFile, job.zipBaseDir));
  };
  jobs_.add(pack, [=](bool packed) {
    if (packed) return onComplete();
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
      for (const std::string& file : unpacked.names) app().log.debug(file);
      return onComplete(unpacked.names);
    }
    app().log.error("Unzip error");
    onBlock();
  });
}

}  // namespace lib
