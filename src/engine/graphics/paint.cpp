#include "engine/graphics/paint.hpp"

#include <algorithm>
#include <cstdio>
#include <map>

#include "engine/graphics/renderer.hpp"
#include "engine/run.hpp"

namespace engine {

const Blend Blend::normal{};
const Blend Blend::add{Factor::one, Factor::one};
const Blend Blend::multiply{Factor::dstColor, Factor::oneMinusSrcAlpha};
const Blend Blend::screen{Factor::one, Factor::oneMinusSrcColor};
const Blend Blend::srcAtop{Factor::dstAlpha, Factor::oneMinusSrcAlpha};
const Blend Blend::erase{Factor::zero, Factor::oneMinusSrcAlpha};

Blend Blend::named(const std::string& name) {
  using enum Factor;
  static const std::map<std::string, Blend> modes{{"add", add},
                                                  {"multiply", multiply},
                                                  {"screen", screen},
                                                  {"clear", {zero, zero}},
                                                  {"src", {one, zero}},
                                                  {"dst", {zero, one}},
                                                  {"dstOver", {oneMinusDstAlpha, one}},
                                                  {"srcIn", {dstAlpha, zero}},
                                                  {"dstIn", {zero, srcAlpha}},
                                                  {"srcOut", {oneMinusDstAlpha, zero}},
                                                  {"dstOut", erase},
                                                  {"srcAtop", srcAtop},
                                                  {"dstAtop", {oneMinusDstAlpha, srcAlpha}},
                                                  {"xor", {oneMinusDstAlpha, oneMinusSrcAlpha}}};
  const auto found = modes.find(name);
  return found == modes.end() ? normal : found->second;
}

void Effects::define(EffectDefinition definition) {
  const auto misplaced = [](auto& parameter) { return parameter.index < 0 || parameter.index > 3; };
  if (std::ranges::any_of(definition.parameters, misplaced)) {
    std::fprintf(stderr, "The parameters of the effect %s need indices from 0 to 3\n", definition.name.c_str());
    return;
  }
  definitions_.push_back(std::make_unique<EffectDefinition>(std::move(definition)));
}

const EffectDefinition* Effects::find(const std::string& name) const {
  for (auto definition = definitions_.rbegin(); definition != definitions_.rend(); ++definition)
    if ((*definition)->category + ".custom." + (*definition)->name == name)
      return run().renderer->programs.compile(**definition) ? definition->get() : nullptr;
  return nullptr;
}

}  // namespace engine
