#pragma once
// The run: everything that lives as long as the program, made by main or by a test.
//
//   engine::Run run({.windowless = true, .width = 768, .height = 1024});
//   run.stage->add<engine::Circle>(768, 1024, 100);
//   run.frame();

#include <memory>
#include <random>
#include <string>

#include "engine/core/calls.hpp"
#include "engine/core/events.hpp"
#include "engine/core/geometry.hpp"

namespace engine {

class Audio;
class Device;
class Effects;
class Files;
class Fonts;
class Group;
class Http;
class Physics;
class Renderer;
class Scenes;
class Textures;
class ThreadPool;
class Timers;
class Touches;
class Tweens;
class Window;

struct RunOptions {
  bool windowless = false;         // no window, no sound device; a test steps the clock
  int width = 768, height = 1024;  // of the window, in pixels
  double topInset = 0;             // pixels that a notch takes
  bool simulator = false;          // a developer's device: test aids are on
  unsigned seed = 0;               // 0: from the clock
  /// Directory. Empty: the user's own, or without a window an empty one for this run alone.
  std::string documents = {};
  std::string title = "Paper Friends";
  std::string icon = "assets/icon.png";  // of the window, in the resource directory
  /// Without a window nobody sees a frame, so it is prepared but not rasterised. Set this to measure whole frames or to
  /// read the window's pixels. Canvases and captures are drawn either way.
  bool drawsUnseenFrames = false;
};

/// Once a frame; `time` is the frame clock in ms.
struct FrameEvent {
  double time;
};
/// `open`: the system hands the running app an address or a file.
enum class SystemEvent { start, suspend, resume, open, exit };

/// The content area is 1536 by 2048, letterboxed; what lies outside it but inside the window is drawn too. Read at the
/// start; a resized window is only rescaled.
struct Screen {
  static constexpr double contentWidth = 1536, contentHeight = 2048;
  double pixelWidth = 0, pixelHeight = 0;
  double ratio = 1;  // pixels of a unit
  Size visible;      // all of the window, in units
  Point origin;      // content coordinates of the window's top-left corner, 0 or below
  double topInset = 0, leftInset = 0, bottomInset = 0, rightInset = 0;  // safe area, in units
};

/// Where the visible area stands in the window, in its pixels from the top left. Changes with the window.
struct Viewport {
  int x = 0, y = 0, width = 0, height = 0;
};

class Run {
 public:
  explicit Run(RunOptions = {});
  ~Run();
  Run(const Run&) = delete;

  /// One pass: system events; touches; background answers; clock; physics and its contacts; timers; tweens; the frame
  /// event; drawing.
  void frame(double milliseconds = 1000 / framesPerSecond);
  /// Frames at the screen's pace until the window closes or `quit`.
  void loop();
  /// The next frame is the last one: it tells `SystemEvent::exit`.
  void quit() { quitting_ = true; }
  bool over() const { return over_; }

  void suspend();
  void resume();
  bool suspended() const { return suspended_; }
  /// After the system has taken the graphics context away: everything comes back as it was at the suspend.
  void renewGraphics();

  /// The present run, or nothing.
  static Run* alive();
  /// To the `UnhandledError` listeners; a failure in one of those stays on the console.
  void tell(UnhandledError&);
  /// Unhandled errors so far.
  int errorCount() const { return errorCount_; }

  /// From shares of the window's width and height, 0 to 1.
  Point toContent(Point window) const;

 private:
  struct Alive {
    explicit Alive(Run&);
    ~Alive();
  } alive_;
  std::unique_ptr<Window> window_;  // goes after all that holds something on the graphics card

 public:
  /// ms since the start, the same for a whole frame. Stands still while suspended.
  double now = 0;
  static constexpr double framesPerSecond = 60;
  Screen screen;
  Viewport viewport;
  const RunOptions options;
  std::mt19937_64 random;

  /// Everything that is in memory, held by whomever.
  struct {
    int objects = 0, listeners = 0;
  } living;

  /// FrameEvent, SystemEvent, UnhandledError, and touches that nobody took.
  Events events;
  std::unique_ptr<ThreadPool> threads;
  std::unique_ptr<Files> files;
  std::unique_ptr<Device> device;
  std::unique_ptr<Renderer> renderer;
  std::unique_ptr<Effects> effects;
  std::unique_ptr<Textures> textures;
  std::unique_ptr<Fonts> fonts;
  std::shared_ptr<Group> stage;
  std::unique_ptr<Touches> touches;
  std::unique_ptr<Timers> timers;
  std::unique_ptr<Tweens> tweens;
  std::unique_ptr<Physics> physics;
  std::unique_ptr<Audio> audio;
  std::unique_ptr<Http> http;
  std::unique_ptr<Scenes> scenes;  // go first: they use all the others

 private:
  void fitViewport();

  std::string scratch_;
  int errorCount_ = 0;
  bool started_ = false, suspended_ = false, kept_ = false, quitting_ = false, over_ = false, telling_ = false;
};

/// The one that is alive.
Run& run();

}  // namespace engine
