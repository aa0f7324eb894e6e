#pragma once

#include <pugixml.hpp>

#include "characters.hpp"

namespace bake {

/// Tells whether a line begins with "reach", "follow" or "along". These let pieces of a skeleton find their place by
/// themselves, as the section "Pieces that reach, follow and crawl" of art/README.md tells.
bool isConstraint(const Line& line);

/// Returns what such a line adds to the skeleton's document, and gives the pieces the lengths that this needs.
nlohmann::ordered_json constraintOf(const Line& line, std::vector<Characters::Piece>& pieces);

/// Reads an SVG path of the form "M x y c dx dy ...", as drawing programs write curves; a "z" at its end closes it.
/// Returns x and y of its beginning and, for each curve, of two control points and its end. Unlike in the drawing, y
/// points up.
std::vector<double> curvesOf(const pugi::xml_node& path);

}  // namespace bake
