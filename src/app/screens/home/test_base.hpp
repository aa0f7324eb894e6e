#pragma once
// The base of a developer's tool inside the app: a layer with timers and tweens of its own. Put it on the stage, where
// it lies above the current screen and outlasts it. Removing it cancels whatever it has pending.
//
//   run().stage->add<TestExportCharacter>();

#include <iostream>
#include <string>

#include "app/screens/home/debug_time.hpp"
#include "engine/display/object.hpp"
#include "lib/context.hpp"

namespace app {

class TestBase : public lib::Context, public engine::Group {
 public:
  /// Returns the path of one of the tools' own assets.
  static std::string res(const std::string& filepath) { return "assets/test/" + filepath; }

  /// Prints a line such as "[Title]1, true, a", in every build.
  template <class... Values>
  void log(const Values&... values) const {
    const char* separator = "";
    std::cout << "[" << title << "]" << std::boolalpha;
    ((std::cout << std::exchange(separator, ", ") << values), ...);
    std::cout << std::noboolalpha << std::endl;
  }

  const std::string title;
  DebugTime debugTime;

 protected:
  /// Prints a banner with the title, which is the name of the derived class.
  explicit TestBase(std::string className) : title(std::move(className)) {
    const std::string rule(19, '-');
    std::cout << rule << " " << title << " " << rule << std::endl;
  }
  void onRemove() override { end(); }
};

}  // namespace app
