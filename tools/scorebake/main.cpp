// scorebake SOUND TOOL ASSETS: renders every tune and effect of the folder SOUND into ASSETS/audios and ASSETS/tempo.
// Rendered files are kept in a cache by the hash of what went into them, TOOL (this program's sources) included.
#include <fluidsynth.h>
#include <openssl/sha.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <set>
#include <thread>
#include <utility>

#include "band.hpp"
#include "effect.hpp"
#include "master.hpp"

namespace fs = std::filesystem;

namespace {

std::string readFile(const fs::path& file) {
  std::ifstream in(file, std::ios::binary);
  return {std::istreambuf_iterator<char>(in), {}};
}

// Keeps the first 16 of the 32 digest bytes, so a name has 32 hex digits. Each byte gives its high
// half first: 0xa7 splits into 10 and 7 and adds "a7".
std::string hash(const std::string& text) {
  unsigned char bytes[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const unsigned char*>(text.data()), text.size(), bytes);
  std::string hex;
  for (int i = 0; i < 16; i++)
    for (int half : {bytes[i] >> 4, bytes[i] & 15}) hex += "0123456789abcdef"[half];
  return hex;
}

// Others may read the file or write the same one meanwhile: it appears whole or not at all.
template <class Write>
void replaceFile(const fs::path& file, Write write) {
  fs::create_directories(file.parent_path());
  // The side file lies in the target's own folder because a rename can't cross file systems; the
  // process id keeps two running programs off each other's side file.
  const fs::path aside = file.string() + "." + std::to_string(getpid());
  write(aside);
  fs::rename(aside, file);
}

fs::path cacheFolder() {
  if (const char* folder = std::getenv("PAPER_FRIENDS_CACHE")) return fs::path(folder) / "sound";
  const char* home = std::getenv("HOME");
  return fs::path(home ? home : "/tmp") / ".cache/paper-friends/sound";
}

// Goes into each cache name, so a change to a source here, to the FluidSynth version or to the
// font's size makes everything render anew. The set sorts the paths, since a directory lists them
// in no fixed order and the hash depends on order.
std::string toolKey(const fs::path& tool) {
  std::set<fs::path> sources;
  for (auto& entry : fs::directory_iterator(tool)) sources.insert(entry.path());
  std::string all = fluid_version_str() + std::to_string(fs::file_size(findFont()));
  for (auto& source : sources) all += readFile(source);
  return hash(all);
}

void writeBeats(const Score& score, const fs::path& file) {
  std::ofstream out(file);
  const char* comma = "[\n";
  // The first beat takes the opening bracket and leaves the comma for those after it, so no comma
  // trails.
  for (auto& beat : score.beats)
    out << std::exchange(comma, ",\n") << "  {\"time\": " << beat.time << ", \"mlen\": " << beat.length << "}";
  out << "\n]\n";
}

struct Job {
  fs::path source, mp3, beats;  // beats: empty when the tune has none
  // render() adds .mp3 and, for a tune with beats, .json.
  fs::path cached;              // without its ending
};

void render(const Job& job) {
  const std::string text = readFile(job.source);
  Sound sound;
  bool music = false, rings = false;
  if (job.source.extension() == ".score") {
    const Score score = Score::parse(text);
    sound = perform(score, findFont());
    music = score.isMusic();
    // A looping tune keeps its full length; only one that ends is trimmed.
    rings = !score.loops;
    // Must come before the mp3: main() takes a cached mp3 as proof that the beats are there too.
    if (!job.beats.empty()) replaceFile(job.cached.string() + ".json", [&](auto& file) { writeBeats(score, file); });
  } else {
    sound = makeEffect(text);
  }
  master(sound, music);
  if (rings) trimEnd(sound, music);
  replaceFile(job.cached.string() + ".mp3", [&](auto& file) { writeMp3(sound, file); });
}

// An unchanged file is left alone and keeps its modification time. The copy goes through
// replaceFile because the cache may be on another file system.
void deliver(const fs::path& from, const fs::path& to) {
  if (fs::exists(to) && readFile(from) == readFile(to)) return;
  replaceFile(to, [&](auto& file) { fs::copy_file(from, file); });
}

}  // namespace

int main(int argc, char** argv) try {
  if (argc != 4) return std::cerr << "scorebake SOUND TOOL ASSETS\n", 2;
  const fs::path sources = argv[1], assets = argv[3], cache = cacheFolder();
  const std::string tool = toolKey(argv[2]);
  fluid_set_log_function(FLUID_WARN, nullptr, nullptr);
  fluid_set_log_function(FLUID_INFO, nullptr, nullptr);

  std::vector<Job> jobs;
  std::set<fs::path> known;
  for (auto& entry : fs::recursive_directory_iterator(sources)) {
    const fs::path source = entry.path(), name = fs::relative(source, sources).replace_extension();
    if (source.extension() != ".score" && source.extension() != ".effect") continue;
    const std::string text = readFile(source);
    // The name is not hashed, so a renamed source finds its old rendering. A source
    // town/rain.score goes to audios/town/rain.mp3, but its beats go to tempo/rain.json, without
    // the subfolder.
    Job job{source, assets / "audios" / (name.string() + ".mp3"), {}, cache / hash(tool + text)};
    if (text.find("\nbeats") != std::string::npos) job.beats = assets / "tempo" / (name.stem().string() + ".json");
    known.insert({job.mp3, job.beats});
    jobs.push_back(job);
  }
  // Largest sources first, as a long one started last would keep one thread busy while the others
  // idle.
  std::sort(jobs.begin(), jobs.end(),
            [](auto& a, auto& b) { return fs::file_size(a.source) > fs::file_size(b.source); });

  std::atomic<size_t> next = 0;
  std::atomic<bool> failed = false;
  auto work = [&] {
    // The shared counter hands each index to one thread. The try is the loop's body, so a failed
    // job is reported and the thread goes on to the next.
    for (size_t i; (i = next++) < jobs.size();) try {
        const Job& job = jobs[i];
        const std::string cached = job.cached.string();
        if (!fs::exists(cached + ".mp3")) render(job);
        deliver(cached + ".mp3", job.mp3);
        if (!job.beats.empty()) deliver(cached + ".json", job.beats);
      } catch (std::exception& e) {
        // Joined into one string first, so that messages of several threads don't mix within a
        // line.
        std::cerr << (jobs[i].source.string() + ": " + e.what() + "\n");
        failed = true;
      }
  };
  {
    // The jthreads join when this block ends, so failed is final when read below.
    // hardware_concurrency() may return 0, hence at least one.
    std::vector<std::jthread> threads;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); i++) threads.emplace_back(work);
  }
  // Leaves before the cleanup, so a failed run deletes no assets.
  if (failed) return 1;

  for (auto folder : {"audios", "tempo"}) {  // what has lost its source
    // Collected first, because removing files while iterating over their folder may upset the
    // iteration.
    std::vector<fs::path> files;
    if (fs::exists(assets / folder))
      for (auto& entry : fs::recursive_directory_iterator(assets / folder))
        if (auto kind = entry.path().extension(); (kind == ".mp3" || kind == ".json") && !known.count(entry.path()))
          files.push_back(entry.path());
    for (auto& file : files) fs::remove(file);
  }
} catch (std::exception& e) {
  return std::cerr << "scorebake: " << e.what() << "\n", 1;
}
