#pragma once
// The songs of the dance games, their beats, and the clock that follows a song. All times are in ms from its start.

#include <optional>
#include <string>
#include <vector>

namespace app::dancing {

struct Song {
  std::string soundKey;
  std::string tempoFile;  // its path in the resource directory
  double tempo;           // beats a minute
};

/// Goes round the songs, from a random one on. Each dance game keeps one as long as the app runs.
class SongCursor {
 public:
  SongCursor();
  const Song& current() const;
  void advance();

 private:
  size_t index_;
};

struct Beat {
  double time;
  double mlen;  // the length of a move that begins after this beat
};

/// Reads a tempo file from the resources. A missing or damaged one has no beats.
std::vector<Beat> readBeats(const std::string& tempoFile);

/// Tells the time in a song. The sum of the frame times would fall behind the music with every hitch, and the sound
/// card's position advances in steps. So this clock runs with the frames and glides towards what is heard.
class SongClock {
 public:
  /// Call it in every frame of play. Without `heard` it goes by `delta` alone. It never goes back.
  void advance(double delta, std::optional<double> heard);
  double time() const { return time_; }

 private:
  double time_ = 0;
};

}  // namespace app::dancing
