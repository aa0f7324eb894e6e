#pragma once
// A drawn mouth, nose, hair, eyebrow, beard, horn or pair of glasses.

#include "app/character/spine_anime_combine.hpp"

namespace app {

class SpineColorObject : public SpineAnimeCombine {
 public:
  /// Only a mouth moves from the start; the others once their skeleton's update is started.
  explicit SpineColorObject(const std::string& spineName, PartOptions = {}, SurfaceRecords saved = {});

  /// The layers of a mouth would shine through each other, so its thumbnail stands in for them.
  void setDragAlpha(double alpha) override;

  // Colouring in, one surface after the other.

  /// Returns the surfaces that take the same colour as this one, by the setting "link=NAME,NAME" of its slot.
  std::vector<PaperSurface*> findLinkedObjects(const PaperSurface&) const;
  /// Tints surfaces by their names. The others stay as they are.
  using Colors = std::map<std::string, std::string, std::less<>>;
  void setColors(const Colors&);
  /// Returns {"jsonFilename": NAME, "colors": {SURFACE: "#RRGGBB"}, "skin": []}.
  engine::Json toData() const;
  /// Returns the names of all pictures that "attach=NAME,NAME" offers for its slots.
  std::vector<std::string> getAllCustomAttaches() const;

  /// Plays an animation for ever, unless it is playing already or the part does not have it. Returns whether it begins.
  bool playDefault(std::string_view animation);
  /// Leans the part towards a target that is further from `centre` than `radius`, by that many units, and otherwise
  /// back. Call it in every frame. The points are in content coordinates.
  void faceAt(engine::Point target, engine::Point centre, double radius, double milliseconds);
};

}  // namespace app
