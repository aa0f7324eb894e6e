#pragma once
// Fingers. An event goes to what lies under the finger, from the top down, until a listener answers true; or, once an
// object has taken the focus of a finger, to that object alone. What nobody takes goes to the run's events.

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/geometry.hpp"

namespace engine {

class DisplayObject;

enum class TouchPhase { began, moved, ended, cancelled };
using TouchId = std::int64_t;  // new for every touch; 0 is nobody's

/// One changeable record: handlers change, copy and pass it on.
struct TouchEvent {
  TouchPhase phase = TouchPhase::began;
  TouchId id = 0;
  double x = 0, y = 0, xStart = 0, yStart = 0;  // content units
  double time = 0;
  DisplayObject* target = nullptr;  // whose listener is being called
  bool fake = false;                // made up by the app, not by a finger

  Point point() const { return {x, y}; }
};

/// In the simulator: clicks of the mouse in quick succession, told to the run's events.
struct TapEvent {
  int count = 1;
  double x = 0, y = 0;
};

class Touches {
 public:
  /// From the next event on the touch goes to this object alone. Unknown ids do no harm.
  void setFocus(DisplayObject&, TouchId);
  void clearFocus(TouchId);
  void clearAllFocus();
  DisplayObject* focus(TouchId) const;
  /// The holder hears `cancelled` and holds no more: of one object's touches, or of all. The fingers go on unheld.
  void takeAway(const DisplayObject* holder = nullptr);
  /// Is this finger still on the screen?
  bool isDown(TouchId) const;

  /// What the window or a test tells, by the device's own finger number. Heard in the next pass of the loop; of several
  /// moves only the last one.
  void finger(std::int64_t device, TouchPhase, Point content);
  /// Like a finger that begins, but this one belongs to whoever holds the leader's touch, wherever it lies. It is
  /// ignored when nobody does, and as soon as nobody holds it.
  void join(std::int64_t device, std::int64_t leader, Point content);
  void step();
  /// Every living touch is cancelled.
  void cancelAll();
  int count() const { return static_cast<int>(fingers_.size()); }

 private:
  struct Finger {
    std::int64_t device;
    TouchId id;
    Point start, last;
    std::weak_ptr<DisplayObject> focus;
    bool ending = false;
    bool joined = false;
  };
  using Objects = std::vector<std::shared_ptr<DisplayObject>>;
  struct News {
    std::int64_t device;
    TouchPhase phase;
    Point at;
    std::optional<std::int64_t> leader = {};
  };
  Finger* find(TouchId);
  /// Returns the finger of that device number which is down, or null.
  Finger* findDown(std::int64_t device);
  void hear(const News&);
  void deliver(TouchEvent&);

  std::vector<News> news_;
  std::vector<Finger> fingers_;
  TouchId lastId_ = 0;
  Objects under_;
};

}  // namespace engine
