#include "lib/graphics/shader.hpp"

#include <string>

#include "engine/graphics/paint.hpp"

namespace lib::shader {
namespace {

// The colours of `phase` are not premultiplied on purpose: the light that they add to the background is part of the
// look.
constexpr const char* helpers = R"(
  vec4 phase() {
    int second = int(mod(floor(time), 3.0));
    return second == 0 ? vec4(0.4, 0.4, 0.4, 0.3) : second == 1 ? vec4(0.2, 1.0, 0.2, 0.3) : vec4(0.157, 0.835, 0.835, 0.3);
  }
  float alphaAt(vec2 uv, float x, float y) { return paint1(uv + vec2(x, y) * texel).a; }
  // The difference between the largest and the smallest alpha of five texels: it is 0 away from the picture's edges.
  float edge(vec2 uv, float reach) {
    float own = paint1(uv).a;
    vec4 around = vec4(alphaAt(uv, 0.0, -reach), alphaAt(uv, 0.0, reach), alphaAt(uv, -reach, 0.0), alphaAt(uv, reach, 0.0));
    float most = max(own, max(max(around.x, around.y), max(around.z, around.w)));
    float least = min(own, min(min(around.x, around.y), min(around.z, around.w)));
    return most - least;
  }
  float meanOfRing(vec2 uv, float r) {
    return (alphaAt(uv, -r, -r) + alphaAt(uv, -r, 0.0) + alphaAt(uv, -r, r) + alphaAt(uv, 0.0, -r) + alphaAt(uv, 0.0, r) +
            alphaAt(uv, r, -r) + alphaAt(uv, r, 0.0) + alphaAt(uv, r, r)) / 8.0;
  }
  float softShadow(vec2 uv) {
    vec2 near = 1.407333 * p.xy * texel, far = 3.294215 * p.xy * texel;
    return p.z * (0.204164 * paint1(uv).a + 0.304005 * (paint1(uv + near).a + paint1(uv - near).a) +
                  0.093913 * (paint1(uv + far).a + paint1(uv - far).a));
  }
  vec4 above(vec4 shade, vec4 own) { return mix(shade, own, own.a); }
  float aspect() { return texel.y / texel.x; }  // the picture's width in heights
)";

constexpr const char* shifted = R"(
  vec4 effect(vec2 uv) {
    vec4 own = paint1(uv);
    return above(vec4(own.a, 0.0, 0.0, 0.5 * alphaAt(uv, -8.0, -8.0)), own);
  })";

}  // namespace

