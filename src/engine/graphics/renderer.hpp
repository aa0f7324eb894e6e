#pragma once
// Draws display objects with OpenGL ES 3: the stage into the window, others into canvas textures and pictures.

#include <array>
#include <span>

#include "engine/core/geometry.hpp"
#include "engine/graphics/drawlist.hpp"
#include "engine/graphics/picture.hpp"
#include "engine/graphics/programs.hpp"

namespace engine {

class CanvasTexture;
struct Screen;
struct Viewport;

class Renderer {
 public:
  Renderer();
  ~Renderer();
  Renderer(const Renderer&) = delete;

  /// Begins in a new graphics context; what it had in the old one is lost.
  void setUp();
  /// Pixels of a side.
  int largestTexture() const { return largestTexture_; }

  /// Brings the vertices of the stage up to date without drawing them. `time` is in seconds, for effects.
  void prepareStage(Group& stage, const Screen&, const Viewport&, double time);
  /// Prepares the stage and draws it into the window.
  void drawStage(Group& stage, const Screen&, const Viewport&, double time);

  /// Over what the canvas shows already, or on a clean ground.
  void drawInto(CanvasTexture&, std::span<DisplayObject* const>, bool anew);

  /// Pixel for pixel, between canvases of one size.
  void copy(const CanvasTexture& from, CanvasTexture& to);
  void clear(Texture&);
  Picture read(const Texture&);

  /// The object with all below it, as it looks now, within a box in content units, on a transparent ground.
  Picture picture(DisplayObject&, const Bounds&, double pixelsPerUnit);

  /// The number of draw calls since the stage was last drawn, that drawing included.
  int drawCalls() const { return drawCalls_; }
  /// How often canvases were drawn into since the start.
  long canvasDrawings() const { return canvasDrawings_; }

  Programs programs;

 private:
  /// A box that lies at an angle, or has a picture in it.
  struct Cut {
    Matrix toPixels;  // from content units to pixels along the box's own axes, from its middle
    Point half;       // the box's size
    const Texture* mask;
    bool form;  // the picture counts by its alpha, not by its grey
  };
  static constexpr int maxCuts = 4;
  /// All that cuts one batch.
  struct Cutting {
    int left, top, right, bottom;  // pixels of the target, from its top
    int count = 0;
    std::array<Cut, maxCuts> cuts;
  };
  /// Where a drawing goes.
  struct Target {
    int width, height;         // pixels
    Bounds shown;              // content units
    bool topFirst;             // rows as in loaded pictures; the window's run upwards
    int left = 0, bottom = 0;  // where it begins in the window
  };
  void prepareCuttings(const DrawList&, const Target&);
  void cut(Cutting&, const Target&, const Matrix& toContent, Size box, const Texture* mask, bool form = false);
  void aimAt(unsigned texture);
  void bind(int unit, const Texture*, bool reduced);
  int guardBand(const Target&) const;
  void use(const DrawList::Batch&, const Cutting&, const Target&);
  void draw(const DrawList&, const Target&);

  DrawList stage_, others_;
  std::vector<Cutting> cuttings_;  // for each clip of the list, and one for no clip
  unsigned vertexArray_ = 0, vertices_ = 0, parameters_ = 0, indices_ = 0, framebuffer_ = 0, white_ = 0,
           samplers_[2][2] = {};
  double time_ = 0;
  int largestTexture_ = 0, largestViewport_ = 0, drawCalls_ = 0;
  long canvasDrawings_ = 0;
};

}  // namespace engine
