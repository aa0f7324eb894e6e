#include "options.hpp"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

namespace player {

const char* const usage = R"(usage: ./run [OPTIONS]
  --play SCRIPT   play a script without a window, as fast as the machine can
  --scene NAME    begin with another scene
  --size WxH      pixels of the window (768x1024)
  --inset N       pixels at the top that a notch takes
  --seed N        of the random generator
  --data DIR      the documents directory, made if missing
  --simulator     be a developer's device: test aids are on

A script has one command a line; # begins a comment. Coordinates are content units, 1536 by 2048.
  wait MS                  tap X Y                 tapon NAME, or NAME/CHILD
  down ID X Y              move ID X Y MS          up ID
  drag X1 Y1 X2 Y2 MS      suspend                 resume
  shot FILE                tree FILE               stats FILE
  scene NAME               see NAME                gone NAME
)";

double readNumber(std::string_view text) {
  double number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number))
    throw std::runtime_error("\"" + std::string(text) + "\" is no number");
  return number;
}

Options readOptions(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string option = arguments[i];
    if (option == "--simulator") {
      options.run.simulator = true;
      continue;
    }
    const auto is = [&](const char* name) { return option == name; };
    if (!is("--play") && !is("--scene") && !is("--size") && !is("--inset") && !is("--seed") && !is("--data"))
      throw std::runtime_error("there is no option " + option);
    if (++i == count) throw std::runtime_error(option + " needs a value");
    const std::string value = arguments[i];
    if (is("--play")) options.script = value, options.run.windowless = true;
    if (is("--scene")) options.scene = value;
    if (is("--data")) options.run.documents = value;
    if (is("--inset")) options.run.topInset = readNumber(value);
    if (is("--seed")) options.run.seed = unsigned(readNumber(value));
    if (is("--size")) {
      const size_t cross = std::min(value.find('x'), value.size() - 1);
      options.run.width = int(readNumber(value.substr(0, cross)));
      options.run.height = int(readNumber(value.substr(cross + 1)));
      if (options.run.width < 1 || options.run.height < 1) throw std::runtime_error("a window has at least one pixel");
    }
  }
  return options;
}

}  // namespace player
