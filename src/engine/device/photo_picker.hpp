#pragma once
// Lets the user choose a photo: `run().device->photoPicker`. The dialogue is the desktop's own, and the photo is
// decoded on a worker thread.
//
//   picker.open();
//   if (const auto answer = picker.takeAnswer()) ...  // every frame
//
// Without a window no dialogue opens, and the picker waits for a test or a script to call `choose`.

#include <future>
#include <optional>
#include <string>

#include "engine/core/worker.hpp"
#include "engine/graphics/picture.hpp"

namespace engine {

class PhotoPicker {
 public:
  struct Answer {
    /// Upright, and at most `largestSide` pixels wide and high. Empty after a cancel and for an unreadable file.
    std::optional<Picture> photo = {};
    /// The desktop has no dialogue to choose a photo with.
    bool noLibrary = false;
  };
  static constexpr int largestSide = 2560;

  explicit PhotoPicker(bool windowless) : asksDesktop(!windowless) {}
  /// Whether `open` shows the desktop's dialogue. A test sets it to talk to a stand-in portal.
  bool asksDesktop;

  /// Opens the dialogue. One that is still open is closed without an answer.
  void open();
  /// Closes the dialogue without an answer.
  void close();
  /// True from `open` until the answer is taken or the picker is closed.
  bool isOpen() const { return open_; }
  /// Returns the answer once, as soon as it is ready, and nothing before or after that.
  std::optional<Answer> takeAnswer();

  /// Answers the open picker in the user's place, and waits until the file is decoded. Throws when none is open.
  void choose(const std::string& path);

 private:
  /// Runs a job that returns an `Answer` on the worker thread.
  template <class Job>
  void startJob(Job);

  bool open_ = false;
  std::future<Answer> answer_;
  Worker worker_;
};

}  // namespace engine
