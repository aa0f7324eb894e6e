#pragma once

#include <filesystem>

#include "sound.hpp"

namespace bake {

enum class Use { music, effect };

/// Loudness in LUFS: of all of it, or of its loudest 200 ms, as the ear judges short sounds.
double wholeLoudness(const Sound& sound);
double peakLoudness(const Sound& sound);

/// Brings a sound to the loudness that all of its kind share, and keeps its peaks from clipping.
void master(Sound& sound, Use use);

/// Fades out between two times, in seconds, and ends there.
void fadeOut(Sound& sound, double from, double to);

void writeMp3(const Sound& sound, const std::filesystem::path& file);

}  // namespace bake
