#pragma once
// The window, or the memory that stands in for it, with the OpenGL context that everything draws through.

#include <SDL.h>

#include <string>

#include "engine/core/geometry.hpp"
#include "engine/touch/mouse.hpp"

namespace engine {

class Run;
struct RunOptions;

class Window {
 public:
  explicit Window(const RunOptions&);
  ~Window();
  Window(const Window&) = delete;

  Size pixels() const;
  /// Shows a picture file as the window's icon. A missing or damaged one leaves the system's default.
  void setIcon(const std::string& path);
  /// Hands over to the run what happened since the last time: fingers, changes of size, going to the background, the
  /// end.
  void listen(Run&);
  /// Waits until something happens: nothing else is to do in the background.
  void sleep();
  /// Ends a frame: puts what was drawn on the screen.
  void show();
  void renewContext();

 private:
  void hearMouse(Run&, const SDL_Event&);
  bool makeContext();
  void check(bool good, const char* what);
  void close();

  const bool windowless_;
  Mouse mouse_;
  SDL_Window* window_ = nullptr;
  SDL_GLContext context_ = nullptr;
};

}  // namespace engine
