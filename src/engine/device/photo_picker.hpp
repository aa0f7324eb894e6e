#pragma once
// Lets the user choose a photo: `run().device->photoPicker`. The dialogue is the desktop's own, and the photo is
// decoded beside the loop.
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
    /// Upright, and at most `largestSide` pixels wide and high. Nothing after a cancel or for an unreadable file.
    std::optional<Picture> photo = {};
    /// The desktop has no dialogue to choose a photo with.
    bool noLibrary = false;
  };
  static constexpr int largestSide = 2560;

  explicit PhotoPicker(bool windowless) : asksDesktop(!windowless) {}
  bool asksDesktop;

  /// Opens the dialogue. One that is still open is closed without an answer.
  void open();
  /// Closes the dialogue without an answer.
  void close();
  /// True from `open` until the answer is taken or the picker is closed.
  bool isOpen() const { return open_; }
  /// Returns the answer once, as soon as it is there.
  std::optional<Answer> takeAnswer();

  /// Answers the open picker in the user's place, and waits until the file is decoded. Throws when none is open.
  void choose(const std::string& path);

 private:
  template <class Job>
  void workOut(Job);

  bool open_ = false;
  std::future<Answer> answer_;
  Worker worker_;
};

}  // namespace engine
