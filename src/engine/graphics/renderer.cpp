#include "engine/graphics/renderer.hpp"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cmath>

#include "engine/graphics/pixels.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"

namespace engine {
namespace renderer {

unsigned factor(Factor factor) {
  switch (factor) {
    case Factor::zero:
      return GL_ZERO;
    case Factor::one:
      return GL_ONE;
    case Factor::srcAlpha:
      return GL_SRC_ALPHA;
    case Factor::oneMinusSrcAlpha:
      return GL_ONE_MINUS_SRC_ALPHA;
    case Factor::srcColor:
      return GL_SRC_COLOR;
    case Factor::oneMinusSrcColor:
      return GL_ONE_MINUS_SRC_COLOR;
    case Factor::dstColor:
      return GL_DST_COLOR;
    case Factor::dstAlpha:
      return GL_DST_ALPHA;
    case Factor::oneMinusDstAlpha:
      return GL_ONE_MINUS_DST_ALPHA;
  }
  return GL_ONE;
}

void enable(unsigned what, bool on) {
  if (on)
    glEnable(what);
  else
    glDisable(what);
}

template <class T>
void fill(unsigned kind, unsigned buffer, const std::vector<T>& values) {
  glBindBuffer(kind, buffer);
  glBufferData(kind, values.size() * sizeof(T), values.data(), GL_STREAM_DRAW);
}

}  // namespace renderer

Renderer::Renderer() { setUp(); }

void Renderer::setUp() {
  programs.forget();
  outdated_ = true;
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largestTexture_);
  int viewport[2];
  glGetIntegerv(GL_MAX_VIEWPORT_DIMS, viewport);
  largestViewport_ = std::min(viewport[0], viewport[1]);
  glGenVertexArrays(1, &vertexArray_);
  glGenBuffers(1, &vertices_);
  glGenBuffers(1, &parameters_);
  glGenBuffers(1, &indices_);
  glGenFramebuffers(1, &framebuffer_);

  glGenTextures(1, &white_);
  glBindTexture(GL_TEXTURE_2D, white_);
  const unsigned char white[4] = {255, 255, 255, 255};
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, 1, 1);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, white);

  for (int wrap = 0; wrap < 2; ++wrap)
    for (int mipmaps = 0; mipmaps < 2; ++mipmaps) {
      unsigned& sampler = samplers_[wrap][mipmaps];
      glGenSamplers(1, &sampler);
      const int wraps = wrap == static_cast<int>(Wrap::repeat) ? GL_REPEAT : GL_CLAMP_TO_EDGE;
      glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, mipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
      glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
      glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, wraps);
      glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, wraps);
    }

  glBindVertexArray(vertexArray_);
  glBindBuffer(GL_ARRAY_BUFFER, vertices_);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
  using Vertex = DrawList::Vertex;
  const auto field = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
  for (int i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
  glVertexAttribPointer(0, 2, GL_FLOAT, false, sizeof(Vertex), field(offsetof(Vertex, x)));
  glVertexAttribPointer(1, 2, GL_FLOAT, false, sizeof(Vertex), field(offsetof(Vertex, u)));
  glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), field(offsetof(Vertex, color)));
  glBindBuffer(GL_ARRAY_BUFFER, parameters_);
  glVertexAttribPointer(3, 4, GL_FLOAT, false, 0, nullptr);
}

Renderer::~Renderer() {
  glDeleteSamplers(4, samplers_[0]);
  glDeleteTextures(1, &white_);
  glDeleteFramebuffers(1, &framebuffer_);
  glDeleteBuffers(1, &indices_);
  glDeleteBuffers(1, &parameters_);
  glDeleteBuffers(1, &vertices_);
  glDeleteVertexArrays(1, &vertexArray_);
}

bool Renderer::prepareStage(Group& stage, const Screen& screen, const Viewport& viewport, double time) {
  time_ = time;
  const double ratio = viewport.width / screen.visible.width;
  const Point corner = screen.origin;
  const Bounds shown{corner.x, corner.y, corner.x + screen.visible.width, corner.y + screen.visible.height};
  const Target window{viewport.width, viewport.height, shown, false, viewport.x, viewport.y};
  if (stage_.follow(stage, {ratio, 0, 0, ratio, -corner.x * ratio, -corner.y * ratio})) outdated_ = true;
  if (std::exchange(window_, window) != window) outdated_ = true;
  if (outdated_) return true;
  prepareClippings(stage_, window_);  // a clip can move without any change to the vertices
  outdated_ = clippings_ != drawnClippings_;
  return outdated_;
}

