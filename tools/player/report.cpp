/*
 * Draws the stage and reads the window's pixels back, either to save them as a picture or to
 * compare them with what was shown before, and writes the display tree and the run's counts as
 * text. The functions that draw or read pixels need the window's OpenGL context to be current.
 * Those that write text share the caller's stream and change its number format.
 */
#include "report.hpp"

#include <GLES3/gl3.h>

#include <algorithm>
#include <iomanip>

#include "engine/audio/audio.hpp"
#include "engine/display/sprite.hpp"
#include "engine/display/text.hpp"
#include "engine/graphics/renderer.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/time/timers.hpp"
#include "engine/time/tweens.hpp"

namespace player {
namespace {

void drawWindow(engine::Run& run) {
  run.renderer->prepareStage(*run.stage, run.screen, run.viewport, run.now / 1000);
  run.renderer->drawStage();
}

/// Returns what was drawn last. OpenGL's rows run upwards.
engine::Picture readWindow(const engine::Viewport& viewport) {
  // Four bytes a pixel; `size_t{4}` comes first so that the whole product is computed in that
  // type. The memory must have its full size before `glReadPixels`, which writes through a bare
  // pointer. A window of 768 by 1024 takes 3145728 bytes.
  engine::Picture picture{viewport.width, viewport.height, {}};
  picture.pixels.resize(size_t{4} * picture.width * picture.height);
  // Pixels are read from whatever framebuffer is bound, and 0 is the window's own. Rows of RGBA
  // bytes are multiples of four, so OpenGL's default alignment adds no padding.
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glReadPixels(viewport.x, viewport.y, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
  return picture;
}

/// Returns the file of the picture that the object shows; empty for a plain shape, a canvas or a group.
std::string pictureFile(const engine::DisplayObject& object) {
  // Stays null for other kinds of objects, for a sprite without a sheet and for a shape without a
  // texture.
  const engine::Texture* texture = nullptr;
  if (auto* sprite = dynamic_cast<const engine::Sprite*>(&object))
    texture = sprite->sheet() ? sprite->sheet()->texture.get() : nullptr;
  else if (auto* shape = dynamic_cast<const engine::Shape*>(&object))
    texture = shape->texture().get();
  return texture ? texture->file() : "";
}

void writeContent(std::ostream& out, const engine::DisplayObject& object) {
  if (auto* text = dynamic_cast<const engine::Text*>(&object)) {
    std::string line = text->text();
    // Keeps each object on one line of the output. `std::quoted` then puts a backslash before
    // quotes and backslashes in the text.
    std::ranges::replace(line, '\n', ' ');
    out << "  text " << std::quoted(line);
  } else if (const std::string file = pictureFile(object); !file.empty()) {
    out << "  file " << file;
  }
}

// Writes the object before its children, two blanks further in for each level. A "-" stands for a
// missing name, so that the words after it keep their places.
void writeBranch(std::ostream& out, const engine::DisplayObject& object, int depth) {
  out << std::string(2 * depth, ' ') << object.kind() << ' ' << (object.name.empty() ? "-" : object.name) << "  at "
      << object.x() << ' ' << object.y() << "  size " << object.width() << ' ' << object.height();
  // Scale and rotation are written only when they differ from 1 and 0, so a line without them
  // means these values.
  if (object.xScale() != 1 || object.yScale() != 1) out << "  scale " << object.xScale() << ' ' << object.yScale();
  if (object.rotation() != 0) out << "  rotation " << object.rotation();
  out << "  alpha " << object.alpha() << (object.visible() ? "  visible" : "  hidden");
  const engine::Bounds box = object.contentBounds();
  out << "  box " << box.xMin << ' ' << box.yMin << ' ' << box.xMax << ' ' << box.yMax;
  writeContent(out, object);
  out << '\n';
  if (auto* group = dynamic_cast<const engine::Group*>(&object))
    for (auto& child : group->children()) writeBranch(out, *child, depth + 1);
}

}  // namespace

bool writeShot(const std::string& file, engine::Run& run) {
  drawWindow(run);
  engine::Picture picture = readWindow(run.viewport);
  const size_t row = picture.width * 4;
  // Turns the rows over, as a PNG starts at the top. Of five rows, 0 changes places with 4 and 1
  // with 3, and row 2 stays.
  for (int top = 0, bottom = picture.height - 1; top < bottom; ++top, --bottom)
    std::swap_ranges(&picture.pixels[top * row], &picture.pixels[top * row] + row, &picture.pixels[bottom * row]);
  for (size_t i = 3; i < picture.pixels.size(); i += 4) picture.pixels[i] = 255;  // nothing shines through a window
  return engine::writePng(file, picture);
}

bool showsStage(engine::Run& run) {
  // Must be read before `drawWindow` replaces it. Both pictures are upside down alike, which
  // doesn't matter to the comparison; a single differing byte makes the result false.
  const engine::Picture shown = readWindow(run.viewport);
  drawWindow(run);
  return shown.pixels == readWindow(run.viewport).pixels;
}

void writeTree(std::ostream& out, const engine::DisplayObject& object) {
  // `writeStats` leaves its fixed format with three decimals on the stream. Without this reset, a
  // tree written to the same stream after it would show 0.5 as 0.500.
  out << std::defaultfloat << std::setprecision(6);
  writeBranch(out, object, 0);
}

void writeStats(std::ostream& out, engine::Run& run, std::vector<double> frameTimes) {
  drawWindow(run);  // to count the draw calls
  std::ranges::sort(frameTimes);
  const auto quantile = [&](double part) {
    // Takes the value at the rank rounded down: of 100 times the 95th percentile has index 94,
    // from 0.95 * 99 = 94.05. The list must be sorted by now. The test for an empty one also keeps
    // `size() - 1` from wrapping around.
    return frameTimes.empty() ? 0 : frameTimes[size_t(part * (frameTimes.size() - 1))];
  };
  const auto& textures = run.textures->totals();
  out << "display objects " << run.living.objects << "\ntextures " << textures.textures << "\ntexture bytes "
      << textures.bytes << "\ncanvas textures " << textures.canvases << "\nsounds " << run.audio->count() << "\ntimers "
      << run.timers->count() << "\ntweens " << run.tweens->count() << "\nlisteners " << run.living.listeners
      << "\ndraw calls " << run.renderer->drawCalls() << std::fixed << std::setprecision(3) << "\nframe median ms "
      << quantile(0.5) << "\nframe 95th percentile ms " << quantile(0.95) << '\n';
}

}  // namespace player
