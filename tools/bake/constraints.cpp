#include "constraints.hpp"

#include <algorithm>
#include <cmath>
#include <set>
#include <sstream>
#include <stdexcept>

#include "text.hpp"

namespace bake {
namespace {

using Piece = Characters::Piece;

/// What a line is called in the skeleton's document, and the values that it can have.
struct Kind {
  std::string type;
  std::set<std::string> values;
};
const std::map<std::string, Kind> kinds = {{"reach", {"ik", {"bend"}}},
                                           {"follow", {"transform", {"rotate", "translate"}}},
                                           {"along", {"path", {"rotate", "position"}}}};

Piece& find(std::vector<Piece>& pieces, const std::string& name) {
  const auto piece = std::ranges::find(pieces, name, &Piece::name);
  if (piece == pieces.end()) throw std::runtime_error("there is no piece " + name);
  if (!piece->hasPivot && piece->line.empty()) throw std::runtime_error(name + " has no data-pivot");
  return *piece;
}

/// Returns the two pieces that a hand hangs on.
std::vector<Piece*> armOf(const Piece& hand, std::vector<Piece>& pieces) {
  if (hand.parent == "root" || find(pieces, hand.parent).parent == "root")
    throw std::runtime_error(hand.name + " must hang on a forearm, and that on an arm");
  Piece& forearm = find(pieces, hand.parent);
  if (hand.jointY != forearm.jointY || hand.jointX <= forearm.jointX)
    throw std::runtime_error("the pivot of " + hand.name + " must lie straight to the right of that of " +
                             forearm.name);
  forearm.length = hand.jointX - forearm.jointX;
  return {&find(pieces, forearm.parent), &forearm};
}

/// Makes each piece as long as it is far from the next one, so that they keep this distance.
void queueUp(const std::vector<Piece*>& pieces) {
  for (size_t i = 1; i < pieces.size(); ++i) {
    Piece &last = *pieces[i - 1], &next = *pieces[i];
    last.length = next.length = std::hypot(next.jointX - last.jointX, next.jointY - last.jointY);
  }
}

}  // namespace

bool isConstraint(const Line& line) { return kinds.contains(line.words[0]); }

nlohmann::ordered_json constraintOf(const Line& line, std::vector<Piece>& pieces) {
  const auto& [type, values] = kinds.at(line.words[0]);
  const Piece& target = find(pieces, line.word(3));
  std::vector<Piece*> moved;
  for (const std::string& name : piecesOf(line.word(2), ',')) moved.push_back(&find(pieces, name));
  if (type == "ik") moved = armOf(*moved[0], pieces);
  if (type == "path") {
    if (target.line.empty()) throw std::runtime_error(target.name + " is no line");
    queueUp(moved);
  }
  nlohmann::ordered_json constraint{{"type", type}, {"target", target.name}};
  if (type == "path") constraint["name"] = moved[0]->name;  // a motion of the first piece moves them all
  for (const Piece* piece : moved) constraint["bones"].push_back(piece->name);
  for (const auto& [name, value] : line.values) {
    if (!values.contains(name)) throw std::runtime_error(name + " has no meaning here");
    constraint[name] = numberOf(value);
  }
  if (type == "transform") {
    // What follows keeps its own size, so that a motion can hide it. If it turns, it is mirrored with the target too.
    constraint["scale"] = 0;
    constraint["shear"] = constraint.value("rotate", 1.) == 0 ? 0 : 1;
  }
  return constraint;
}

std::vector<double> curvesOf(const pugi::xml_node& path) {
  std::string text = path.attribute("d").as_string();
  std::ranges::replace(text, ',', ' ');
  const bool closed = text.ends_with('z') || text.ends_with('Z');
  if (closed) text.pop_back();
  std::istringstream in(text);
  char move = 0, curves = 0;
  double x = 0, y = 0;
  in >> move >> x >> y >> curves;
  std::vector<double> points{x, -y};
  for (double right, down; in >> right >> down;) {
    points.insert(points.end(), {rounded(x + right), rounded(-y - down)});
    if (points.size() % 6 == 2) std::tie(x, y) = std::pair(x + right, y + down);
  }
  if (std::toupper(move) != 'M' || curves != 'c' || !in.eof() || points.size() % 6 != 2)
    throw std::runtime_error(std::string("the path ") + path.attribute("id").as_string() +
                             " must have the form \"M x y c\" and then six numbers for each curve");
  if (closed)  // it goes straight back to where it began
    points.insert(points.end(), {points.end()[-2], points.end()[-1], points[0], points[1], points[0], points[1]});
  return points;
}

}  // namespace bake
