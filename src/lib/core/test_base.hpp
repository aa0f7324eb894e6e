#pragma once
// The base of a developer's tool inside the app: a layer with timers and tweens of its own. Put it on the stage, where
// it lies above the current screen and outlasts it. Removing it cancels whatever it has pending.
//
//   run().stage->add<TestExportCharacter>();

#include <iostream>
#include <string>

#include "engine/display/object.hpp"
#include "lib/context.hpp"
#include "lib/core/debug_time.hpp"
#include "lib/text/split.hpp"

namespace lib {

class TestBase : public Context, public engine::Group {
 public:
  /// Returns the path of one of the tools' own assets.
  static std::string res(const std::string& filepath) { return "assets/test/" + filepath; }

  /// Prints a line such as "[Title]1, true, a", in every build.
  template <class... Values>
  void log(const Values&... values) const {
    const char* separator = "";
    std::cout << "[" << title << "]" << std::boolalpha;
    ((std::cout << std::exchange(separator, ", ") << printed(values)), ...);
    std::cout << std::noboolalpha << std::endl;
  }

  const std::string title;
  DebugTime debugTime;

 private:
  template <class Value>
  static decltype(auto) printed(const Value& value) {
    if constexpr (std::is_floating_point_v<Value>)
      return numberText(value);
    else
      return (value);
  }

 protected:
  /// Prints a banner with the title, which is the name of the derived class.
  explicit TestBase(std::string className) : title(std::move(className)) {
    const std::string rule(19, '-');
    std::cout << rule << " " << title << " " << rule << std::endl;
  }
  void onRemove() override { end(); }
};

}  // namespace lib
