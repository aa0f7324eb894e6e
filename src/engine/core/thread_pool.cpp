#include "engine/core/thread_pool.hpp"

#include <algorithm>

namespace engine {

ThreadPool::ThreadPool() {
  const unsigned count = std::max(2u, std::thread::hardware_concurrency()) - 1;
  for (unsigned i = 0; i < count; ++i) threads_.emplace_back([this](const std::stop_token& stop) { serve(stop); });
}

void ThreadPool::push(std::packaged_task<void()> job) {
  ++unfinished_;
  const std::lock_guard lock(mutex_);
  jobs_.push_back(std::move(job));
  jobAdded_.notify_one();
}

void ThreadPool::serve(const std::stop_token& stop) {
  while (!stop.stop_requested()) {
    std::unique_lock lock(mutex_);
    if (!jobAdded_.wait(lock, stop, [this] { return !jobs_.empty(); })) return;
    auto job = std::move(jobs_.front());
    jobs_.pop_front();
    lock.unlock();
    job();
    --unfinished_;
  }
}

}  // namespace engine
