#include "lib/graphics/shader.hpp"

#include <string>

#include "engine/graphics/paint.hpp"

namespace lib::shader {

void define(engine::Effects& effects) {
  effects.define({.category = "filter", .name = "circle", .parameters = {{"softness", 0, 0.1f}}, .code = R"(
    vec4 effect(vec2 uv) {
      float inside = 0.5 - distance(uv, vec2(0.5));
      return vec4(inside > p.x ? 1.0 : inside > 0.0 ? inside / p.x : 0.0);
    })"});

  effects.define({.category = "filter", .name = "hole", .parameters = {{"radius", 0, 0.1f}}, .code = R"(
    vec4 effect(vec2 uv) { return distance(uv, vec2(0.5)) > p.x ? paint1(uv) : vec4(0.0); })"});

  effects.define({.category = "filter",
                  .name = "fast_blur",
                  .parameters = {{"widthOffset", 0, 1}, {"heightOffset", 1, 1}, {"grey", 2, 0.3f}},
                  .code = R"(
    vec4 effect(vec2 uv) {
      vec2 near = 1.407333 * p.xy * texel, far = 3.294215 * p.xy * texel;
      float alpha = 0.204164 * paint1(uv).a + 0.304005 * (paint1(uv + near).a + paint1(uv - near).a) +
                    0.093913 * (paint1(uv + far).a + paint1(uv - far).a);
      return vec4(0.0, 0.0, 0.0, p.z * alpha);
    })"});

  // These colours are not premultiplied on purpose: the light that they add to the background is part of the look.
  const std::string phase = R"(
    vec4 phase() {
      int second = int(mod(floor(time), 3.0));
      return second == 0 ? vec4(0.4, 0.4, 0.4, 0.3) : second == 1 ? vec4(0.2, 1.0, 0.2, 0.3) : vec4(0.157, 0.835, 0.835, 0.3);
    })";
  effects.define({.category = "filter", .name = "outline", .parameters = {{"outlineWidth", 0, 4}}, .code = phase + R"(
    vec4 effect(vec2 uv) {
      vec2 w = 0.5 * p.x * texel;
      vec4 own = paint1(uv);
      vec4 around = vec4(paint1(uv - vec2(0.0, w.y)).a, paint1(uv + vec2(0.0, w.y)).a, paint1(uv - vec2(w.x, 0.0)).a,
                         paint1(uv + vec2(w.x, 0.0)).a);
      float most = max(own.a, max(max(around.x, around.y), max(around.z, around.w)));
      float least = min(own.a, min(min(around.x, around.y), min(around.z, around.w)));
      return mix(own, phase(), most - least);
    })"});
  effects.define({.category = "filter", .name = "time_dependent_color", .parameters = {}, .code = phase + R"(
    vec4 effect(vec2 uv) { return vec4(phase().rgb, 0.3 * paint1(uv).a); })"});

  effects.define({.category = "composite",
                  .name = "texture_ignore",
                  .parameters = {{"scaleX", 0, 1}, {"scaleY", 1, 1}},
                  .code = R"(
    vec4 effect(vec2 uv) { return paint2(uv * p.xy) * paint1(uv).a; })"});
  effects.define(
      {.category = "composite", .name = "eraser", .parameters = {{"scaleX", 0, 1}, {"scaleY", 1, 1}}, .code = R"(
    vec4 effect(vec2 uv) { return paint1(uv) * (1.0 - paint2(uv * p.xy).a); })"});
}

std::shared_ptr<engine::Rectangle> newCircle(engine::Group& parent, double x, double y, double radius,
                                             double softness) {
  auto disc = parent.add<engine::Rectangle>(x, y, 2 * radius, 2 * radius);
  disc->setEffect(circle);
  disc->setEffectParameter("softness", softness);
  return disc;
}

}  // namespace lib::shader
