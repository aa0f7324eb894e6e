#include "levels/nodes/bezier.hpp"

#include "engine/run.hpp"
#include "levels/nodes/fixture.hpp"
#include "lib/math/bezier.hpp"

namespace levels {
namespace {

using engine::Point;
using Polyline = std::vector<Point>;

/// Returns the corners of a curve from its start to its end, both included.
Polyline sampleCurve(const QMDictionary& curve, bool isLine) {
  constexpr int MAX_STEPS = 25;
  const Point start = curve.pointForKey("StartPoint"), end = curve.pointForKey("EndPoint");
  if (isLine) return {start, end};
  const Point first = curve.pointForKey("StartControlPoint"), second = curve.pointForKey("EndControlPoint");
  Polyline points = lib::sampleCurve({start, first, second, end}, MAX_STEPS);
  points.push_back(end);
  return points;
}

Polyline pathAlong(const std::vector<Polyline>& curves, bool isLine) {
  Polyline path;
  for (const Polyline& curve : curves) path.insert(path.end(), curve.begin(), curve.end() - 1);
  if (isLine && !curves.empty()) path.push_back(curves.back().back());
  return path;
}

void addCurveBody(engine::DisplayObject& object, const QMDictionary& info, const std::vector<Polyline>& curves) {
  const auto kind = readBodyKind(info);
  if (!kind) return;
  engine::BodyElement material = readMaterial(info);
  material.sensor = info.boolForKey("IsSensor");
  std::vector<engine::BodyElement> elements;
  if (const QMArray tiles = info.arrayForKey("TileVertices"); tiles.count() > 0) {
    for (int i = 0; i < tiles.count(); ++i)
      if (const auto tile = tiles.arrayAtIndex(i)) appendPolygon(elements, material, tile->points());
  } else {
    for (const Polyline& curve : curves)
      for (size_t i = 1; i < curve.size(); ++i) appendPolygon(elements, material, {curve[i - 1], curve[i]});
  }
  if (elements.empty()) return;
  if (const auto body = engine::run().physics->addBody(object, *kind, elements))
    body->setFixedRotation(info.boolForKey("FixedRot"));
}

}  // namespace

std::shared_ptr<engine::Group> QMBezier::bezierWithDictionary(const QMDictionary& info) {
  const auto texture = info.dictForKey("TextureProperties").value_or(QMDictionary());
  const auto group = std::make_shared<engine::Group>();
  group->setVisible(false);
  QMNode& node = makeNode(*group, NodeType::bezier, texture.stringForKey("UniqueName"), info);
  node.qmTag = texture.intForKey("Tag");
  node.qmZOrder = texture.intForKey("ZOrder");

  const bool isLine = texture.boolForKey("IsSimpleLine");
  std::vector<Polyline> curves;
  for (const auto& curve : texture.arrayForKey("Curves").dictionaries()) curves.push_back(sampleCurve(curve, isLine));
  group->data<QMBezier>().qmPathPoints = texture.boolForKey("IsPath") ? pathAlong(curves, isLine) : Polyline();
  if (const auto physics = info.dictForKey("PhysicsProperties")) addCurveBody(*group, *physics, curves);
  return group;
}

}  // namespace levels