void Renderer::drawStage() {
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  glEnable(GL_SCISSOR_TEST);
  glScissor(window_.left, window_.bottom, window_.width, window_.height);
  glClearColor(defaultBackground.r, defaultBackground.g, defaultBackground.b, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  glDisable(GL_SCISSOR_TEST);
  drawCalls_ = 0;
  showsTime_ = false;
  draw(stage_, window_);
  drawnClippings_ = clippings_;
  outdated_ = showsTime_;
  ++stageDrawings_;
}

void Renderer::aimAt(Pixels& pixels) {
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, pixels.id(), 0);
}

void Renderer::clear(Pixels& pixels) {
  aimAt(pixels);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
}

void Renderer::drawInto(CanvasTexture& canvas, std::span<DisplayObject* const> objects) {
  Pixels& pixels = canvas.pixels();
  const double ratio = pixels.width() / canvas.width();
  others_.lay(objects, {ratio, 0, 0, ratio, pixels.width() / 2.0, pixels.height() / 2.0});
  aimAt(pixels);
  draw(others_, {pixels.width(), pixels.height(), Bounds::around({}, {canvas.width(), canvas.height()}), true});
  pixels.changed();
  ++canvasDrawings_;
}

void Renderer::copy(Pixels& from, Pixels& to) {
  aimAt(from);
  glBindTexture(GL_TEXTURE_2D, to.id());
  glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, from.width(), from.height());
  to.changed();
}

Picture Renderer::read(Pixels& pixels) {
  Picture picture{pixels.width(), pixels.height(), {}};
  picture.pixels.resize(static_cast<size_t>(picture.width) * picture.height * 4);
  aimAt(pixels);
  glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
  return picture;
}

Picture Renderer::picture(DisplayObject& object, const Bounds& box, double pixelsPerUnit) {
  const auto canvas =
      run().textures->makeCanvas(std::round(box.width() * pixelsPerUnit), std::round(box.height() * pixelsPerUnit));
  Pixels& pixels = canvas->pixels();
  DisplayObject* const objects[] = {&object};
  others_.lay(objects, {pixelsPerUnit, 0, 0, pixelsPerUnit, -box.xMin * pixelsPerUnit, -box.yMin * pixelsPerUnit});
  aimAt(pixels);
  draw(others_, {pixels.width(), pixels.height(), box, true});
  return read(pixels);
}

/// Narrows a clipping by a box that lies around the origin of the matrix.
void Renderer::narrow(Clipping& clipping, const Target& target, const Matrix& toContent, Size box, const Texture* mask,
                      bool form) {
  const double ratio = target.width / target.shown.width();
  Bounds around;
  for (double x : {-0.5, 0.5})
    for (double y : {-0.5, 0.5}) around.add(toContent.apply({x * box.width, y * box.height}));
  const bool exact = !mask && !toContent.turned();  // the scissor test does it all, along whole pixels
  const auto pixel = [&](double units, double more) {
    return static_cast<int>(std::lround(std::clamp(units * ratio + more, -1e6, 1e6)));
  };
  const double more = exact ? 0 : 1;
  clipping.left = std::max(clipping.left, pixel(around.xMin - target.shown.xMin, -more));
  clipping.top = std::max(clipping.top, pixel(around.yMin - target.shown.yMin, -more));
  clipping.right = std::max(clipping.left, std::min(clipping.right, pixel(around.xMax - target.shown.xMin, more)));
  clipping.bottom = std::max(clipping.top, std::min(clipping.bottom, pixel(around.yMax - target.shown.yMin, more)));
  if (exact || clipping.count == maxClipBoxes) return;
  const double x = std::hypot(toContent.a, toContent.b) * ratio, y = std::hypot(toContent.c, toContent.d) * ratio;
  clipping.boxes[clipping.count++] = {
      Matrix{x, 0, 0, y, 0, 0} * toContent.inverse(), {box.width / 2 * x, box.height / 2 * y}, mask, form};
}

void Renderer::prepareClippings(const DrawList& list, const Target& target) {
  clippings_.resize(list.clips().size() + 1);
  clippings_.back() = {0, 0, target.width, target.height, 0, {}};
  for (size_t i = 0; i < list.clips().size(); ++i) {
    const auto& clip = list.clips()[i];
    Clipping& clipping = clippings_[i];
    clipping = clip.outer < 0 ? clippings_.back() : clippings_[clip.outer];
    const Group& group = *clip.group;
    if (group.clips_) narrow(clipping, target, group.toContentMatrix(), {group.width(), group.height()}, nullptr);
    if (const Texture* mask = group.mask_.get())
      narrow(clipping, target, group.toContentMatrix() * Matrix{1, 0, 0, 1, group.maskCentre_.x, group.maskCentre_.y},
             {mask->width(), mask->height()}, mask);
    if (const Shape* form = group.form_.get())
      narrow(clipping, target, form->toContentMatrix(), {form->width(), form->height()}, form->texture().get(), true);
  }
}

