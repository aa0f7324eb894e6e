/*
 * Turns the sources below a folder into orders for MP3 files, choosing by extension between
 * effects and scores. Rendering waits in the ordered jobs, while scores are parsed at once, since
 * their beats are needed for the tempo files.
 */
#include "sounds.hpp"

#include <nlohmann/json.hpp>

#include "sound/band.hpp"
#include "sound/effect.hpp"
#include "sound/master.hpp"
#include "text.hpp"

namespace bake {
namespace {

namespace fs = std::filesystem;

void renderEffect(const std::string& text, const fs::path& file) {
  Sound sound = makeEffect(text);
  master(sound, Use::effect);
  writeMp3(sound, file);
}

void renderTune(const Score& score, const fs::path& file) {
  const Use use = score.isMusic() ? Use::music : Use::effect;
  Sound sound = perform(score);
  const double ringing = score.isMusic() ? .8 : .15;  // seconds
  // The fade is centred on the written end: a tune of 60 s fades from 59.2 to 60.8. It comes
  // before mastering, so that loudness is set for the sound as it will be heard.
  if (!score.loops) fadeOut(sound, score.length - ringing, score.length + ringing);
  master(sound, use);
  writeMp3(sound, file);
}

// Needs at least one beat, as an empty list would be dumped as null; orderSounds checks that.
std::string beatFile(const Score& score) {
  nlohmann::ordered_json beats;
  for (const Score::Beat& beat : score.beats) beats.push_back({{"time", beat.time}, {"mlen", beat.length}});
  return beats.dump() + "\n";
}

}  // namespace

void orderSounds(const fs::path& folder, const std::string& recipe, Assets& assets) {
  const std::string renderer = recipe + soundfontVersion();
  for (const fs::path& source : filesBelow(folder))
    blame(source, [&] {
      const std::string path = "audios" / source.lexically_relative(folder).replace_extension(".mp3");
      const std::string text = read(source);
      if (source.extension() == ".effect") {
        // The job holds its own copy of the text, so it does not depend on this lambda's
        // variables.
        assets.order(path, renderer + text, [text](const fs::path& file) { renderEffect(text, file); });
      } else if (source.extension() == ".score") {
        const Score score = Score::parse(text);
        assets.order(path, renderer + text, [score](const fs::path& file) { renderTune(score, file); });
        if (!score.beats.empty()) assets.write("tempo/" + source.stem().string() + ".json", beatFile(score));
      }
    });
}

}  // namespace bake
