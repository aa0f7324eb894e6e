#pragma once
// A card in the online gallery's grid: a work's thumbnail, how often it was downloaded, and a dot once the child has
// downloaded or uploaded it.

#include <functional>
#include <optional>

#include "app/controls/thumbnails.hpp"
#include "lib/context.hpp"
#include "lib/controls/image_button.hpp"

namespace app {

class OnlineCard : public engine::Group {
 public:
  /// Returns the size of every card, in content units.
  static engine::Size size();

  /// Makes a blank card that takes no touches.
  OnlineCard();

  /// Makes it a button whose press plays the owner's tap sound. A tap counts only while a thumbnail shows.
  void enable(lib::Context& owner, std::function<void(OnlineCard&)> onTap);
  void disable();

  /// Shows a picture from the documents.
  void showOwnThumbnail(Thumbnails&, const std::string& path);
  /// Fades in a picture from the temporary directory, unless it is no PNG file or has more than 4 megapixels.
  void showFetchedThumbnail(Thumbnails&, const std::string& path);
  /// Shows a count above 0 on the bottom edge.
  void showDownloads(double count);
  void showDot();

  /// Returns the file of its thumbnail.
  const Thumbnails::File& file() const { return file_; }
  /// Returns the group that shrinks under a finger.
  engine::Group& face() const { return *button_->face; }

 private:
  void showThumbnail(Thumbnails&, Thumbnails::File, double margin);

  const std::shared_ptr<lib::ImageButton> button_;
  std::shared_ptr<engine::Group> tiedThumb_;  // holds the thumbnail once that is decoded
  Thumbnails::File file_;
};

}  // namespace app
