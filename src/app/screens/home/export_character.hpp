#pragma once
// The export tool, which the home screen offers in test mode. It writes every piece of a chosen work, and every
// painting on them, as a PNG file below the folder "test" in the work's folder.
//
// The file "INCOMPLETE" lies in that folder until the last picture is written. It stays if one could not be; each such
// file is logged, and the screen tells how many there were.

#include "app/popups/dancer_gallery_manager.hpp"
#include "app/screens/home/export_pictures.hpp"
#include "lib/core/test_base.hpp"

namespace app {

class TestExportCharacter : public lib::TestBase {
 public:
  /// Adds the faint button that opens the tool, at the left edge of the screen.
  static void addButton(engine::Group& view);
  /// Puts the tool on the stage, unless it is open already.
  static void open();

  TestExportCharacter() : TestBase("TestExportCharacter") {}

 private:
  void init();
  void exportWork(const Work&);
  void showLine(const std::string& text, const char* lineName, double belowTop);

  std::shared_ptr<DancerGalleryManager> picker_;
};

}  // namespace app
