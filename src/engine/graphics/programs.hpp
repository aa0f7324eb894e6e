#pragma once
// The renderer's shader programs, each made when it is first needed.

#include <compare>
#include <map>

#include "engine/graphics/paint.hpp"

namespace engine {

class Programs {
 public:
  /// What a program is made for: an effect, and the clips that the scissors cannot make.
  struct Use {
    const EffectDefinition* effect = nullptr;
    int cuts = 0;
    unsigned masks = 0;  // a bit for each cut that has a picture
    unsigned forms = 0;  // and for each picture that counts by its alpha
    friend auto operator<=>(const Use&, const Use&) = default;
  };
  struct Program {
    unsigned id = 0;
    // Places of its uniforms.
    int view = -1, texel = -1, time = -1, axes = -1, frames = -1;
  };
  static constexpr int firstMaskUnit = 2;  // texture units 0 and 1 hold the paints

  Programs() = default;
  Programs(const Programs&) = delete;
  ~Programs();

  const Program& get(const Use&);
  /// False, with a word on the console, when the effect's code is faulty.
  [[nodiscard]] bool compile(const EffectDefinition&);
  /// They went with their graphics context.
  void forget() { programs_.clear(); }

 private:
  std::map<Use, Program> programs_;
};

}  // namespace engine
