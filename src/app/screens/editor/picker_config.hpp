#pragma once
// What the editor's pickers offer: everything in a free build, and in a course its own parts with a few wrong ones.

#include <map>
#include <random>
#include <span>
#include <string>
#include <vector>

#include "app/character/character_document.hpp"

namespace app {

/// One drawn part on offer.
struct PartChoice {
  PartType type = PartType::face;
  std::string spineName;    // "eye/3_r", "roles1/princess"
  std::string prefix = {};  // for a part of a role: "body", "handL", "handR", "legL" or "legR"

  /// Returns the name of its cell in a list: "3_r", "princess-handL".
  std::string cellName() const;
  /// Whether it is the right one of a pair, which shows the left one's pictures mirrored.
  bool mirrored() const { return spineName.ends_with("_r"); }
  /// Return the files of its picture in a list, and of the larger one that a finger drags. They may not exist.
  std::string thumbnail() const { return picturePath() + ".png"; }
  std::string largeThumbnail() const { return picturePath() + "_large.png"; }

 private:
  std::string picturePath() const;
};

struct PickerConfig {
  bool disableCustomCut = false;                                // no scissors, pens or camera
  bool skipsAttachStep = false;                                 // the course has neither horns nor glasses
  std::map<PartType, std::vector<std::string>> partsList = {};  // heads and face parts, by names without the type
  std::vector<std::string> roles = {};

  static PickerConfig everything();
  static PickerConfig forCourse(const CharacterDocument& course, std::mt19937_64& random);

  /// Returns the parts of one tab in their order. Every role gives a left and a right limb.
  std::vector<PartChoice> choices(PartType) const;
};

enum class ExtrasOrder { shuffled, byNumber };

/// Returns `own` with `count` other names of `all`, drawn by chance; a left or right name brings its twin, which does
/// not count. When `all` has too few names, it is returned as it is.
std::vector<std::string> withExtras(std::vector<std::string> own, std::span<const std::string> all, int count,
                                    ExtrasOrder, std::mt19937_64& random);

}  // namespace app
