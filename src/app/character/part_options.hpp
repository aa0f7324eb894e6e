#pragma once
// Options for building a character's parts. The defaults give parts that can be painted and picked up.

#include "app/character/character_source.hpp"

namespace app {

struct PartOptions {
  bool noCanvas = false;     // only to be looked at: no paint layer, no outline for touches
  bool noColor = false;      // without the colour layer that a drawn part may come with
  bool noShadow = false;     // without the thin shadow around each piece of paper
  bool noEyeShadow = false;  // the same for eyes alone
  bool useThumb = false;     // pictures and paintings at half their resolution
  bool editMode = false;     // a head is ready for the editor's size slider
  bool renderFixed = false;  // a role's body or limb also shows whatever else of the role has the setting "fixed=1"
  bool isVirtual = false;    // it has unseen frames in place of pictures, for whoever only asks where they would be
  /// Where saved paintings lie. The assembly takes it from the document.
  CharacterSource paintSource = {};

  /// Returns the options for a character that only dances and plays.
  static PartOptions playing() { return {.noCanvas = true, .noColor = true, .useThumb = true}; }
};

}  // namespace app
