/*
 * Draws each snippet, scaled, on a surface of its own that covers only the canvas area near it,
 * then lays that sheet on the result so far.
 */
#include "collage.hpp"

#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "paper.hpp"

namespace bake {

Picture collage(const std::vector<Snippet>& snippets, int width, int height) {
  constexpr int margin = 24;  // room for the shadow
  Picture out(width, height);
  for (const Snippet& snippet : snippets) {
    const Surface image(cairo_image_surface_create_from_png(snippet.file.c_str()), cairo_surface_destroy);
    if (cairo_surface_status(image.get()) != CAIRO_STATUS_SUCCESS)
      throw std::runtime_error("cannot read " + snippet.file.string());
    const int fullWidth = cairo_image_surface_get_width(image.get()),
              fullHeight = cairo_image_surface_get_height(image.get());
    // Without `abs`, a mirrored snippet would get its edges swapped and be skipped below.
    const double halfWidth = fullWidth * std::abs(snippet.scaleX) / 2,
                 halfHeight = fullHeight * std::abs(snippet.scaleY) / 2;
    // 100 pixels at scale .5 around x = 40 span 15 to 65, with the margin -9 to 89, cut to 0 to
    // 89.
    const int left = std::max(0, int(snippet.x - halfWidth) - margin),
              top = std::max(0, int(snippet.y - halfHeight) - margin);
    const int right = std::min(width, int(snippet.x + halfWidth) + margin),
              bottom = std::min(height, int(snippet.y + halfHeight) + margin);
    if (right <= left || bottom <= top) continue;

    const Surface placed(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, right - left, bottom - top),
                         cairo_surface_destroy);
    const Pen pen(cairo_create(placed.get()), cairo_destroy);
    // Cairo applies these to the image in reverse: its middle goes to the origin, is scaled or
    // mirrored there, and only then moves to its place.
    cairo_translate(pen.get(), snippet.x - left, snippet.y - top);
    cairo_scale(pen.get(), snippet.scaleX, snippet.scaleY);
    cairo_set_source_surface(pen.get(), image.get(), -fullWidth / 2., -fullHeight / 2.);
    cairo_pattern_set_filter(cairo_get_source(pen.get()), CAIRO_FILTER_BEST);
    cairo_paint(pen.get());
    Picture sheet = fromSurface(placed.get());
    sheet.left = left;
    sheet.top = top;
    lay(out, sheet, {.lift = .7f}, 1, Shadow::onSheets);
  }
  return out;
}

}  // namespace bake
