#pragma once
// Draws display objects with OpenGL ES 3: the stage into the window, others into canvas textures and pictures.

#include <map>
#include <memory>
#include <span>

#include "engine/core/geometry.hpp"
#include "engine/graphics/drawlist.hpp"
#include "engine/graphics/picture.hpp"

namespace engine {

class CanvasTexture;
struct Screen;

class Renderer {
 public:
  Renderer();
  ~Renderer();
  Renderer(const Renderer&) = delete;

  /// `time` in seconds, for effects. The window may have another size than the screen began with.
  void drawStage(Group& stage, const Screen&, int windowWidth, int windowHeight, double time);

  /// Over what the canvas shows already, or on a clean ground.
  void drawInto(CanvasTexture&, std::span<DisplayObject* const>, bool clear);

  /// Pixel for pixel, between canvases of one size.
  void copy(const CanvasTexture& from, CanvasTexture& to);

  /// The object with all below it, as it looks now, within a box in content units, on a transparent ground.
  Picture picture(DisplayObject&, const Bounds&, double pixelsPerUnit);

  /// In the last frame.
  int drawCalls() const { return drawCalls_; }

 private:
  struct Program {
    unsigned id = 0;
    int view = -1, texel = -1, parameters = -1, time = -1;
  };
  /// Where a drawing goes.
  struct Target {
    int width, height;     // pixels
    Bounds shown;          // content units
    bool topFirst;         // rows as in loaded pictures; the window's run upwards
  };
  const Program& program(const EffectDefinition*);
  void draw(const DrawList&, const Target&);

  DrawList stage_, others_;
  std::map<const EffectDefinition*, Program> programs_;
  unsigned vertexArray_ = 0, vertices_ = 0, indices_ = 0, framebuffer_ = 0, white_ = 0, samplers_[2] = {};
  double time_ = 0;
  int drawCalls_ = 0;
};

}  // namespace engine
