/*
 * Turns the command line into an `Options` value and holds the help text. `readOptions` is the way
 * in: it splits the arguments into words, and `read` looks each one up in a table of setters or
 * handles it as a plain flag. When a script is named, the words are read twice, around the options
 * in the script's own first line, so that the order of reading settles which value wins. Bad input
 * ends in a `std::runtime_error` whose text names the offending word or rule.
 */
#include "options.hpp"

#include <fstream>
#include <functional>
#include <iterator>
#include <map>
#include <sstream>
#include <stdexcept>
#include <vector>

#include "lib/text/split.hpp"

namespace player {

const char* const usage = R"(usage: ./run [OPTIONS]
  --play SCRIPT   play a script without a window, as fast as the machine can; it ends at the first failure
  --play -        the same from the standard input: each command is answered with "ok" or "failed: REASON"
  --draw          rasterise every frame of a script that has something new to show, to measure whole frames
  --check-stills  the same, and fail when one that was not drawn would have shown something new
  --scene NAME    begin with another scene; without a name it lists all of them
  --size WxH      pixels of the window (768x1024)
  --inset N       pixels at the top that a notch takes
  --seed N        of the random generator (a script has 1)
  --data DIR      the documents directory, made if missing
  --simulator     be a developer's device: test aids are on

A script has one command a line; # begins a comment, and #! in the first line options of its own. Coordinates are
content units, 1536 by 2048. NAME is an object's name, or OUTER/NAME; only what is visible and on the screen counts.
  wait MS                  play on for that long by the app's clock
  until NAME MS            play on until the object is seen; fails after that much real time
  see NAME, gone NAME      fail unless the object is seen, or is not
  at NAME X Y              fail unless the object's box holds this point
  scene NAME               fail unless this is the present scene
  tap X Y                  tap a point
  tapon NAME               tap the middle of what is seen of the object
  drag X1 Y1 X2 Y2 MS      drag from point to point
  dragfrom NAME X Y MS     drag from the middle of what is seen of the object
  down ID X Y, move ID X Y MS, up ID
                           one of several fingers
  pick FILE                answers the open photo picker (from the script's folder); no photo is a cancel
  suspend, resume          go to the background and come back
  shot FILE                write a picture of the window
  tree FILE                write all objects with their boxes, texts and files; - is the standard output
  stats FILE               write counts of what is alive, and frame times; - is the standard output
)";

double readNumber(std::string_view text) {
  if (const auto number = lib::toNumber(text)) return *number;
  throw std::runtime_error("\"" + std::string(text) + "\" is no number");
}

// The iterators read with `>>`, so a run of blanks separates only once and a blank line gives no
// words. There is no quoting: a value with a space in it falls into two words.
std::vector<std::string> wordsOf(const std::string& line) {
  std::istringstream text(line);
  return {std::istream_iterator<std::string>(text), {}};
}

namespace {

using Words = std::vector<std::string>;

/// Returns the options in a script's first line, such as "#! --scene toolkit --inset 40".
Words optionsOf(const std::string& script) {
  std::ifstream file(script);
  std::string line;
  // A file that can't be opened fails here too and simply yields no options; this function reports
  // no error for it.
  if (!std::getline(file, line) || !line.starts_with("#!")) return {};
  // Dropping just the two characters makes the blank after "#!" optional.
  return wordsOf(line.substr(2));
}

void readSize(const std::string& text, engine::RunOptions& run) {
  // Cuts at the first "x": "768x1024" gives 768 and 1024, while "7x8x9" leaves "8x9", which
  // `readNumber` refuses.
  const size_t cross = text.find('x');
  if (cross == text.npos) throw std::runtime_error("a size is written like 768x1024");
  const double width = readNumber(text.substr(0, cross)), height = readNumber(text.substr(cross + 1));
  constexpr double most = 8192;
  // Has to come before the casts, as a double beyond the range of int has no defined conversion. A
  // fraction is cut off afterwards: 768.9 becomes 768, but 0.5 is refused here.
  if (width < 1 || height < 1 || width > most || height > most) throw std::runtime_error("no window has this size");
  run.width = int(width);
  run.height = int(height);
}

// Only assigns what the words mention, so calls for the same `options` build on each other and the
// last value of an option wins. The flags can only be switched on; a later word can't take back a
// `--draw`.
void read(const Words& words, Options& options) {
  const std::map<std::string, std::function<void(const std::string&)>> known = {
      {"--play", [&](auto& value) { options.script = value; }},
      {"--scene", [&](auto& value) { options.scene = value; }},
      {"--data", [&](auto& value) { options.run.documents = value; }},
      {"--inset", [&](auto& value) { options.run.topInset = readNumber(value); }},
      {"--seed", [&](auto& value) { options.run.seed = unsigned(readNumber(value)); }},
      {"--size", [&](auto& value) { readSize(value, options.run); }},
  };
  for (size_t i = 0; i < words.size(); ++i) {
    if (words[i] == "--simulator") {
      options.run.simulator = true;
      continue;
    }
    if (words[i] == "--draw") {
      options.run.drawsUnseenFrames = true;
      continue;
    }
    if (words[i] == "--check-stills") {
      // Sets both, because the check includes all that `--draw` does.
      options.run.drawsUnseenFrames = options.checksStills = true;
      continue;
    }
    // Asks for the list only as the very last word. Before another word it falls through to the
    // table and takes that word as its value, even one that begins with dashes.
    if (words[i] == "--scene" && i + 1 == words.size()) {
      options.listsScenes = true;
      continue;
    }
    const auto option = known.find(words[i]);
    if (option == known.end()) throw std::runtime_error("there is no option " + words[i]);
    // Steps on to the value, so the loop doesn't read it as an option.
    if (++i == words.size()) throw std::runtime_error(option->first + " needs a value");
    option->second(words[i]);
  }
}

}  // namespace

Options readOptions(int count, char** arguments) {
  // Leaves out the program's name, so `count` must be at least 1.
  const Words words(arguments + 1, arguments + count);
  Options options;
  // This first pass shows whether there is a script, and which one. Without one its result is
  // final.
  read(words, options);
  if (options.script.empty()) return options;
  // Starts afresh, since the script's options must rank below the command line. With "#! --inset
  // 40" in the script and `--inset 0` on the command line, the inset becomes 40 and then 0. The
  // seed stays 1 unless one of the two sets it.
  Options played;
  played.run.windowless = true;
  played.run.seed = 1;  // a script plays the same way every time
  // Standard input is not looked at here, so "#!" options work only in a script file.
  if (options.script != "-") read(optionsOf(options.script), played);
  read(words, played);  // again, so that the command line overrides the script's own options
  return played;
}

}  // namespace player
