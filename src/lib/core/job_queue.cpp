/*
 * Runs the front job on a thread of its own while a timer polls for its end on the loop.
 */
#include "lib/core/job_queue.hpp"

#include "engine/core/thread_pool.hpp"
#include "engine/run.hpp"

namespace lib {

void JobQueue::cancelAll() {
  if (jobs_.empty()) return;
  // The thread holds a reference to the front job's work, so that job stays and loses only its
  // callback.
  jobs_.erase(jobs_.begin() + 1, jobs_.end());
  jobs_.front().then = {};
}

void JobQueue::push(Job job) {
  jobs_.push_back(std::move(job));
  if (jobs_.size() == 1) startNext();
}

void JobQueue::startNext() {
  running_ = std::async(std::launch::async, std::ref(jobs_.front().work));
  const auto isDone = [this] { return engine::run().waitsForJobs() || engine::isReady(running_); };
  timers_.peroidCheck(0, isDone, [this] { finish(); });
}

/// The callback comes last: it may end the queue's life.
void JobQueue::finish() {
  // `get` rethrows what the work threw; `protect` keeps that from stopping the queue.
  engine::protect([&] { running_.get(); });
  const Job job = std::move(jobs_.front());
  jobs_.pop_front();
  if (!jobs_.empty()) startNext();
  job.then();
}

}  // namespace lib
