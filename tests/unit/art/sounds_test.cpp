// The sounds and beat files that the build renders, as the app hears them.
#include <gtest/gtest.h>
#include <sndfile.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <memory>
#include <nlohmann/json.hpp>
#include <vector>

namespace sounds_test {

struct Heard {
  long frames = 0;
  double seconds = 0;
  float peak = 0;
  std::vector<float> first, last;  // of the left channel, 10 ms each
};

Heard listen(const std::string& name) {
  SF_INFO info{};
  std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file(sf_open(("assets/audios/" + name + ".mp3").c_str(), SFM_READ, &info),
                                                   sf_close);
  Heard heard;
  if (!file) return heard;
  std::vector<float> samples(size_t(info.frames * info.channels));
  heard.frames = long(sf_readf_float(file.get(), samples.data(), info.frames));
  heard.seconds = double(heard.frames) / info.samplerate;
  for (float x : samples) heard.peak = std::max(heard.peak, std::fabs(x));
  const long moment = std::min<long>(info.samplerate / 100, heard.frames);
  for (long i = 0; i < moment; i++) {
    heard.first.push_back(samples[size_t(i * info.channels)]);
    heard.last.push_back(samples[size_t((heard.frames - moment + i) * info.channels)]);
  }
  return heard;
}

TEST(Sounds, AreThereInTheirLengthAndDoNotClip) {
  struct Case {
    const char* name;
    double least, most;
  };
  for (auto [name, least, most] : std::initializer_list<Case>{{"bg", 80, 100},
                                                              {"game/fight", 50, 70},
                                                              {"game/m1", 55, 92},
                                                              {"game/m3", 55, 92},
                                                              {"game/m5", 55, 92},
                                                              {"game/m9", 55, 92},
                                                              {"tap", 0.04, 0.2},
                                                              {"paging", 0.2, 0.4},
                                                              {"select_block", 0.1, 0.3},
                                                              {"place_block", 0.1, 0.3},
                                                              {"drop_block", 0.2, 0.6},
                                                              {"build_finish", 1.5, 3},
                                                              {"win_star", 0.3, 1.6},
                                                              {"play/greeting", 0.6, 1.3},
                                                              {"play/greeting2", 0.6, 1.3},
                                                              {"game_finish", 2, 4},
                                                              {"drop1", 0.15, 0.6},
                                                              {"drop2", 0.15, 0.6},
                                                              {"trumpet_1", 0.2, 0.6},
                                                              {"game/fanqie", 0.2, 0.6},
                                                              {"game/animal_hit1", 0.3, 0.8},
                                                              {"game/animal_hit2", 0.3, 0.8},
                                                              {"game/no", 0.2, 0.6},
                                                              {"game/yes", 0.4, 1.3},
                                                              {"game/ready", 0.4, 1.4},
                                                              {"game/go", 0.4, 1.3},
                                                              {"game/open_curtain", 0.2, 0.5},
                                                              {"game/close_curtain", 0.2, 0.5},
                                                              {"game/open_door", 0.2, 0.5},
                                                              {"game/close_door", 0.2, 0.5},
                                                              {"delete", 0.2, 0.6},
                                                              {"camera", 0.2, 0.6},
                                                              {"cut_ok", 0.3, 0.7},
                                                              {"drawing_move", 2.9, 3.1},
                                                              {"game/drag", 0.1, 1},
                                                              {"game/cap_animal_hit", 0.1, 1}}) {
    const Heard heard = listen(name);
    EXPECT_GE(heard.seconds, least) << name;
    EXPECT_LE(heard.seconds, most) << name;
    EXPECT_GT(heard.peak, 0.05f) << name;
    EXPECT_LT(heard.peak, 0.99f) << name;
  }
}

TEST(Sounds, MusicLoopsWithoutAClick) {
  for (auto name : {"bg", "game/fight"}) {
    const Heard heard = listen(name);
    ASSERT_FALSE(heard.first.empty()) << name;
    float step = 0;  // the largest between neighbours near the seam
    for (size_t i = 1; i < heard.first.size(); i++)
      step = std::max(
          {step, std::fabs(heard.first[i] - heard.first[i - 1]), std::fabs(heard.last[i] - heard.last[i - 1])});
    EXPECT_LE(std::fabs(heard.first.front() - heard.last.back()), 2 * step + 0.002f) << name;
  }
}

TEST(Sounds, BeatsRiseWithinTheirSong) {
  for (auto name : {"m1", "m3", "m5", "m9"}) {
    std::ifstream file("assets/tempo/" + std::string(name) + ".json");
    const auto beats = nlohmann::json::parse(file, nullptr, false);
    ASSERT_TRUE(beats.is_array()) << name;
    const double end = listen("game/" + std::string(name)).seconds * 1000;
    double last = 2900;  // nobody can be ready for a beat before
    for (auto& beat : beats) {
      EXPECT_GT(beat["time"], last) << name;
      EXPECT_GE(beat["mlen"], 500) << name;
      EXPECT_LE(beat["mlen"], 1500) << name;
      last = beat["time"];
    }
    EXPECT_LT(last, end) << name;
    EXPECT_GT(last, end - 8000) << name;
  }
}

}  // namespace sounds_test
