#include "script.hpp"

#include <chrono>
#include <cmath>
#include <fstream>
#include <functional>
#include <sstream>
#include <stdexcept>

#include "engine/device/device.hpp"
#include "engine/device/photo_picker.hpp"
#include "engine/display/object.hpp"
#include "engine/scene/scenes.hpp"
#include "engine/touch/touch.hpp"
#include "find.hpp"
#include "options.hpp"
#include "report.hpp"

namespace player {
namespace {

using engine::DisplayObject;
using engine::Point;

constexpr int ownFinger = -2;  // of `tap` and `drag`

DisplayObject& need(engine::Run& run, const std::string& path) {
  if (DisplayObject* found = findVisible(*run.stage, path)) return *found;
  throw std::runtime_error("nothing visible has this name");
}

std::ofstream open(const std::string& file) {
  std::ofstream out(file);
  if (!out) throw std::runtime_error("the file can't be written");
  return out;
}

}  // namespace

Script::Script(engine::Run& run) : run_(run) {
  errors_ = run.events.listen<engine::UnhandledError>([this](engine::UnhandledError& e) {
    if (error_.empty()) error_ = e.message;
  });
}

void Script::play(const std::string& file) {
  std::ifstream script(file);
  if (!script) throw std::runtime_error(file + ": there is no such script");
  folder_ = std::filesystem::path(file).parent_path();
  std::string line;
  for (int number = 1; std::getline(script, line); ++number) {
    std::istringstream text(line.substr(0, line.find('#')));
    Words words;
    for (std::string word; text >> word;) words.push_back(word);
    if (words.empty()) continue;
    try {
      carryOut(words);
    } catch (const std::exception& e) {
      throw std::runtime_error(file + ", line " + std::to_string(number) + ": " + line + ": " + e.what());
    }
  }
  run_.quit();
  frame();
}

void Script::carryOut(const Words& words) {
  const auto number = [&](size_t i) { return readNumber(words[i]); };
  const auto point = [&](size_t i) { return Point{number(i), number(i + 1)}; };
  const auto finger = [&] { return int(number(1)); };
  struct Command {
    size_t values;
    std::function<void()> run;
  };
  const std::map<std::string, Command> commands = {
      {"wait", {1, [&] { wait(number(1)); }}},
      {"tap", {2, [&] { tap(point(1)); }}},
      {"tapon", {1, [&] { tap(need(run_, words[1]).contentBounds().centre()); }}},
      {"down", {3, [&] { down(finger(), point(2)); }}},
      {"move", {4, [&] { move(finger(), point(2), number(4)); }}},
      {"up", {1, [&] { up(finger()); }}},
      {"drag", {5, [&] { down(ownFinger, point(1)), move(ownFinger, point(3), number(5)), up(ownFinger); }}},
      {"shot",
       {1,
        [&] {
          if (!writeShot(words[1], run_)) throw std::runtime_error("the file can't be written");
        }}},
      {"tree",
       {1,
        [&] {
          auto out = open(words[1]);
          writeTree(out, *run_.stage);
        }}},
      {"stats",
       {1,
        [&] {
          auto out = open(words[1]);
          writeStats(out, run_, std::exchange(work_, {}));
        }}},
      {"scene",
       {1,
        [&] {
          const engine::Scene* scene = run_.scenes->current();
          if (!scene || scene->name() != words[1])
            throw std::runtime_error("the scene is " + (scene ? scene->name() : "none"));
        }}},
      {"see", {1, [&] { need(run_, words[1]); }}},
      {"gone",
       {1,
        [&] {
          if (findVisible(*run_.stage, words[1])) throw std::runtime_error("it is visible");
        }}},
      {"pick", {1, [&] { pick(words[1]); }}},
      {"suspend", {0, [&] { run_.suspend(); }}},
      {"resume", {0, [&] { run_.resume(); }}},
  };
  const auto command = commands.find(words[0]);
  if (command == commands.end()) throw std::runtime_error("there is no such command");
  if (command->second.values != words.size() - 1)
    throw std::runtime_error("the command has " + std::to_string(command->second.values) + " values");
  command->second.run();
  if (!error_.empty()) throw std::runtime_error(error_);
}

void Script::frame() {
  const auto begin = std::chrono::steady_clock::now();
  run_.frame();
  work_.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
  if (!error_.empty()) throw std::runtime_error(error_);
}

void Script::wait(double milliseconds) {
  const double frames = std::ceil(milliseconds * engine::Run::framesPerSecond / 1000 - 1e-6);
  for (int i = 0; i < frames; ++i) frame();
}

void Script::pick(const std::string& file) {
  run_.device->photoPicker->choose(folder_ / file);
  frame();
}

void Script::tap(Point p) {
  const auto& screen = run_.screen;
  const Point inWindow = p - screen.origin;
  if (inWindow.x < 0 || inWindow.y < 0 || inWindow.x > screen.visible.width || inWindow.y > screen.visible.height)
    throw std::runtime_error("it lies off the screen");
  down(ownFinger, p);
  wait(60 - 1000 / engine::Run::framesPerSecond);
  up(ownFinger);
}

Point& Script::place(int finger) {
  const auto place = fingers_.find(finger);
  if (place == fingers_.end()) throw std::runtime_error("this finger is not down");
  return place->second;
}

void Script::down(int finger, Point p) {
  if (!fingers_.emplace(finger, p).second) throw std::runtime_error("this finger is down already");
  run_.touches->finger(finger, engine::TouchPhase::began, p);
  frame();
}

void Script::move(int finger, Point to, double milliseconds) {
  const Point from = place(finger);
  const int frames = std::max(1.0, std::ceil(milliseconds * engine::Run::framesPerSecond / 1000 - 1e-6));
  for (int i = 1; i <= frames; ++i) {
    place(finger) = i < frames ? from + (to - from) * (double(i) / frames) : to;
    run_.touches->finger(finger, engine::TouchPhase::moved, place(finger));
    frame();
  }
}

void Script::up(int finger) {
  run_.touches->finger(finger, engine::TouchPhase::ended, place(finger));
  fingers_.erase(finger);
  frame();
}

}  // namespace player
