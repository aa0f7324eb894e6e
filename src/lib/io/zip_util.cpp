#include "lib/io/zip_util.hpp"

#include "engine/files/archive.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"

namespace lib {

void ZipUtility::compress(Packing job, Callback<> onComplete, Callback<> onBlock) {
  const auto pack = [job = std::move(job), &files = *engine::run().files] {
    return engine::compress(files, job.srcFiles, job.srcBaseDir, job.zipFile, job.zipBaseDir) ? Outcome(Paths())
                                                                                              : Outcome();
  };
  add({pack, "Zip error", std::move(onComplete), std::move(onBlock)});
}

void ZipUtility::uncompress(Unpacking job, Callback<const Paths&> onComplete, Callback<> onBlock) {
  const auto unpack = [job = std::move(job), &files = *engine::run().files] {
    return engine::uncompress(files, job.zipFile, job.zipBaseDir, job.dstBaseDir);
  };
  add({unpack, "Unzip error", std::move(onComplete), std::move(onBlock)});
}

void ZipUtility::add(Job job) {
  jobs_.push_back(std::move(job));
  if (jobs_.size() == 1) startNext();
}

void ZipUtility::startNext() {
  running_ = std::async(std::launch::async, jobs_.front().work);
  const auto done = [this] { return running_.wait_for(std::chrono::seconds(0)) == std::future_status::ready; };
  timers_.periodCheck(0, done, [this] { finish(); });
}

/// The callback comes last: it may end the utility's life.
void ZipUtility::finish() {
  Outcome outcome;
  engine::protect([&] { outcome = running_.get(); });
  const Job job = std::move(jobs_.front());
  jobs_.pop_front();
  if (!jobs_.empty()) startNext();
  if (outcome) return job.onComplete(*outcome);
  app().log.error(job.failure);
  job.onBlock();
}

}  // namespace lib
