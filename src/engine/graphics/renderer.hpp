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
class Pixels;
struct Screen;
struct Viewport;

class Renderer {
 public:
  Renderer();
  ~Renderer();
  Renderer(const Renderer&) = delete;

  /// Makes its buffers in a new graphics context. What it had in the old one is lost.
  void setUp();
  /// Returns the longest side that a texture can have, in pixels.
  int largestTexture() const { return largestTexture_; }

  /// Brings the vertices of the stage up to date without drawing them. `time` is in seconds, for effects. Returns false
  /// if the window would look as it was last drawn.
  bool prepareStage(Group& stage, const Screen&, const Viewport&, double time);
  /// Draws the stage into the window, as it was last prepared.
  void drawStage();
  /// Has the stage drawn anew though it may have the same vertices, because a texture has other pixels, for instance.
  void redraw() { outdated_ = true; }

  /// Draws objects over what the canvas shows already.
  void drawInto(CanvasTexture&, std::span<DisplayObject* const>);

  /// Copies between textures of one size.
  void copy(Pixels& from, Pixels& to);
  /// Makes a texture transparent.
  void clear(Pixels&);
  Picture read(Pixels&);

  /// Returns what the object and its descendants show within a box in content units, on a transparent background.
  Picture picture(DisplayObject&, const Bounds&, double pixelsPerUnit);

  /// Returns how often the stage was drawn since the start.
  long stageDrawings() const { return stageDrawings_; }
  /// Returns the number of draw calls since the stage was last drawn, that drawing included.
  int drawCalls() const { return drawCalls_; }
  /// Returns how often canvases were drawn into since the start.
  long canvasDrawings() const { return canvasDrawings_; }

  Programs programs;
  /// The colour of the stage where no object covers it. Beside the stage the window is black.
  Color defaultBackground{0, 0, 0};

 private:
  /// A clip that the shader must apply, because it lies at an angle or has a mask.
  struct ClipBox {
    Matrix toPixels;  // from content units to pixels along the box's own axes, from its middle
    Point half;       // half its size in pixels
    const Texture* mask;
    bool form;  // the mask counts by its alpha, not by its grey
    friend bool operator==(const ClipBox&, const ClipBox&) = default;
  };
  static constexpr int maxClipBoxes = 4;
  /// All that clips one batch.
  struct Clipping {
    int left, top, right, bottom;  // the scissor box, in pixels from the target's top left
    int count = 0;
    std::array<ClipBox, maxClipBoxes> boxes;
    friend bool operator==(const Clipping&, const Clipping&) = default;
  };
  /// Where a drawing goes.
  struct Target {
    int width, height;         // pixels
    Bounds shown;              // content units
    bool topFirst;             // its rows run downwards like a picture's; the window's run upwards
    int left = 0, bottom = 0;  // where it begins in the window
    friend bool operator==(const Target&, const Target&) = default;
  };
  void prepareClippings(const DrawList&, const Target&);
  void narrow(Clipping&, const Target&, const Matrix& toContent, Size box, const Texture* mask, bool form = false);
  void aimAt(Pixels&);
  void bind(int unit, const Texture*, bool mipmaps);
  int guardBand(const Target&) const;
  void use(const DrawList::Batch&, const Clipping&, const Target&);
  void draw(const DrawList&, const Target&);

  DrawList stage_, others_;
  std::vector<Clipping> clippings_;       // for each clip of the list, and one for no clip
  std::vector<Clipping> drawnClippings_;  // those of the stage, when it was last drawn
  Target window_{};
  bool outdated_ = true;    // the window does not show the stage as it is now
  bool showsTime_ = false;  // an effect that was drawn looks different at another time
  unsigned vertexArray_ = 0, vertices_ = 0, parameters_ = 0, indices_ = 0, framebuffer_ = 0, white_ = 0,
           samplers_[2][2] = {};
  double time_ = 0;
  int largestTexture_ = 0, largestViewport_ = 0, drawCalls_ = 0;
  long canvasDrawings_ = 0, stageDrawings_ = 0;
};

}  // namespace engine
