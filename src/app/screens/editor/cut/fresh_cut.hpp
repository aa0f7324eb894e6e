#pragma once
// The size and the place that a part gets when it comes from the cut page into the editor.

#include "app/character/character_part.hpp"

namespace app {

/// Shrinks the part into the usual size of its type and moves it on the screen: a body right under the chin, limbs
/// to its sides, hair and horns onto the forehead, a beard onto the chin, and other face parts onto the middle of the
/// head; a face stays where it was cut. Of a pair, the twin goes to the right. All but faces need a `head`.
void placeFreshCut(CharacterPart&, bool isTwin, const CharacterPart* head);

}  // namespace app
