#pragma once
// The app's sounds.

#include "lib/media/sound_list.hpp"

namespace lib {

/// Can always be played.
SoundTable commonSounds();
/// Loaded by the screens, which choose them by a fragment of the key.
SoundTable screenSounds();

}  // namespace lib
