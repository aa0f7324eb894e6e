#include "engine/graphics/renderer.hpp"

#include <GLES3/gl3.h>

#include <cmath>
#include <cstdio>
#include <string>

#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"

namespace engine {
namespace renderer {

constexpr const char* vertexCode = R"(#version 300 es
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 textureCoordinate;
layout(location = 2) in vec4 vertexColor;
uniform vec4 view;
out vec2 uv;
out vec4 color;
void main() {
  gl_Position = vec4(place * view.xy + view.zw, 0.0, 1.0);
  uv = textureCoordinate;
  color = vertexColor;
}
)";

constexpr const char* fragmentCode = R"(#version 300 es
precision highp float;
uniform sampler2D picture1, picture2;
uniform vec2 texel;
uniform vec4 p;
uniform float time;
in vec2 uv;
in vec4 color;
out vec4 result;
vec4 paint1(vec2 at) { return texture(picture1, at); }
vec4 paint2(vec2 at) { return texture(picture2, at); }
)";

constexpr const char* plainEffect = "vec4 effect(vec2 uv) { return paint1(uv); }\n";
constexpr const char* mainCode = "void main() { result = effect(uv) * color; }\n";

unsigned compile(unsigned kind, const std::string& code) {
  const unsigned shader = glCreateShader(kind);
  const char* text = code.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  int good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (good) return shader;
  char log[1000] = "";
  glGetShaderInfoLog(shader, sizeof log, nullptr, log);
  std::fprintf(stderr, "An effect does not compile: %s\n", log);
  glDeleteShader(shader);
  return 0;
}

unsigned factor(Factor factor) {
  switch (factor) {
    case Factor::zero: return GL_ZERO;
    case Factor::one: return GL_ONE;
    case Factor::srcAlpha: return GL_SRC_ALPHA;
    case Factor::oneMinusSrcAlpha: return GL_ONE_MINUS_SRC_ALPHA;
    case Factor::srcColor: return GL_SRC_COLOR;
    case Factor::oneMinusSrcColor: return GL_ONE_MINUS_SRC_COLOR;
    case Factor::dstColor: return GL_DST_COLOR;
    case Factor::dstAlpha: return GL_DST_ALPHA;
    case Factor::oneMinusDstAlpha: return GL_ONE_MINUS_DST_ALPHA;
  }
  return GL_ONE;
}

}  // namespace renderer

Renderer::Renderer() {
  glGenVertexArrays(1, &vertexArray_);
  glGenBuffers(1, &vertices_);
  glGenBuffers(1, &indices_);
  glGenFramebuffers(1, &framebuffer_);

  glGenTextures(1, &white_);
  glBindTexture(GL_TEXTURE_2D, white_);
  const unsigned char white[4] = {255, 255, 255, 255};
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, 1, 1);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, white);

  glGenSamplers(2, samplers_);
  for (int i = 0; i < 2; ++i) {
    const int wrap = i == static_cast<int>(Wrap::repeat) ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glSamplerParameteri(samplers_[i], GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glSamplerParameteri(samplers_[i], GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glSamplerParameteri(samplers_[i], GL_TEXTURE_WRAP_S, wrap);
    glSamplerParameteri(samplers_[i], GL_TEXTURE_WRAP_T, wrap);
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
}

Renderer::~Renderer() {
  for (auto& [effect, program] : programs_) glDeleteProgram(program.id);
  glDeleteSamplers(2, samplers_);
  glDeleteTextures(1, &white_);
  glDeleteFramebuffers(1, &framebuffer_);
  glDeleteBuffers(1, &indices_);
  glDeleteBuffers(1, &vertices_);
  glDeleteVertexArrays(1, &vertexArray_);
}

const Renderer::Program& Renderer::program(const EffectDefinition* effect) {
  const auto [entry, fresh] = programs_.try_emplace(effect);
  Program& program = entry->second;
  if (!fresh) return program;
  const unsigned vertex = renderer::compile(GL_VERTEX_SHADER, renderer::vertexCode);
  const unsigned fragment = renderer::compile(
      GL_FRAGMENT_SHADER,
      std::string(renderer::fragmentCode) + (effect ? effect->code + "\n" : renderer::plainEffect) + renderer::mainCode);
  program.id = glCreateProgram();
  glAttachShader(program.id, vertex);
  glAttachShader(program.id, fragment);
  glLinkProgram(program.id);
  glDeleteShader(vertex);
  glDeleteShader(fragment);
  glUseProgram(program.id);
  const auto find = [&](const char* name) { return glGetUniformLocation(program.id, name); };
  program.view = find("view"), program.texel = find("texel"), program.parameters = find("p"), program.time = find("time");
  glUniform1i(find("picture1"), 0);
  glUniform1i(find("picture2"), 1);
  return program;
}

void Renderer::drawStage(Group& stage, const Screen& screen, int windowWidth, int windowHeight, double time) {
  time_ = time;
  stage_.follow(stage, {screen.ratio, 0, 0, screen.ratio, -screen.origin.x * screen.ratio, -screen.origin.y * screen.ratio});
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glViewport(0, 0, windowWidth, windowHeight);
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  drawCalls_ = 0;
  draw(stage_, {windowWidth, windowHeight,
                {screen.origin.x, screen.origin.y, screen.origin.x + screen.visible.width,
                 screen.origin.y + screen.visible.height},
                false});
}

void Renderer::drawInto(CanvasTexture& canvas, std::span<DisplayObject* const> objects, bool clear) {
  const Target target{canvas.pixelWidth_, canvas.pixelHeight_, Bounds::around({}, {canvas.width(), canvas.height()}), true};
  const double ratio = canvas.pixelWidth_ / canvas.width();
  others_.lay(objects, {ratio, 0, 0, ratio, canvas.pixelWidth_ / 2.0, canvas.pixelHeight_ / 2.0});
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, canvas.id_, 0);
  glViewport(0, 0, target.width, target.height);
  if (clear) {
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
  }
  draw(others_, target);
}

void Renderer::copy(const CanvasTexture& from, CanvasTexture& to) {
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, from.id_, 0);
  glBindTexture(GL_TEXTURE_2D, to.id_);
  glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, from.pixelWidth_, from.pixelHeight_);
}

