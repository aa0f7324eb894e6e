#pragma once
// The named parts of a sprite's body: a box, a circle or some polygons, with their material.

#include <string>
#include <vector>

#include "engine/physics/physics.hpp"
#include "levels/documents/property_list.hpp"

namespace levels {

struct QMFixture {
  /// `scale` is the sprite's, negative where it is mirrored. `firstElement` is the number that the fixture's first
  /// element gets in the body.
  QMFixture(const QMDictionary& info, engine::Point scale, int firstElement);

  /// Returns whether an element of the body, counted from 1, belongs to this fixture.
  bool holds(int element) const { return element >= firstElement && element - firstElement < std::ssize(fixtureShape); }

  std::string qmFixtureName;
  int qmFixtureID;
  int firstElement;
  /// The fixture's elements in the sprite's coordinates, scaled. Shapes without extent are left out.
  std::vector<engine::BodyElement> fixtureShape;
};

/// Reads the material and the collision filter that fixtures, curves and level boundaries describe alike.
engine::BodyElement readMaterial(const QMDictionary&);
/// Returns elements of the given material for a list of outlines, each a list of points with y upwards.
std::vector<engine::BodyElement> qm_polygonPointsFromStrings(const QMArray& outlines, engine::Point scale,
                                                             const engine::BodyElement& material);
/// Reads the entry "Type" of a body's description. Returns nothing when that asks for no body.
std::optional<engine::BodyKind> readBodyKind(const QMDictionary&);
/// Appends a polygon of the given material. A concave one is cut into triangles, since the physics would fill its
/// dents.
void appendPolygon(std::vector<engine::BodyElement>&, engine::BodyElement material, std::vector<engine::Point> outline);
/// Returns an element of the given material in the shape of an ellipse, with a corner every `intensity` radians,
/// counterclockwise from its right end.
engine::BodyElement newEllipse(engine::Point centre, engine::Size, engine::BodyElement material = {},
                               double intensity = 0.5);

}  // namespace levels