std::vector<engine::EffectDefinition> definitions() {
  std::vector<engine::EffectDefinition> all = {
      {"filter", "circle", {{"softness", 0, 0.1f}}, R"(
  vec4 effect(vec2 uv) {
    float inside = 0.5 - distance(uv, vec2(0.5));
    return vec4(inside > p.x ? 1.0 : inside > 0.0 ? inside / p.x : 0.0);
  })"},
      {"filter", "hole", {{"radius", 0, 0.1f}}, R"(
  vec4 effect(vec2 uv) { return distance(uv, vec2(0.5)) > p.x ? paint1(uv) : vec4(0.0); })"},
      {"filter", "fast_blur", {{"widthOffset", 0, 1}, {"heightOffset", 1, 1}, {"grey", 2, 0.3f}}, R"(
  vec4 effect(vec2 uv) { return vec4(0.0, 0.0, 0.0, softShadow(uv)); })"},
      {"filter",
       "tracing_paper",
       {{"widthOffset", 0, 1}, {"heightOffset", 1, 1}, {"grey", 2, 0.3f}, {"picture", 3, 0}},
       R"(
  vec4 effect(vec2 uv) {
    vec4 own = paint1(uv);
    vec3 paper = vec3(1.0, 0.965, 0.902) * own.a;
    return vec4(mix(paper, own.rgb, p.w), own.a + softShadow(uv) * (1.0 - own.a));
  })"},
      {"filter", "outline", {{"outlineWidth", 0, 4}}, R"(
  vec4 effect(vec2 uv) { return mix(paint1(uv), phase(), edge(uv, 0.5 * p.x)); })"},
      {"filter", "time_dependent_color", {}, R"(
  vec4 effect(vec2 uv) { return vec4(phase().rgb, 0.3 * paint1(uv).a); })"},
      {"filter", "liquid", {}, R"(
  vec4 effect(vec2 uv) {
    float depth = paint1(uv).a;
    vec3 water = mix(vec3(0.87, 0.95, 0.98), vec3(0.35, 0.69, 0.88), smoothstep(0.6, 0.75, depth));
    return vec4(water, 1.0) * smoothstep(0.5, 0.56, depth);
  })"},

      {"filter", "blur", {}, R"(
  vec4 effect(vec2 uv) {
    vec2 x = vec2(2.0 * texel.x, 0.0), y = vec2(0.0, 2.0 * texel.y);
    return (paint1(uv) + paint1(uv - x) + paint1(uv + x) + paint1(uv - y) + paint1(uv + y)) / 5.0;
  })"},
      {"filter", "dropshadow", {}, R"(
  vec4 effect(vec2 uv) { return above(vec4(0.0, 0.0, 0.0, 0.3 * meanOfRing(uv, 2.0)), paint1(uv)); })"},
      {"filter", "shadow", {}, shifted},
      {"filter", "test", {}, shifted},

      {"filter", "color", {{"r", 0, 1}, {"g", 1, 1}, {"b", 2, 1}, {"a", 3, 1}}, R"(
  vec4 effect(vec2 uv) { return vec4(p.rgb, 1.0) * (p.a * paint1(uv).a); })"},
      {"filter", "tint", {}, R"(
  vec4 effect(vec2 uv) { return vec4(paint1(uv).a); })"},
      {"filter", "color_ignore", {}, R"(
  vec4 effect(vec2 uv) {
    vec4 own = paint1(uv);
    vec3 difference = abs(own.rgb - own.a * vec3(101.0, 164.0, 60.0) / 255.0);
    return all(lessThan(difference, vec3(0.002 * own.a))) ? vec4(0.0) : own;
  })"},

      {"filter", "clamp_to_border", {}, R"(
  vec4 effect(vec2 uv) {
    vec2 at = uv * vec2(1024.0 / 640.0, 1024.0 / 960.0);
    return at.x <= 1.0 && at.y <= 1.0 ? paint1(at) : vec4(0.0);
  })"},
      {"filter", "resize_bi_linear", {{"scale_x", 0, 0}, {"scale_y", 1, 0}}, R"(
  vec4 effect(vec2 uv) { return paint1(uv * (1.0 + p.xy)); })"},
      {"filter", "resize_bell", {}, R"(
  vec4 effect(vec2 uv) {
    vec4 sum = vec4(0.0);
    for (int x = 0; x < 3; ++x)
      for (int y = 0; y < 3; ++y)
        sum += (x == 1 ? 0.5 : 0.25) * (y == 1 ? 0.5 : 0.25) * paint1(uv * (vec2(x, y) + 0.5));
    return sum;
  })"},

      {"filter", "reflection", {{"waterLevel", 0, 0.6f}}, R"(
  vec4 effect(vec2 uv) {
    bool low = p.x >= 0.5;  // the water lies below, and otherwise above
    vec2 wobble = vec2(cos(60.0 * uv.y - 2.0 * time) + cos(5.0 * uv.y - 2.3 * time),
                       sin(30.0 * uv.x - 3.0 * time) + sin(7.0 * uv.x - 2.7 * time));
    vec4 own = paint1(low ? uv : uv + 0.003 * wobble);
    float r = low ? uv.y - p.x : p.x - uv.y;
    if (r > 0.0) {
      vec2 ripple = r * vec2(0.03 * cos(100.0 * r - 8.0 * time), 0.05 * sin(100.0 * r - 10.0 * time));
      vec4 mirrored = paint1(vec2(uv.x + ripple.x, (low ? p.x - r : p.x + r) - ripple.y));
      own.rgb = own.rgb * vec3(r + 0.01, r + 0.01, 4.0 * r + 0.02) +
                mirrored.rgb * vec3(1.3 - 4.0 * r, 1.3 - 4.0 * r, 1.5 - 5.0 * r);
    }
    if (!low) own.rg -= 0.2;
    return own;
  })"},
      {"filter", "dynamic_neon_circle", {}, R"(
  vec4 effect(vec2 uv) {
    const float fullTurn = 2.0 * 3.1415926535;
    vec2 at = (2.0 * uv - 1.0) * vec2(aspect(), 1.0);
    float turn = atan(at.x, at.y + 1e-6) / fullTurn, away = 2.0 * 0.75 * length(at) - 1.0;
    float x = mod((turn - time / 3.0) * 3.0, 3.0), part = fract(x);
    vec3 hue = x < 1.0 ? vec3(1.0 - part, part, 0.0) : x < 2.0 ? vec3(0.0, 1.0 - part, part) : vec3(part, 0.0, 1.0 - part);
    float waves = clamp(floor(5.0 + 10.0 * cos(time)), 0.0, 10.0);
    float light = (0.7 + 0.5 * cos((2.0 * turn - 1.0) * 1.5 * fullTurn * waves)) / (30.0 * max(abs(away), 0.001));
    return vec4(light * (0.25 + hue), 1.0);
  })"},
      {"filter", "loading1", {}, R"(
  float disc(int i, vec2 at) {
    float angle = time + float(i) * 2.0 * 3.14159 / 3.0;
    vec2 centre = vec2(sin(angle), cos(angle)) / 10.0 + vec2(0.5 * aspect(), 0.5);
    return clamp(1.0 - pow(max(25.0 * distance(centre, at), 0.001), 60.0 * sin(time)), 0.0, 1.0);
  }
  vec4 effect(vec2 uv) {
    vec2 at = vec2(uv.x * aspect(), uv.y);
    return vec4(disc(0, at), disc(1, at), disc(2, at), 1.0);
  })"},
      {"filter",
       "crunchy_gradient",
       {{"color_r", 0, 0.1f}, {"color_g", 1, 0.1f}, {"color_b", 2, 0.1f}, {"color_alpha", 3, 1}},
       R"(
  vec4 effect(vec2 uv) {
    if (length((uv - 0.5) * vec2(aspect(), 1.0)) > 0.4) return vec4(0.0);
    float noise = fract(43758.5453 * sin(12.9898 * uv.x + (78.233 + time / 10000.0) * uv.y));
    return vec4(p.rgb, 1.0) * (p.a * (1.0 - clamp(uv.y + 0.4 * noise - 0.2, 0.0, 1.0)));
  })"},
      {"filter", "snow", {}, R"(
  float chance(float x) { return fract(43758.5453 * sin(12.9898 * (x + 47.49) + 78.233 * 38.2467 / (x + 2.3))); }
  vec4 effect(vec2 uv) {
    float light = 0.0;
    for (int sheet = 1; sheet < 10; ++sheet)
      for (int flake = 1; flake <= 40 / sheet; ++flake) {
        float i = float(sheet), j = float(flake);
        float size = 0.002 * i * (1.0 + chance(j) / 2.0), speed = 2.0 * size + chance(i) / 1.5;
        vec2 centre = vec2(-0.3 + 1.4 * chance(i * j) + 0.1 * cos(time + sin(i * j)), fract(sin(j) + speed * time) / 1.3);
        light += (1.0 - i / 10.0) * (1.0 - sqrt(smoothstep(0.0, size, distance(uv, centre))));
      }
    return vec4(light);
  })"},
      {"filter", "snow1", {}, R"(
  float chance(float x) { return fract(43758.5453123 * sin(x)); }
  float flakes(vec2 at, float spacing, float size) {
    vec2 cell = floor(at / spacing);
    if (chance(cell.x + 7.8124861 * cell.y) > 0.06) return 0.0;
    float d = 2.0 * distance(fract(at / spacing), vec2(0.5)) / ((0.5 + 0.5 * chance(cell.y)) * size / spacing);
    return d > 1.0 ? 0.0 : min(1.0 / max(d, 0.01) - 1.0, 1.0);
  }
  vec4 effect(vec2 uv) {
    float light = 0.0;
    for (float layer = 0.0; layer < 2.0; ++layer) {
      float near = 0.7 + 0.2 * layer;
      vec2 at = vec2(uv.x * aspect() + layer + near * sin(time / 2.0 + layer) / 4.0 * 0.3, uv.y + 3.0 * layer - 0.3 * near * time);
      light += flakes(at, 0.06 * near, 0.04 * near * near);
    }
    return vec4(light);
  })"},

      {"composite", "texture_ignore", {{"scaleX", 0, 1}, {"scaleY", 1, 1}}, R"(
  vec4 effect(vec2 uv) { return paint2(uv * p.xy) * paint1(uv).a; })"},
      {"composite", "eraser", {{"scaleX", 0, 1}, {"scaleY", 1, 1}}, R"(
  vec4 effect(vec2 uv) { return paint1(uv) * (1.0 - paint2(uv * p.xy).a); })"},
      {"composite", "alpha_mask", {}, R"(
  vec4 effect(vec2 uv) { return vec4(paint2(uv).rgb, 1.0) * paint1(uv).a; })"},
      {"composite", "dual_texture_wipe", {{"textureMix", 0, 0.2f}}, R"(
  vec4 effect(vec2 uv) { return mix(paint2(uv), paint1(uv), clamp((p.x - uv.x + 0.2) / 0.4, 0.0, 1.0)); })"},
      {"composite", "test", {}, R"(
  vec4 effect(vec2 uv) { return above(vec4(0.0, 0.0, 0.0, 0.7 * meanOfRing(uv, 8.0)), paint1(uv) * paint2(uv)); })"},
  };
  for (auto& definition : all) definition.code.insert(0, helpers);
  return all;
}

void apply(engine::Shape& shape, const char* effect, std::initializer_list<std::pair<const char*, double>> parameters) {
  shape.setEffect(effect);
  for (const auto& [name, value] : parameters) shape.setEffectParameter(name, value);
}

engine::EffectDefinition aura() {
  return {"filter", "aura", {}, std::string(helpers) + R"(
  vec4 effect(vec2 uv) {
    vec4 own = paint1(uv);
    return vec4(own.rgb * own.a + vec3(0.4, 0.7, 0.3) * edge(uv, 2.0), own.a);
  })"};
}

std::shared_ptr<engine::Rectangle> newCircle(engine::Group& parent, double x, double y, double radius,
                                             double softness) {
  auto disc = parent.add<engine::Rectangle>(x, y, 2 * radius, 2 * radius);
  apply(*disc, filters::circle, {{"softness", softness}});
  return disc;
}

}  // namespace lib::shader
