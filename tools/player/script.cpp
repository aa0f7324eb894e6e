/*
 * Turns lines of text into touches, waits and checks on a running app. play and converse both hand
 * their lines to carryOut and close with end, but play stops at the first failure while converse
 * reports it and goes on. The app moves on only through frame, which waits and touches call, so a
 * script sets the pace. Fingers stay in fingers_ between commands, so one line can press and a
 * later one can move or lift.
 */
#include "script.hpp"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <fstream>
#include <stdexcept>
#include <thread>

#include "engine/device/device.hpp"
#include "engine/device/photo_picker.hpp"
#include "engine/display/object.hpp"
#include "engine/graphics/renderer.hpp"
#include "engine/net/http.hpp"
#include "engine/scene/scenes.hpp"
#include "engine/touch/touch.hpp"
#include "find.hpp"
#include "options.hpp"
#include "report.hpp"

namespace player {
namespace {

using engine::DisplayObject;
using engine::Point;

using Clock = std::chrono::steady_clock;
using Milliseconds = std::chrono::duration<double, std::milli>;

constexpr int ownFinger = -2;  // `tap` and `drag` use this one, and leave the others to the script
constexpr double frameTime = 1000 / engine::Run::framesPerSecond;

/// Returns the object of that path. Throws when it is not on the screen.
DisplayObject& need(engine::Run& run, const std::string& path) {
  if (DisplayObject* found = findVisible(*run.stage, path)) return *found;
  throw std::runtime_error("nothing on the screen has this name");
}

// Rounds up to whole frames. With frames of 20 ms, 40 ms gives 2 and 41 ms gives 3; the small
// subtraction keeps a quotient such as 2.0000000001 from becoming 3.
double framesOf(double milliseconds) { return std::ceil(milliseconds / frameTime - 1e-6); }

}  // namespace

Script::Script(engine::Run& run, std::ostream& out, bool checksStills)
    : run_(run), out_(out), checksStills_(checksStills) {
  // These errors arrive as events and not as exceptions, so the first is stored until carryOut or
  // end throws it.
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
    try {
      carryOut(line);
    } catch (const std::exception& e) {
      throw std::runtime_error(file + ", line " + std::to_string(number) + ": " + line + ": " + e.what());
    }
  }
  // Outside the try block, so an error from the closing frame carries no line number. After a
  // failed line this is not reached.
  end();
}

void Script::converse(std::istream& commands) {
  for (std::string line; std::getline(commands, line);) {
    std::string answer = "ok";
    try {
      if (!carryOut(line)) continue;
    } catch (const std::exception& e) {
      answer = std::string("failed: ") + e.what();
      // Keeps the answer to one line, as the other side counts on one per command.
      std::ranges::replace(answer, '\n', ' ');
    }
    // endl also flushes, so that a program waiting for the answer gets it before it sends the next
    // command.
    out_ << answer << std::endl;
  }
  end();
}

bool Script::carryOut(const std::string& line) {
  // Everything from the first # on is dropped: "tap 10 20 # menu" leaves three words. A path with
  // a # in it can therefore not be written.
  const auto words = wordsOf(line.substr(0, line.find('#')));
  if (words.empty()) return false;
  // These helpers do not check the index, and run only inside a command, after the number of
  // values has been compared.
  const auto number = [&](size_t i) { return readNumber(words[i]); };
  const auto point = [&](size_t i) { return Point{number(i), number(i + 1)}; };
  const auto middle = [&] { return boxOnScreen(need(run_, words[1])).centre(); };
  const auto finger = [&] { return int(number(1)); };
  struct Command {
    size_t values;
    std::function<void()> run;
  };
  // Built anew for each line, because the closures refer to this call's words.
  const std::map<std::string, Command> commands = {
      {"wait", {1, [&] { wait(number(1)); }}},
      {"until", {2, [&] { until(words[1], number(2)); }}},
      {"tap", {2, [&] { tap(point(1)); }}},
      {"tapon", {1, [&] { tap(middle()); }}},
      {"down", {3, [&] { down(finger(), point(2)); }}},
      {"move", {4, [&] { move(finger(), point(2), number(4)); }}},
      {"up", {1, [&] { up(finger()); }}},
      {"drag", {5, [&] { drag(point(1), point(3), number(5)); }}},
      {"dragfrom", {4, [&] { drag(middle(), point(2), number(4)); }}},
      {"shot", {1, [&] { shot(words[1]); }}},
      {"tree", {1, [&] { report(words[1], [&](auto& out) { writeTree(out, *run_.stage); }); }}},
      {"stats",
       {1, [&] { report(words[1], [&](auto& out) { writeStats(out, run_, std::exchange(frameTimes_, {})); }); }}},
      {"scene", {1, [&] { expectScene(words[1]); }}},
      {"see", {1, [&] { need(run_, words[1]); }}},
      {"at", {3, [&] { expectAt(words[1], point(2)); }}},
      {"gone", {1, [&] { expectGone(words[1]); }}},
      {"pick", {1, [&] { pick(words[1]); }}},
      {"suspend", {0, [&] { run_.suspend(); }}},
      {"resume", {0, [&] { run_.resume(); }}},
  };
  const auto command = commands.find(words[0]);
  if (command == commands.end()) throw std::runtime_error("there is no such command");
  // Must come before run, or a short line would read past the end of words.
  if (command->second.values != words.size() - 1)
    throw std::runtime_error("the command has " + std::to_string(command->second.values) + " values");
  command->second.run();
  throwUnhandledError();  // only now, so that a failed tap leaves no finger on the screen
  return true;
}

