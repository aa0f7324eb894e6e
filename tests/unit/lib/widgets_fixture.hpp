#pragma once
// An empty stage for buttons and other controls, which note what they tell.

#include <memory>
#include <string>
#include <vector>

#include "app_fixture.hpp"
#include "lib/context.hpp"
#include "lib/controls/image_button.hpp"

struct Widgets : AppFixture {
  static constexpr engine::Point here{700, 900};
  static constexpr auto dot = "assets/psd/select/images/dian1.png";

  auto note(std::string word) {
    return [this, word] { heard.push_back(word); };
  }
  template <class T>
  std::shared_ptr<T> put(std::shared_ptr<T> object, engine::Point at = here) {
    run.stage->insert(object);
    object->setPosition(at);
    return object;
  }
  std::shared_ptr<lib::ImageButton> button(lib::ButtonOptions options = {}) {
    options.image = dot;
    options.onEvent = [this](lib::ButtonEvent event) { phases.push_back(event.phase); };
    return put(lib::ui::newButton(options));
  }

  lib::Context owner;
  std::vector<std::string> heard;
  std::vector<lib::ButtonPhase> phases;
};