Picture Renderer::picture(DisplayObject& object, const Bounds& box, double pixelsPerUnit) {
  Picture picture;
  picture.width = std::max(1, static_cast<int>(std::lround(box.width() * pixelsPerUnit)));
  picture.height = std::max(1, static_cast<int>(std::lround(box.height() * pixelsPerUnit)));
  picture.pixels.resize(static_cast<size_t>(picture.width) * picture.height * 4);
  DisplayObject* const objects[] = {&object};
  others_.lay(objects, {pixelsPerUnit, 0, 0, pixelsPerUnit, -box.xMin * pixelsPerUnit, -box.yMin * pixelsPerUnit});

  unsigned texture = 0;
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D, texture);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, picture.width, picture.height);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
  glViewport(0, 0, picture.width, picture.height);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  draw(others_, {picture.width, picture.height, box, true});
  glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
  glDeleteTextures(1, &texture);
  return picture;
}

void Renderer::draw(const DrawList& list, const Target& target) {
  if (list.batches().empty()) return;
  glBindVertexArray(vertexArray_);
  glBindBuffer(GL_ARRAY_BUFFER, vertices_);
  glBufferData(GL_ARRAY_BUFFER, list.vertices().size() * sizeof(DrawList::Vertex), list.vertices().data(), GL_STREAM_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, list.indices().size() * 4, list.indices().data(), GL_STREAM_DRAW);
  glEnable(GL_BLEND);

  const double x = 2 / target.shown.width(), y = (target.topFirst ? 2 : -2) / target.shown.height();
  const Point centre = target.shown.centre();
  for (const auto& batch : list.batches()) {
    const Program& used = program(batch.effect);
    glUseProgram(used.id);
    glUniform4f(used.view, x, y, -centre.x * x, -centre.y * y);
    if (batch.effect) {
      glUniform1f(used.time, static_cast<float>(time_));
      glUniform4fv(used.parameters, 1, batch.shape->effectParameters_.data());
      const Texture* first = batch.paints[0];
      glUniform2f(used.texel, first ? 1.0f / first->pixelWidth_ : 1, first ? 1.0f / first->pixelHeight_ : 1);
    }
    for (int i = 0; i < 2; ++i) {
      const Texture* paint = batch.paints[i];
      glActiveTexture(GL_TEXTURE0 + i);
      glBindTexture(GL_TEXTURE_2D, paint ? paint->id_ : white_);
      glBindSampler(i, samplers_[paint ? static_cast<int>(paint->wrap_) : 0]);
    }
    glActiveTexture(GL_TEXTURE0);
    glBlendFunc(renderer::factor(batch.blend.source), renderer::factor(batch.blend.destination));
    glDrawElements(GL_TRIANGLES, batch.indexCount, GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(batch.firstIndex * sizeof(std::uint32_t)));
    ++drawCalls_;
  }
}

}  // namespace engine
