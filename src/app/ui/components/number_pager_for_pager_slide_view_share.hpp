#pragma once
// Where a paged grid stands, in figures: "2/5".

#include <string>

#include "engine/display/text.hpp"

namespace app {

class NumberPager : public engine::Group {
 public:
  void render(int currentPageNo, int totalPageNum, const std::string& between = "/") {
    text->setText(std::to_string(currentPageNo) + between + std::to_string(totalPageNum));
  }

  /// Screens give it their own size and colour.
  const std::shared_ptr<engine::Text> text = add<engine::Text>("hello", 0, 0, engine::Font::app, 65);
};

}  // namespace app