void Script::throwUnhandledError() {
  // The exchange empties error_, so that one error does not fail the next command too.
  if (!error_.empty()) throw std::runtime_error(std::exchange(error_, {}));
}

void Script::end() {
  run_.quit();
  // One more frame after quit, so that errors raised while the app closes are still noticed.
  frame();
  throwUnhandledError();
}

void Script::expectScene(const std::string& name) const {
  const engine::Scene* scene = run_.scenes->current();
  if (!scene || scene->name() != name) throw std::runtime_error("the scene is " + (scene ? scene->name() : "none"));
}

void Script::expectGone(const std::string& path) const {
  if (findVisible(*run_.stage, path)) throw std::runtime_error("it is on the screen");
}

void Script::expectAt(const std::string& path, Point point) const {
  const engine::Bounds box = boxOnScreen(need(run_, path));
  const auto text = [](double number) { return std::to_string(std::lround(number)); };
  // Any point inside the box passes; the middle appears only in the message, as a help to correct
  // the script.
  if (!box.contains(point))
    throw std::runtime_error("its middle is at " + text(box.centre().x) + " " + text(box.centre().y));
}

void Script::shot(const std::string& file) {
  if (!writeShot(file, run_)) throw std::runtime_error("the file can't be written");
}

void Script::report(const std::string& file, const std::function<void(std::ostream&)>& write) {
  if (file == "-") return write(out_);
  std::ofstream out(file);
  write(out);
  // Also catches a file that could not be opened, since its stream stays in the failed state.
  if (!out.flush()) throw std::runtime_error("the file can't be written");
}

void Script::frame() {
  const long drawings = run_.renderer->stageDrawings();
  const auto begin = Clock::now();
  run_.frame();
  frameTimes_.push_back(Milliseconds(Clock::now() - begin).count());
  // An unchanged count of drawings means that the run skipped this one as unneeded. Suspended and
  // finished runs are left out, as they need not draw.
  const bool still = drawings == run_.renderer->stageDrawings() && !run_.suspended() && !run_.over();
  // showsStage comes last, so the comparison is made only for still frames of a run that asks for
  // it.
  if (checksStills_ && still && !showsStage(run_)) throw std::runtime_error("a frame was not drawn that has changed");
}

void Script::wait(double milliseconds) {
  for (double frames = framesOf(milliseconds); frames > 0; --frames) frame();
}

void Script::until(const std::string& path, double realMilliseconds) {
  const auto deadline = Clock::now() + Milliseconds(realMilliseconds);
  // The object is looked for before the deadline is tested, so one already there passes even with
  // 0 ms. An app error ends the loop as well, and carryOut then throws it.
  while (error_.empty() && !findVisible(*run_.stage, path)) {
    if (Clock::now() > deadline) throw std::runtime_error("it has not come");
    // The app's clock must not run away from a server that it waits for.
    if (run_.http->count() > 0) std::this_thread::sleep_for(Milliseconds(frameTime));
    frame();
  }
}

void Script::pick(const std::string& file) {
  // Relative to the script's folder; under converse folder_ is empty, so the path is used as
  // given.
  run_.device->photoPicker->choose(folder_ / file);
  frame();
}

void Script::tap(Point p) {
  const auto& screen = run_.screen;
  // Points may be negative where the window begins before zero: with an origin of -40, x = -30
  // lies 10 inside. The test precedes down, so a refused tap presses nothing.
  const Point inWindow = p - screen.origin;
  if (inWindow.x < 0 || inWindow.y < 0 || inWindow.x > screen.visible.width || inWindow.y > screen.visible.height)
    throw std::runtime_error("it lies off the screen");
  down(ownFinger, p);
  // down has already run one frame, which counts toward the 60 ms. With frames of 20 ms the finger
  // rests for 1 + 2 frames.
  wait(60 - frameTime);
  up(ownFinger);
}

void Script::drag(Point from, Point to, double milliseconds) {
  down(ownFinger, from);
  move(ownFinger, to, milliseconds);
  up(ownFinger);
}

Point& Script::place(int finger) {
  const auto place = fingers_.find(finger);
  if (place == fingers_.end()) throw std::runtime_error("this finger is not down");
  return place->second;
}

void Script::down(int finger, Point p) {
  // emplace leaves an existing entry alone, so a second press is refused before the app hears of
  // it.
  if (!fingers_.emplace(finger, p).second) throw std::runtime_error("this finger is down already");
  run_.touches->finger(finger, engine::TouchPhase::began, p);
  frame();
}

void Script::move(int finger, Point to, double milliseconds) {
  const Point from = place(finger);
  // At least one frame, so that a move of 0 ms still arrives.
  const int frames = std::max(1.0, framesOf(milliseconds));
  for (int i = 1; i <= frames; ++i) {
    // Four frames from 0 to 100 give 25, 50, 75 and then the target itself, free of rounding. The
    // place is stored at each step, so up lifts the finger where it really is.
    place(finger) = i < frames ? from + (to - from) * (double(i) / frames) : to;
    run_.touches->finger(finger, engine::TouchPhase::moved, place(finger));
    frame();
  }
}

void Script::up(int finger) {
  run_.touches->finger(finger, engine::TouchPhase::ended, place(finger));
  // Follows the lookup in place, which needs the entry, and precedes frame, so the finger is
  // forgotten even if that frame throws.
  fingers_.erase(finger);
  frame();
}

}  // namespace player
