#pragma once
// Does slow work with files beside the loop, one job after the other, and hands each result back in a later frame.
//
//   jobs.add([path] { return readPicture(path); }, [this](auto& picture) { show(picture); });
//
// The work may use files and what it has captured, but no display object. Nothing is called back once the queue is
// gone; its destructor waits for the job that has begun. Without a window each frame waits for one job, so that a test
// runs the same way every time.

#include <deque>
#include <functional>
#include <future>
#include <memory>
#include <type_traits>

#include "lib/core/callback.hpp"
#include "lib/time/timer_manager.hpp"

namespace lib {

class JobQueue {
 public:
  /// `then` receives what `work` returned. If that throws, the error is reported and `then` receives a
  /// value-initialised result (false, empty). Both are destroyed on the loop's thread.
  template <class Work, class Then>
  void add(Work work, Then then) {
    const auto result = std::make_shared<std::invoke_result_t<Work&>>();
    push({[result, work = std::move(work)] { *result = work(); }, [result, then = std::move(then)] { then(*result); }});
  }
  /// Drops the jobs that wait. The one that has begun runs to its end, but calls nothing back.
  void cancelAll();

 private:
  struct Job {
    std::function<void()> work;
    Callback<> then;
  };
  void push(Job);
  void startNext();
  void finish();

  std::deque<Job> jobs_;
  std::future<void> running_;  // of the first job
  TimerManager timers_;
};

}  // namespace lib
