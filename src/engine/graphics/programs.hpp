#pragma once
// The renderer's shader programs, each made when it is first needed.

#include <compare>
#include <map>

#include "engine/graphics/paint.hpp"

namespace engine {

class Programs {
 public:
  /// What a program is made for: an effect, and the clip boxes that the scissor test cannot handle.
  struct Use {
    const EffectDefinition* effect = nullptr;
    int boxes = 0;
    unsigned masks = 0;  // a bit for each box that has a mask picture
    unsigned forms = 0;  // a bit for each mask that counts by its alpha, not by its grey
    friend auto operator<=>(const Use&, const Use&) = default;
  };
  struct Program {
    unsigned id = 0;
    // The locations of its uniforms.
    int view = -1, texel = -1, time = -1, axes = -1, frames = -1;
  };
  static constexpr int firstMaskUnit = 2;  // texture units 0 and 1 hold the paints

  Programs() = default;
  Programs(const Programs&) = delete;
  ~Programs();

  /// Returns the program, whose id is 0 if its code is faulty.
  const Program& get(const Use&);
  /// Returns false when the effect's code is faulty, and writes to the console at the first call.
  [[nodiscard]] bool compile(const EffectDefinition&);
  /// Drops all programs without deleting them, after their graphics context was lost.
  void forget() { programs_.clear(); }

 private:
  std::map<Use, Program> programs_;
};

}  // namespace engine
