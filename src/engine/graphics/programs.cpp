#include "engine/graphics/programs.hpp"

#include <GLES3/gl3.h>

#include <cstdio>
#include <string>
#include <utility>

namespace engine {
namespace programs {

constexpr const char* vertexCode = R"(
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 textureCoordinate;
layout(location = 2) in vec4 vertexColor;
layout(location = 3) in vec4 parameters;
uniform vec4 view;
out vec2 uv;
out vec4 color;
flat out vec4 p;
#ifdef BOXES
uniform vec4 axes[BOXES];
uniform vec4 frames[BOXES];
out vec2 inside[BOXES];
#endif
void main() {
  gl_Position = vec4(place * view.xy + view.zw, 0.0, 1.0);
  uv = textureCoordinate;
  color = vertexColor;
  p = parameters;
#ifdef BOXES
  for (int i = 0; i < BOXES; ++i) inside[i] = vec2(dot(axes[i].xy, place), dot(axes[i].zw, place)) + frames[i].xy;
#endif
}
)";

constexpr const char* fragmentCode = R"(
precision highp float;
uniform sampler2D picture1, picture2;
uniform vec2 texel;
uniform float time;
uniform vec4 view;
in vec2 uv;
in vec4 color;
flat in vec4 p;
out vec4 result;
vec4 paint1(vec2 at) { return texture(picture1, at); }
vec4 paint2(vec2 at) { return texture(picture2, at); }
vec2 slope(float value) { return vec2(dFdx(value), sign(view.y) * dFdy(value)); }  // a window's lowest row is its first
#ifdef BOXES
uniform vec4 frames[BOXES];
in vec2 inside[BOXES];
float within(int i) {
  vec2 cover = clamp(frames[i].zw + 0.5 - abs(inside[i]), 0.0, 1.0);
  return cover.x * cover.y;
}
#endif
)";

constexpr const char* plainEffect = "vec4 effect(vec2 uv) { return paint1(uv); }\n";

/// Returns the end of the fragment code, which multiplies the effect, the shape's colour and the clip boxes.
std::string mainCode(int boxes, unsigned masks, unsigned forms) {
  std::string samplers, product = "effect(uv) * color";
  for (int i = 0; i < boxes; ++i) {
    const std::string n = std::to_string(i);
    product += " * within(" + n + ")";
    if (!(masks >> i & 1)) continue;
    samplers += "uniform sampler2D mask" + n + ";\n";
    product += " * texture(mask" + n + ", inside[" + n + "] / frames[" + n + "].zw * 0.5 + 0.5).";
    product += forms >> i & 1 ? "a" : "r";
  }
  return samplers + "void main() { result = " + product + "; }\n";
}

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
  std::fprintf(stderr, "A shader does not compile: %s\n", log);
  glDeleteShader(shader);
  return 0;
}

/// Returns 0 when the code is faulty.
unsigned link(const std::string& vertexCode, const std::string& fragmentCode) {
  const unsigned vertex = compile(GL_VERTEX_SHADER, vertexCode), fragment = compile(GL_FRAGMENT_SHADER, fragmentCode);
  unsigned program = vertex && fragment ? glCreateProgram() : 0;
  if (program) {
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    glLinkProgram(program);
    int good = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &good);
    if (!good) glDeleteProgram(std::exchange(program, 0));
  }
  glDeleteShader(vertex);
  glDeleteShader(fragment);
  return program;
}

}  // namespace programs

Programs::~Programs() {
  for (auto& [use, program] : programs_) glDeleteProgram(program.id);
}

const Programs::Program& Programs::get(const Use& use) {
  const auto [entry, fresh] = programs_.try_emplace(use);
  Program& program = entry->second;
  if (!fresh) return program;
  const std::string start =
      "#version 300 es\n" + (use.boxes ? "#define BOXES " + std::to_string(use.boxes) + "\n" : std::string());
  program.id = programs::link(start + programs::vertexCode,
                              start + programs::fragmentCode + (use.effect ? use.effect->code : programs::plainEffect) +
                                  "\n" + programs::mainCode(use.boxes, use.masks, use.forms));
  if (!program.id) return program;
  glUseProgram(program.id);
  const auto find = [&](const std::string& name) { return glGetUniformLocation(program.id, name.c_str()); };
  program.view = find("view");
  program.texel = find("texel");
  program.time = find("time");
  program.axes = find("axes");
  program.frames = find("frames");
  glUniform1i(find("picture1"), 0);
  glUniform1i(find("picture2"), 1);
  for (int i = 0; i < use.boxes; ++i) glUniform1i(find("mask" + std::to_string(i)), firstMaskUnit + i);
  return program;
}

bool Programs::compile(const EffectDefinition& effect) { return get({&effect}).id; }

}  // namespace engine
