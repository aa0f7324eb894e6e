#pragma once
// What the course list and the gallery have in common: a sky, pages of coloured cards on it, and round buttons in the
// top corners. Lengths are in content units.

#include <functional>
#include <string>

#include "lib/context.hpp"
#include "lib/ui/ui.hpp"
#include "lib/ui/views/pager_slide_view.hpp"

namespace app::card_list {

/// The folder of the pictures of sky and cards, with a closing slash.
constexpr const char* imageFolder = "assets/psd/select/images/";

/// Returns the size of a whole card, and that of the coloured field inside its frame.
engine::Size cardSize();
engine::Size fieldSize();
/// Returns how many rows, and how many columns, of cards suit the screen: 2 or 3.
int rowsThatFit();
int columnsThatFit();

/// Adds the sky and the meadow behind the cards.
void addBackground(engine::Group& view);
/// Adds a grid named "grid" that fills the screen and plays the owner's flip sound. Size, cell size and the blank cells
/// on the last page are set here; the options give the rest.
std::shared_ptr<lib::PagerSlideView> addGrid(lib::Context& owner, engine::Group& view, lib::PagerOptions);
/// Returns where dots or page number stand: between the last row of a rendered grid and the bottom of the screen.
engine::Point pagerPlace(const lib::PagerSlideView&);

/// Returns a frame with a field in the colour of the cell's position on its page. A press plays the owner's tap sound,
/// and a finger that wanders off turns the page. Without `onRelease` it takes no touches.
std::shared_ptr<lib::ImageButton> newCard(lib::Context& owner, const lib::PagerSlideView&, int cellId,
                                          std::function<void(lib::ImageButton&)> onRelease);
/// Writes a text for testers in red across the card's bottom edge, and returns it.
std::shared_ptr<engine::Text> addTestLabel(engine::Group& card, const std::string& text, double fontSize);

/// Returns the options of a round button whose press plays the owner's tap sound.
lib::ButtonOptions roundButton(lib::Context& owner, const std::string& image,
                               std::function<void(lib::ImageButton&)> onRelease);
/// Puts a round button into the row along the top edge. Place 1 is the left corner, -1 the right one, -2 the place
/// beside that.
void placeAtTop(engine::DisplayObject& button, int place);

/// Returns the page that a scene variable holds, limited to the grid's pages; 1 if it is not set.
int rememberedPage(const std::string& variable, const lib::PagerSlideView&);
/// Stores the grid's current page in a scene variable.
void rememberPage(const std::string& variable, const lib::PagerSlideView&);

}  // namespace app::card_list
