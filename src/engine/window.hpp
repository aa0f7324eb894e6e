#pragma once
// The window and the OpenGL context that everything draws through. A run without a window gets an offscreen one. Only
// `Run` uses this class.

#include <SDL.h>

#include <string>

#include "engine/core/geometry.hpp"
#include "engine/touch/mouse.hpp"

namespace engine {

class Run;
struct RunOptions;

class Window {
 public:
  /// Throws if there is no display, or no OpenGL ES 3.
  explicit Window(const RunOptions&);
  ~Window();
  Window(const Window&) = delete;

  /// Returns the present size of the drawing surface in pixels.
  Size pixels() const;
  /// Shows a picture file as the window's icon. A missing or damaged one leaves the system's default.
  void setIcon(const std::string& path);
  /// Passes the system's events on to the run: fingers, the mouse, suspend and resume, orientation and quit.
  void pollEvents(Run&);
  /// Tells whether the window may have lost what it showed, because it was covered, resized or anything else. It stays
  /// true for some frames after every event of the system, because a driver may follow a new size late.
  bool disturbed() const { return framesToSettle_ > 0; }
  /// Blocks until the system has an event, for half a second at most. The loop calls it while it is suspended.
  void sleep();
  /// Ends a frame: puts what was drawn on the screen.
  void show();
  /// Replaces the OpenGL context by a fresh one. Throws if that fails.
  void renewContext();

 private:
  void handleMouse(Run&, const SDL_Event&);
  /// Tells whether Escape and Enter are down together, which ends a run on the full screen. They lie so far apart that
  /// small hands which beat the keyboard don't find them. It goes by the events in their order, because SDL's own table
  /// of pressed keys is already that of the frame's end.
  bool holdsWayOut(const SDL_KeyboardEvent&);
  bool makeContext();
  /// Unless `good`, closes the window and throws `what` with SDL's reason.
  void check(bool good, const char* what);
  void close();

  const bool windowless_;
  Mouse mouse_;
  bool escapeDown_ = false, enterDown_ = false;
  int framesToSettle_ = 0;
  SDL_Window* window_ = nullptr;
  SDL_GLContext context_ = nullptr;
};

}  // namespace engine