void Renderer::bind(int unit, const Texture* texture, bool mipmaps) {
  glActiveTexture(GL_TEXTURE0 + unit);
  glBindSampler(unit, samplers_[texture ? static_cast<int>(texture->wrap()) : 0][mipmaps]);
  if (texture)
    texture->pixels().bind(mipmaps);
  else
    glBindTexture(GL_TEXTURE_2D, white_);
}

/// Returns the pixels by which the viewport goes beyond the target. What reaches over the edge is then left to the
/// scissor test, which is cheaper than clipping its triangles.
int Renderer::guardBand(const Target& target) const {
  return std::clamp((largestViewport_ - std::max(target.width, target.height)) / 2, 0, 256);
}

/// Sets the program of a batch, with its uniforms and textures.
void Renderer::use(const DrawList::Batch& batch, const Clipping& clipping, const Target& target) {
  Programs::Use use{batch.effect, clipping.count};
  for (int i = 0; i < clipping.count; ++i) {
    use.masks |= unsigned(clipping.boxes[i].mask != nullptr) << i;
    use.forms |= unsigned(clipping.boxes[i].form) << i;
  }
  const Programs::Program& used = programs.get(use);
  glUseProgram(used.id);
  const int band = guardBand(target);
  const double x = 2 / target.shown.width() * target.width / (target.width + 2 * band);
  const double y = (target.topFirst ? 2 : -2) / target.shown.height() * target.height / (target.height + 2 * band);
  const Point centre = target.shown.centre();
  glUniform4f(used.view, x, y, -centre.x * x, -centre.y * y);
  if (clipping.count) {
    float axes[maxClipBoxes][4], frames[maxClipBoxes][4];
    for (int i = 0; i < clipping.count; ++i) {
      const ClipBox& box = clipping.boxes[i];
      const Matrix& m = box.toPixels;
      const double values[] = {m.a, m.c, m.b, m.d, m.tx, m.ty, box.half.x, box.half.y};
      std::copy_n(values, 4, axes[i]);
      std::copy_n(values + 4, 4, frames[i]);
      if (!box.mask) continue;
      const double pixelsAlongTexel =
          2 * std::min(box.half.x / box.mask->pixels().width(), box.half.y / box.mask->pixels().height());
      bind(Programs::firstMaskUnit + i, box.mask, pixelsAlongTexel < 0.49);
    }
    glUniform4fv(used.axes, clipping.count, axes[0]);
    glUniform4fv(used.frames, clipping.count, frames[0]);
  }
  if (batch.effect) {
    if (used.time >= 0) showsTime_ = true;
    const Texture* first = batch.paints[0];
    glUniform1f(used.time, static_cast<float>(time_));
    glUniform2f(used.texel, first ? 1.0f / first->pixels().width() : 1, first ? 1.0f / first->pixels().height() : 1);
    bind(1, batch.paints[1], batch.mipmaps);
  }
  bind(0, batch.paints[0], batch.mipmaps);
}

void Renderer::draw(const DrawList& list, const Target& target) {
  if (list.batches().empty()) return;
  const int band = guardBand(target);
  glViewport(target.left - band, target.bottom - band, target.width + 2 * band, target.height + 2 * band);
  glEnable(GL_SCISSOR_TEST);
  renderer::fill(GL_ARRAY_BUFFER, vertices_, list.vertices());
  renderer::fill(GL_ELEMENT_ARRAY_BUFFER, indices_, list.indices());
  if (!list.parameters().empty()) renderer::fill(GL_ARRAY_BUFFER, parameters_, list.parameters());
  prepareClippings(list, target);

  for (const auto& batch : list.batches()) {
    const Clipping& clipping = batch.clip < 0 ? clippings_.back() : clippings_[batch.clip];
    if (clipping.left == clipping.right || clipping.top == clipping.bottom) continue;
    glScissor(target.left + clipping.left,
              target.bottom + (target.topFirst ? clipping.top : target.height - clipping.bottom),
              clipping.right - clipping.left, clipping.bottom - clipping.top);
    use(batch, clipping, target);
    renderer::enable(GL_BLEND, !batch.opaque || batch.blend != Blend::normal || batch.effect || clipping.count);
    glBlendFunc(renderer::factor(batch.blend.source), renderer::factor(batch.blend.destination));
    const bool parameters = batch.effect && !batch.effect->parameters.empty();
    if (parameters) glEnableVertexAttribArray(3);
    glDrawElements(GL_TRIANGLES, batch.indexCount, GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(batch.firstIndex * sizeof(std::uint32_t)));
    if (parameters) glDisableVertexAttribArray(3);
    ++drawCalls_;
  }
  glDisable(GL_SCISSOR_TEST);
}

}  // namespace engine
