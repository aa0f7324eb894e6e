#pragma once

#include <filesystem>

#include "sound.hpp"

namespace bake {

enum class Use { music, effect };

/// Returns the loudness of the whole sound in LUFS.
double wholeLoudness(const Sound& sound);
/// Returns the loudness of its loudest 200 ms in LUFS, which is how the ear judges a short sound.
double peakLoudness(const Sound& sound);

/// Brings a sound to the loudness that all of its kind share, and keeps its peaks from clipping.
void master(Sound& sound, Use use);

/// Fades out between two times, in seconds, and ends there.
void fadeOut(Sound& sound, double from, double to);

void writeMp3(const Sound& sound, const std::filesystem::path& file);

}  // namespace bake
