#pragma once
// Threads for short computations beside the loop, such as decoding a picture. Jobs begin in the order of their coming.
//
//   std::future<std::string> bytes = run().threads->start([picture] { return encodePng(picture); });
//
// A job may use only what it has captured by value: dropping its future neither stops it nor waits for it. Work that
// blocks for long would hold up the others and needs a thread of its own (`Worker`, `lib::JobQueue`).

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <future>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {

class ThreadPool {
 public:
  /// Starts one thread for each processor but one, and at least one.
  ThreadPool();

  /// The future gives what the job returns or throws. A job that has not begun when the pool is destroyed never runs.
  template <class Job>
  [[nodiscard]] auto start(Job job) {
    std::packaged_task<std::invoke_result_t<Job&>()> task(std::move(job));
    auto result = task.get_future();
    push(std::packaged_task<void()>(std::move(task)));
    return result;
  }

  /// Waits for a job's result on the loop's thread, and adds the time to `timeWaited`.
  template <class Result>
  Result await(std::future<Result>& result) {
    const auto begin = std::chrono::steady_clock::now();
    result.wait();
    timeWaited_ += std::chrono::steady_clock::now() - begin;
    return result.get();
  }
  /// Returns for how many ms the loop has stood still in `await`. Its processor time does not show that.
  double timeWaited() const { return timeWaited_.count(); }
  /// Tells whether no job runs or waits for a thread.
  bool isIdle() const { return unfinished_ == 0; }

 private:
  void push(std::packaged_task<void()>);
  void serve(const std::stop_token&);

  std::chrono::duration<double, std::milli> timeWaited_{};
  std::atomic<int> unfinished_ = 0;
  std::mutex mutex_;
  std::condition_variable_any jobAdded_;
  std::deque<std::packaged_task<void()>> jobs_;
  std::vector<std::jthread> threads_;  // last, so that they end before what they use
};

/// Tells whether `get` would return without waiting.
template <class Result>
bool isReady(const std::future<Result>& future) {
  return future.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

}  // namespace engine
