#pragma once
// Lets fingers paint on the parts of a character, or cover them with paper. It holds the one brush and the one paper
// that all parts share. Eyes take neither.

#include <string>
#include <vector>

#include "app/character/paper_surface.hpp"
#include "lib/context.hpp"

namespace app {

class Colorist {
 public:
  /// The children of `role` are the character's parts.
  Colorist(lib::Context& ctx, std::shared_ptr<engine::Group> role) : ctx_(ctx), role_(std::move(role)) {}

  /// A change to the brush counts from the next stamp on.
  const std::shared_ptr<BaseBrush>& brush() const { return brush_; }
  /// Takes the name of a paper, such as "large/730".
  void setMaterial(std::string name) { selectedMaterial_ = std::move(name); }

  /// Each mode ends the other one, and holds for the parts that the character has now.
  void prepareToDraw();
  void prepareToMaterial();
  /// Ends either mode. What a stroke under way has painted stays.
  void stop();

 private:
  /// Returns the surfaces of all parts and their members that have a paint layer.
  std::vector<PaperSurface*> surfaces() const;

  lib::Context& ctx_;
  const std::shared_ptr<engine::Group> role_;
  const std::shared_ptr<BaseBrush> brush_ = std::make_shared<BaseBrush>();
  std::string selectedMaterial_;
  std::vector<engine::ScopedSubscription> listening_;
};

}  // namespace app
