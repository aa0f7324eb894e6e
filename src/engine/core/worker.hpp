#pragma once
// A thread for a job that waits for a device until it is told to stop, such as the camera. The loop never waits for it,
// except when the worker is destroyed. Short computations go to the `ThreadPool` instead.
//
//   worker.start([result](std::stop_token stop) { while (!stop.stop_requested()) ... });

#include <stop_token>
#include <thread>
#include <utility>

namespace engine {

class Worker {
 public:
  /// Asks the present job to stop. The new one begins when that has returned. A job must not throw.
  template <class Job>
  void start(Job job) {
    stop();
    thread_ = std::jthread([earlier = std::move(thread_), job = std::move(job)](std::stop_token stop) mutable {
      if (earlier.joinable()) earlier.join();
      if (!stop.stop_requested()) job(stop);
    });
  }

  /// Asks the job to stop, and returns at once.
  void stop() { thread_.request_stop(); }

 private:
  std::jthread thread_;
};

}  // namespace engine
