#pragma once
// Points, boxes, colours and transforms. Lengths are in content units, y points down, and angles are degrees clockwise.

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace engine {

constexpr double toRadians(double degrees) { return degrees * (std::numbers::pi / 180); }
constexpr double toDegrees(double radians) { return radians * (180 / std::numbers::pi); }

struct Point {
  double x = 0, y = 0;
  friend bool operator==(const Point&, const Point&) = default;
  friend Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y}; }
  friend Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
  friend Point operator*(Point a, double k) { return {a.x * k, a.y * k}; }
};

struct Size {
  double width = 0, height = 0;
  friend bool operator==(const Size&, const Size&) = default;
};

/// An axis-aligned box that includes its edges. It is empty until a point is added, and an empty box has no centre.
struct Bounds {
  double xMin = std::numeric_limits<double>::infinity(), yMin = xMin, xMax = -xMin, yMax = -xMin;

  static Bounds around(Point centre, Size size) {
    return {centre.x - size.width / 2, centre.y - size.height / 2, centre.x + size.width / 2,
            centre.y + size.height / 2};
  }
  bool empty() const { return xMin > xMax; }
  double width() const { return empty() ? 0 : xMax - xMin; }
  double height() const { return empty() ? 0 : yMax - yMin; }
  Point centre() const { return {(xMin + xMax) / 2, (yMin + yMax) / 2}; }
  bool contains(Point p) const { return p.x >= xMin && p.x <= xMax && p.y >= yMin && p.y <= yMax; }
  /// These grow the box just enough to contain a point or another box.
  void add(Point p) { add(Bounds{p.x, p.y, p.x, p.y}); }
  void add(const Bounds& b) {
    xMin = std::min(xMin, b.xMin);
    yMin = std::min(yMin, b.yMin);
    xMax = std::max(xMax, b.xMax);
    yMax = std::max(yMax, b.yMax);
  }
  friend bool operator==(const Bounds&, const Bounds&) = default;
};

/// Red, green, blue and alpha from 0 to 1, not premultiplied. The default is opaque white.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  friend bool operator==(const Color&, const Color&) = default;
};

/// An affine transform: x' = a x + c y + tx and y' = b x + d y + ty. The default is the identity.
struct Matrix {
  double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;
  friend bool operator==(const Matrix&, const Matrix&) = default;

  Point apply(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  /// Tells whether it rotates or shears, so that an axis-aligned box is no longer axis-aligned. Quarter turns don't
  /// count.
  bool turned() const { return (b != 0 || c != 0) && (a != 0 || d != 0); }
  /// Returns the transform that applies `inner` first and then this one.
  Matrix operator*(const Matrix& inner) const {
    return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,        a * inner.c + c * inner.d,
            b * inner.c + d * inner.d, a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
  }
  /// Returns the inverse. A singular matrix has none, and returns one that maps every point to the origin.
  Matrix inverse() const {
    const double det = a * d - b * c;
    if (det == 0 || !std::isfinite(det)) return {0, 0, 0, 0, 0, 0};
    return {d / det, -b / det, -c / det, a / det, (c * ty - d * tx) / det, (b * tx - a * ty) / det};
  }
};

}  // namespace engine
