#pragma once
// The brushes as a stack of buttons. A tap spreads them out; a tap on one of them chooses it and stacks
// them again with that one on top. The buttons are named after their presets.

#include <string_view>
#include <vector>

#include "engine/display/object.hpp"
#include "lib/context.hpp"

namespace app {

class BrushSelector : public engine::Group {
 public:
  /// A brush was chosen, perhaps the same one again.
  struct SelectBrush {
    std::string_view preset;
  };

  enum class Spread { right, up };

  /// The first brush lies on top, at the origin.
  explicit BrushSelector(lib::Context&, Spread = Spread::right);

  /// Spreads the buttons out.
  void pop();
  /// Stacks the buttons under the one that is on top.
  void shrink();
  /// Chooses the brush that lies on top again, as if the child had tapped it.
  void resetToDefaultBrush();

 private:
  void onRelease(engine::Group& button, std::string_view preset);

  lib::Context& ctx_;
  const Spread spread_;
  std::vector<std::shared_ptr<engine::Group>> buttons_;  // in the order in which they spread out
  bool popped_ = false;
};

}  // namespace app
