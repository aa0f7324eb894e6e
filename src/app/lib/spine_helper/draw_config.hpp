#pragma once
// What characters are made of, and what the editor offers to make them with. Read only.
//
//   for (auto& name : drawConfig().partsList("eye")) ...
//   part->scale(DrawConfig::psdScale, DrawConfig::psdScale);

#include <array>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/display/object.hpp"

namespace app {

class DrawConfig {
 public:
  /// Reads the lists among the assets; throws when one is missing.
  DrawConfig();

  // Of this device.
  bool useSmallSizeImage;  // pickers show parts by their small pictures
  double roleScale;        // characters are larger on tall screens; a document tells the one it was saved with

  static constexpr double psdScale = 1.25;           // of face parts other than eyes and mouths, fresh from the picker
  static constexpr double headAttachRatio = 0.8;     // of the head while hair and horns are attached
  static constexpr engine::Size headRect{525, 525};  // a head on a body is no larger

  // Parts. Their full names read "<type>/<name>".
  /// How far the size slider shrinks and enlarges a part, both as positive shares of its size.
  struct ScaleRange {
    double lower = 0.5, upper = 0.5;
    friend bool operator==(const ScaleRange&, const ScaleRange&) = default;
  };
  struct Component {
    std::string_view type;
    int min = 0, max = 6;                 // how many a character has
    std::optional<engine::Size> wh = {};  // its usual size
    ScaleRange scale;
  };
  /// A type without settings of its own has the usual ones.
  static const Component& component(std::string_view type);
  static ScaleRange getComponentScaleRange(std::string_view type, std::string_view partName);
  /// What shrinks the object, as it is on the screen, into the usual size of a type; 1 when it fits.
  static double getCustomComponentScaleValue(const engine::DisplayObject&, std::string_view type);
  /// How the members of a head lie on each other, the lowest first.
  static constexpr std::array<std::string_view, 8> order{"mouth",   "beard", "eye",  "nose",
                                                         "eyebrow", "hair",  "horn", "glasses"};

  /// Names without the type, as the pickers offer them; none for an unknown type.
  std::span<const std::string> partsList(std::string_view type) const;
  /// The full name of a type's first part; nothing for an unknown type.
  std::optional<std::string> getDefaultComponent(std::string_view type) const;
  /// The size of "assets/thumbnails/<part>_large.png" against the part's own; nothing when there is no such picture.
  std::optional<double> thumbScale(const std::string& path) const;

  /// The bodies. A role's skeleton is "roles1/<role>".
  std::vector<std::string> roles;
  std::string getDefaultRole() const { return "roles1/" + roles.front(); }

  // Papers. Choosing one gives the material "large/<id>".
  static constexpr std::string_view texturesBaseDir = "assets/images/textures/";
  static constexpr std::string_view defaultMaterial = "texture_default";
  static std::string getTexturePath(std::string_view material);
  static std::string getDefaultTexturePath() { return getTexturePath(defaultMaterial); }
  /// The papers' ids.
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
    const char* selectedColor = "#ffffff";   // of the mark on the chosen pen
    std::string_view filename = "pen1.png";  // in "assets/images/scene/draw/brush_menu/"
    bool eraserMode = false;
  };
  static std::span<const Pen> colors();

 private:
  std::map<std::string, std::vector<std::string>, std::less<>> partsList_;
  std::map<std::string, double> thumbScaleInfo_;
};

/// The app's one.
const DrawConfig& drawConfig();

}  // namespace app
