#pragma once
// The engine's root object. It owns the window, the clock, the stage and all services. `main` or a test makes one, and
// `run()` finds it from anywhere. Only one can exist at a time.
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
  bool windowless = false;  // opens neither a window nor a sound device; for tests, which call `frame` themselves
  int width = 768, height = 1024;  // the window's size in pixels
  /// Covers the whole display instead. There is no frame with a button to close it, so Escape and Enter, held together,
  /// quit the run.
  bool fullScreen = false;
  double topInset = 0;     // the height of a notch in pixels
  bool simulator = false;  // true on a developer's device, where the test aids are on
  unsigned seed = 0;       // for `Run::random`; 0 takes one from the clock
  /// The documents directory. If empty, it is the user's own, or without a window a fresh one that is deleted
  /// afterwards.
  std::string documents = {};
  std::string title = "Paper Friends";
  std::string icon = "assets/icon.png";  // the window's icon, in the resource directory
  /// Without a window nobody sees a frame, so it is prepared but not rasterised. Set this to measure whole frames or to
  /// read the window's pixels. Canvases and captures are drawn either way.
  bool drawsUnseenFrames = false;
  /// Without a window, a frame waits for the work beside the loop whose result it hands over, so that a test runs the
  /// same way every time. Set this to let frames go on meanwhile, as they do with a window.
  bool jobsTakeTime = false;
};

/// Sent to the run's events once a frame, before drawing. `time` is the frame clock and `delta` its advance since the
/// last frame, both in ms.
struct FrameEvent {
  double time, delta;
};
/// Sent to the run's events. `start` comes with the first frame and `exit` with the last. `suspend` and `resume`
/// enclose a time in the background. `open` means that the system has handed the running app a file.
enum class SystemEvent { start, suspend, resume, open, exit };

/// How the content area of 1536 by 2048 units lies in the window. It is centred and as large as fits; what lies outside
/// it but inside the window is drawn too. These values are measured at the start. If the window is resized later, the
/// same visible area is only scaled.
struct Screen {
  static constexpr double contentWidth = 1536, contentHeight = 2048;
  double pixelWidth = 0, pixelHeight = 0;
  double ratio = 1;  // pixels per unit
  Size visible;      // the whole window, in units
  Point origin;      // content coordinates of the window's top left corner, 0 or below
  double topInset = 0, leftInset = 0, rightInset = 0;  // margins outside the safe area, in units
};

/// The part of the window that shows the visible area, in pixels from its top left. It follows the window's size.
struct Viewport {
  int x = 0, y = 0, width = 0, height = 0;
};

class Run {
 public:
  explicit Run(RunOptions = {});
  ~Run();
  Run(const Run&) = delete;

  /// Runs one frame, and advances the clock by the given time. The order is: system events, touches, HTTP answers, the
  /// clock, sounds, physics, timers, tweens, `FrameEvent`, drawing. A frame that would look like the one before is not
  /// drawn. While the run is suspended, it stops after the touches.
  void frame(double milliseconds = 1000 / framesPerSecond);
  /// Runs frames at the display's pace, until the window is closed or `quit` is called.
  void loop();
  /// Makes the next frame the last one. It sends `SystemEvent::exit`, and then `over` is true.
  void quit() { quitting_ = true; }
  bool over() const { return over_; }

  /// Sends the app to the background: all touches are cancelled, and clock and sound stand still until `resume`.
  void suspend();
  void resume();
  bool suspended() const { return suspended_; }
  /// Tells whoever hands over the results of work beside the loop to wait for them.
  bool waitsForJobs() const { return options.windowless && !options.jobsTakeTime; }
  /// Rebuilds the graphics context after the system has taken it away. Textures come back as they were at the suspend.
  void renewGraphics();

  /// Returns the run that exists now, or null.
  static Run* alive();
  /// Counts an error and sends it to the `UnhandledError` listeners. An error in one of those is not sent to them
  /// again.
  void dispatchError(UnhandledError&);
  /// Returns the number of unhandled errors so far.
  int errorCount() const { return errorCount_; }

  /// Converts a point in the window, given as fractions of its width and height, into content coordinates.
  Point toContent(Point window) const;

 private:
  /// Registers the run before its other members are made, and unregisters it after they are destroyed.
  struct Alive {
    explicit Alive(Run&);
    ~Alive();
  } alive_;
  std::unique_ptr<Window> window_;  // declared early, so that the graphics context outlives all that uses it

 public:
  /// The frame clock: ms since the start. It is constant during a frame, and stands still while the run is suspended.
  double now = 0;
  /// How many ms the present frame adds to the clock. Its touches were made in that time.
  double frameTime = 1000 / framesPerSecond;
  static constexpr double framesPerSecond = 60;
  /// Tells how many frames of 1/60 s a time holds. Many speeds are given for such a frame.
  static constexpr double framesIn(double milliseconds) { return milliseconds * framesPerSecond / 1000; }
  Screen screen;
  Viewport viewport;
  const RunOptions options;
  std::mt19937_64 random;

  /// How many display objects and listeners exist. Tests compare these numbers to find leaks.
  struct {
    int objects = 0, listeners = 0;
  } living;

  /// Carries `FrameEvent`, `SystemEvent`, `UnhandledError`, `Orientation`, `TapEvent` and the touches that no object
  /// took.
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
  std::unique_ptr<Scenes> scenes;  // declared last and so destroyed first, because scenes use all the others

 private:
  void fitViewport();

  std::string scratch_;  // the documents directory, if it is one to delete at the end
  int errorCount_ = 0;
  bool started_ = false, suspended_ = false, quitting_ = false, over_ = false, dispatchingError_ = false;
  bool kept_ = false;  // the textures hold copies of their pixels from the last suspend
};

/// Returns the run that exists now. Throws if there is none.
Run& run();

}  // namespace engine
