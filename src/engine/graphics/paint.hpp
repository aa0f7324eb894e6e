#pragma once
// What a shape is filled with: textures, blend modes and effects.

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/geometry.hpp"

namespace engine {

class Texture;
/// A texture and its memory on the graphics card go with the last reference.
using TextureRef = std::shared_ptr<Texture>;

enum class Factor {
  zero,
  one,
  srcAlpha,
  oneMinusSrcAlpha,
  srcColor,
  oneMinusSrcColor,
  dstColor,
  dstAlpha,
  oneMinusDstAlpha
};

/// How a shape's premultiplied colour meets what lies below.
struct Blend {
  Factor source = Factor::one, destination = Factor::oneMinusSrcAlpha;
  friend bool operator==(const Blend&, const Blend&) = default;

  static const Blend normal, add, multiply, screen, srcAtop, erase;
  /// Returns the mode of a name that skeletons use, such as "add" or "dstOver"; `normal` for any other.
  static Blend named(const std::string& name);
};

/// A shader effect. `code` is GLSL ES 3 and defines `vec4 effect(vec2 uv)`, which returns a premultiplied colour. It
/// may use: `paint1(uv)`, `paint2(uv)`; `texel`, the size of one texel of paint 1; `p`, the vec4 of parameters; `time`
/// in s; `slope(value)`, by how much a value grows from one pixel to the next, to the right and down.
struct EffectDefinition {
  struct Parameter {
    std::string name;
    int index = 0;
    float initial = 0;
  };
  std::string category;  // "filter": one paint, "composite": two
  std::string name;
  std::vector<Parameter> parameters;
  std::string code;
};

/// Effects by name, "<category>.custom.<name>".
class Effects {
 public:
  /// An effect is compiled at its first use. If it is faulty, that is reported on the console.
  void define(EffectDefinition);
  /// Returns the latest definition of that name. Returns null if there is none, or if it is faulty.
  const EffectDefinition* find(const std::string& name) const;

 private:
  std::vector<std::unique_ptr<EffectDefinition>> definitions_;
};

}  // namespace engine
