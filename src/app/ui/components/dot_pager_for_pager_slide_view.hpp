#pragma once
// One dot for each page of a paged grid. A tap on a dot asks for its page.

#include <string>

#include "engine/display/object.hpp"
#include "lib/system/callback.hpp"

namespace app {

class DotPager : public engine::Group {
 public:
  /// From one dot to the next. The middle of the row lies half of it to the right of the origin.
  static constexpr double spacing = 80;

  const char* kind() const override { return "dots"; }
  void render(int currentPageNo, int totalPageNum);

  lib::Callback<int> onSelectPage;
  std::string dotTopImage = "assets/psd/select/images/dian1.png";  // of the current page
  std::string dotBottomImage = "assets/psd/select/images/dian2.png";

 protected:
  void onRemove() override { onSelectPage = {}; }
};

}  // namespace app
