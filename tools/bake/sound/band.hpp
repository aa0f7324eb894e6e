#pragma once

#include <string>

#include "score.hpp"
#include "sound.hpp"

namespace bake {

/// Names the soundfont: with another the same score sounds different. Throws when there is none.
std::string fontName();

/// Plays a score on the soundfont's instruments, each as loud as its `volume` says, however loud its samples are. A
/// score that loops comes out exactly one round long, with the ringing of its end in its beginning.
Sound perform(const Score& score);

}  // namespace bake
