#pragma once
// What characters are made of, and what the editor offers to make them with. Read only.
//
//   for (auto& name : drawConfig().partsList(PartType::eye)) ...
//   part->scale(DrawConfig::psdScale, DrawConfig::psdScale);

#include <array>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "app/character/part_type.hpp"

namespace app {

class DrawConfig {
 public:
  /// Reads the lists among the assets; throws when one is missing.
  DrawConfig();

  // These two depend on the screen.
  bool useSmallSizeImage;  // pickers show parts by their small pictures
  double roleScale;        // characters are larger on tall screens; a document tells the one it was saved with

  static constexpr double psdScale = 1.25;           // the first scale of face parts other than eyes and mouths
  static constexpr double headAttachRatio = 0.8;     // the head's scale while hair and horns are attached
  static constexpr engine::Size headRect{525, 525};  // a head on a body is no larger

  // Parts. Their full names read "<type>/<name>".
  /// Returns the range of the size slider for a part: that of its type, with a few exceptions by name.
  static ScaleRange getComponentScaleRange(PartType, std::string_view partName);
  /// Returns the factor that shrinks something of this size into the usual size of a type; 1 when it fits.
  static double getCustomComponentScaleValue(engine::Size, PartType);
  /// Returns the scale at which a head, whose face has this size, is first put on its body.
  double headScaleOnBody(engine::Size face) const;
  /// How the members of a head lie on each other, the lowest first.
  static constexpr std::array order{PartType::mouth,   PartType::beard, PartType::eye,  PartType::nose,
                                    PartType::eyebrow, PartType::hair,  PartType::horn, PartType::glasses};

  /// Returns the drawn parts' names without their type, in the pickers' order. Bodies and limbs have none: see `roles`.
  std::span<const std::string> partsList(PartType type) const { return partsList(traits(type).name); }
  /// Returns any list of "parts_order_config.json". Beside those of the types it has "test", with full names.
  std::span<const std::string> partsList(std::string_view name) const;
  /// Returns the full name of a type's first drawn part; nothing for bodies and limbs.
  std::optional<std::string> getDefaultComponent(PartType) const;
  /// Returns the scale of "assets/thumbnails/<part>_large.png" relative to the part; nothing for an unknown path.
  std::optional<double> thumbScale(const std::string& path) const;

  /// The bodies. A role's skeleton is "roles1/<role>".
  std::vector<std::string> roles;
  std::string getDefaultRole() const { return "roles1/" + roles.front(); }

  // Papers. Choosing one gives the material "large/<id>".
  static constexpr std::string_view texturesBaseDir = "assets/images/textures/";
  static constexpr std::string_view defaultMaterial = "texture_default";
  static std::string getTexturePath(std::string_view material);
  static std::string getDefaultTexturePath() { return getTexturePath(defaultMaterial); }
  /// Returns the papers' ids in the picker's order.
  static std::span<const std::string_view> fillColors();

  // Tools.
  struct Brush {
    std::string_view filename;  // in "assets/images/scene/draw/buttons/"
    std::string_view preset;
  };
  static constexpr std::array<Brush, 4> brushes{
      {{"brush2.png", "default"}, {"brush3.png", "brush09"}, {"brush4.png", "brush12"}, {"brush5.png", "brush13"}}};
  struct Pen {
    const char* color;
    const char* selectedColor = "#ffffff";   // the colour of the mark around the chosen pen
    std::string_view filename = "pen1.png";  // in "assets/images/scene/draw/brush_menu/"
    bool eraserMode = false;
  };
  static std::span<const Pen> colors();

 private:
  std::map<std::string, std::vector<std::string>, std::less<>> partsList_;
  std::map<std::string, double> thumbScaleInfo_;
};

/// Returns the app's configuration, which is read on first use.
const DrawConfig& drawConfig();

}  // namespace app
