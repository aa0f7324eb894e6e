#pragma once

#include <string>

#include "score.hpp"
#include "sound.hpp"

namespace bake {

/// Returns a text that changes with the soundfont, for cache keys. Throws when the soundfont is not installed.
std::string soundfontVersion();

/// Plays a score on the soundfont's instruments, each as loud as its `volume` says, however loud its samples are. A
/// score that loops comes out exactly one round long, with the ringing of its end in its beginning.
Sound perform(const Score& score);

}  // namespace bake
