#pragma once
// What the course list and the gallery have in common: a sky, pages of coloured cards on it, and round buttons in the
// top corners. Lengths are in content units.

#include <string>

#include "app/controls/thumbnails.hpp"
#include "app/screens/my_scene.hpp"
#include "lib/controls/image_button.hpp"
#include "lib/controls/pager_slide_view.hpp"

namespace app {
namespace card_list {

/// Returns the path of one of the course list's pictures. Sky and cards are among them.
std::string image(const std::string& file);

/// Returns the size of a whole card, and that of the coloured field inside its frame.
engine::Size cardSize();
engine::Size fieldSize();
/// Returns the colour of a card by its place on a page of up to four, or of more, cards.
engine::Color colorOf(int cellId, int cellsPerPage);
/// Returns how many rows, and how many columns, of cards suit the screen: 2 or 3.
int rowsThatFit();
int columnsThatFit();
/// Returns the colour of the page number below the child's works, which the layout "gallery" sets.
engine::Color pageNumberColor();

/// Writes a text for testers in red across the card's bottom edge, and returns it.
std::shared_ptr<engine::Text> addTestLabel(engine::Group& card, const std::string& text, double fontSize);

/// Returns the options of a round button whose press plays the owner's tap sound.
lib::ButtonOptions roundButton(lib::Context& owner, const std::string& image,
                               lib::Callback<lib::ImageButton&> onRelease);
/// Puts a round button into the row along the top edge. Place 1 is the left corner, -1 the right one, -2 the place
/// beside that.
void placeAtTop(engine::DisplayObject& button, int place);

}  // namespace card_list

/// The base of both screens. They open on the page where they were left, whatever their parameters say.
class CardListScene : public MyScene {
 protected:
  /// Call it from `onCreate`. It starts the music, makes this the screen that editor and games return to, and builds
  /// the sky and a grid named "grid" that fills the screen. The options give its rows, columns, number of cards and
  /// margins. It opens on the page that `pageVariable`, one of the scene variables, holds.
  void showCards(lib::PagerOptions, int& pageVariable);
  /// Returns the card of a cell. The last page is filled up with cells whose ids lie beyond the number of cards.
  virtual std::shared_ptr<lib::ImageButton> newCard(int cellId) = 0;
  /// Adds what tells the page, at a place below the cards.
  virtual void addPager(engine::Point place) = 0;

  /// Returns a frame with a field in the colour of the cell's position on its page. A press plays the tap sound, and a
  /// finger that wanders off turns the page. Without `onRelease` it takes no touches.
  std::shared_ptr<lib::ImageButton> newEmptyCard(int cellId, const lib::Callback<lib::ImageButton&>& onRelease = {});
  /// Lets a card slide to another cell in `time` ms, taking on that cell's colour on the way.
  void slideCard(lib::ImageButton& card, const lib::PagerSlideViewCell& to, double time);

  /// Adds a round button at a place of `card_list::placeAtTop`.
  void addTopButton(const char* name, const std::string& image, int place, lib::Callback<lib::ImageButton&> onRelease);
  /// Adds the button "back", which leads to the home screen.
  void addBackButton(const std::string& image);
  /// Lets the tapped control pop, and then changes to another screen.
  void popAndLeave(engine::DisplayObject& tapped, const SceneInfo&);
  /// Stores the current page for the next visit.
  void rememberPage() { cards_->pageVariable = grid().getCurrentPageNo(); }

  lib::PagerSlideView& grid() const { return *cards_->grid; }
  Thumbnails& thumbnails() const { return cards_->thumbnails; }

 private:
  void addBackground();
  void addGrid(lib::PagerOptions);

  struct Cards {
    explicit Cards(int& pageVariable) : pageVariable(pageVariable) {}
    int& pageVariable;
    Thumbnails thumbnails;
    std::shared_ptr<lib::PagerSlideView> grid;
  };
  PerVisit<Cards> cards_{*this};
};

}  // namespace app
