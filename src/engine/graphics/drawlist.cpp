#include "engine/graphics/drawlist.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/graphics/pixels.hpp"
#include "engine/graphics/texture.hpp"

namespace engine {
namespace drawlist {

std::uint32_t pack(Color color, float alpha) {
  const float a = color.a * alpha, k = a * 255;
  const auto part = [](float v) { return static_cast<std::uint32_t>(v + 0.5f); };
  return part(color.r * k) | part(color.g * k) << 8 | part(color.b * k) << 16 | part(k) << 24;
}

/// `std::hypot` takes several times as long.
double length(double x, double y) { return std::sqrt(x * x + y * y); }

/// Returns how many corners make a circle look round. The radius is in pixels.
int cornersOfCircle(double radius) {
  return static_cast<int>(std::clamp(4 * std::ceil(std::sqrt(radius)), 16.0, 256.0));
}

/// Tells whether a picture makes smooth edges by itself, at any angle.
bool fadesOut(const Texture* paint) { return paint && paint->pixels().coverage().clearEdge; }

/// Shapes lie all over the memory, and waiting for each takes longer than placing it.
void prefetch(const Shape& shape) {
  for (size_t at = 0; at < sizeof(Rectangle); at += 64) __builtin_prefetch(reinterpret_cast<const char*>(&shape) + at);
}

}  // namespace drawlist

bool DrawList::follow(Group& stage, const Matrix& toPixels) {
  if (toPixels != toPixels_) rearranged_ = true;
  for (size_t i = 0; i < reordered_.size() && !rearranged_; ++i) rearranged_ = !inOrder(*reordered_[i]);
  for (size_t i = 0; i < touched_.size() && !rearranged_; ++i) {
    if (i + 4 < touched_.size()) drawlist::prefetch(*items_[touched_[i + 4]].shape);
    const size_t item = touched_[i];
    place(items_[item]);
    if (item + 1 < items_.size() && items_[item + 1].shape == items_[item].shape)
      place(items_[item + 1]);  // its stroke
  }
  if (rearranged_) {
    following_ = true;
    begin(toPixels);
    add(stage);
  }
  const bool changed = rearranged_ || !touched_.empty();
  reordered_.clear();
  touched_.clear();
  rearranged_ = false;
  return changed;
}

void DrawList::lay(std::span<DisplayObject* const> objects, const Matrix& toPixels) {
  begin(toPixels);
  for (DisplayObject* object : objects) add(*object);
}

/// Tells whether the children are still in the order of their items.
bool DrawList::inOrder(const Group& group) const {
  int last = -1;
  for (auto& child : group.children_) {
    if (child->item_ < 0) continue;
    if (child->item_ < last) return false;
    last = child->item_;
  }
  return true;
}

void DrawList::begin(const Matrix& toPixels) {
  toPixels_ = toPixels;
  pixelsPerUnit_ = std::hypot(toPixels.a, toPixels.b);
  vertices_.clear();
  parameters_.clear();
  indices_.clear();
  batches_.clear();
  clips_.clear();
  items_.clear();
  clip_ = -1;
}

void DrawList::add(DisplayObject& object) {
  const bool shown = object.visible_ && object.alpha_ > 0;
  if (following_) {
    object.drawList_ = this;
    object.item_ = shown ? static_cast<int>(items_.size()) : -1;
  }
  if (!object.isGroup_) {
    auto& shape = static_cast<Shape&>(object);
    const size_t before = items_.size();
    if (shown && shape.filled_) addItem(shape, false);
    if (shown && shape.strokeWidth_ > 0) addItem(shape, true);
    if (following_ && items_.size() == before) object.item_ = -1;
    return;
  }
  auto& group = static_cast<Group&>(object);
  if (!shown) {
    if (following_)
      for (auto& child : group.children_) child->leaveDrawList();
    return;
  }
  const int outer = clip_;
  if (group.clips_ || group.mask_ || group.form_) {
    clips_.push_back({&group, outer});
    clip_ = static_cast<int>(clips_.size()) - 1;
  }
  for (auto& child : group.children_) add(*child);
  clip_ = outer;
}

void DrawList::addItem(Shape& shape, bool stroke) {
  Item item{};
  item.shape = &shape;
  item.stroke = stroke;
  item.firstVertex = static_cast<std::uint32_t>(vertices_.size());
  const Matrix& view = shape.toContentMatrix();
  const EffectDefinition* effect = stroke ? nullptr : shape.effect_;
  if (shape.outline_ == Shape::Outline::patch) {
    item.paint = shape.patch(toPixels_ * view).texture;
    if (!item.paint) return;
  } else if (!stroke) {
    item.paint = shape.paints_[0].get();
  }
  const auto firstIndex = static_cast<std::uint32_t>(indices_.size());
  const bool fades = drawlist::fadesOut(item.paint);

  if (shape.outline_ == Shape::Outline::mesh) {
    if (stroke) return;
    item.soft = !effect && (!fades || static_cast<Mesh&>(shape).cutsPicture_);
    addMesh(item);
  } else if (shape.outline_ == Shape::Outline::circle) {
    const double scale = std::max(drawlist::length(view.a, view.b), drawlist::length(view.c, view.d));
    item.corners = drawlist::cornersOfCircle(std::abs(shape.width()) / 2 * scale * pixelsPerUnit_);
    item.soft = true;
    addRings(item);
  } else {
    item.corners = 4;
    item.soft = !fades && view.turned();
    item.cored = shape.outline_ == Shape::Outline::box && !item.soft && !stroke && isWorthCore(shape, item.paint, view);
    addRings(item);
  }
  item.vertexCount = static_cast<std::uint32_t>(vertices_.size()) - item.firstVertex;
  addBatches(item, firstIndex);
  if (effect && !effect->parameters.empty()) parameters_.resize(vertices_.size());

  items_.push_back(item);
  place(items_.back());
}

/// Gives the indices from `firstIndex` on to the last batch if that is drawn in the same way, and else to a new one.
void DrawList::addBatches(Item& item, std::uint32_t firstIndex) {
  const Shape& shape = *item.shape;
  Batch batch{.paints = {item.paint, item.stroke ? nullptr : shape.paints_[1].get()},
              .effect = item.stroke ? nullptr : shape.effect_,
              .blend = shape.blend_,
              .clip = clip_,
              .firstIndex = firstIndex};
  const auto isLike = [&](const Batch& other) {
    return std::ranges::equal(other.paints, batch.paints) && other.effect == batch.effect &&
           other.blend == batch.blend && other.clip == batch.clip;
  };
  if (item.cored) {
    constexpr std::uint32_t twoTriangles = 6;
    batches_.emplace_back(batch).indexCount = twoTriangles;
    batch.firstIndex += twoTriangles;
  }
  if (item.cored || batches_.empty() || !isLike(batches_.back())) batches_.push_back(batch);
  batches_.back().indexCount = static_cast<std::uint32_t>(indices_.size()) - batches_.back().firstIndex;
  item.batch = static_cast<int>(batches_.size()) - 1;
}

/// Adds rings of vertices, from the inside out. The innermost of a fill is filled, and each further one is joined to
/// the one before.
void DrawList::addRings(const Item& item) {
  const std::uint32_t first = item.firstVertex, n = item.corners;
  const std::uint32_t rings = (item.stroke ? 2 : 1) * (item.soft || item.cored ? 2 : 1);
  vertices_.resize(first + rings * n);
  if (!item.stroke)
    for (std::uint32_t i = 2; i < n; ++i) indices_.insert(indices_.end(), {first, first + i - 1, first + i});
  for (std::uint32_t ring = 1; ring < rings; ++ring) {
    const std::uint32_t inner = first + (ring - 1) * n, outer = inner + n;
    for (std::uint32_t i = 0; i < n; ++i) {
      const std::uint32_t next = (i + 1) % n;
      indices_.insert(indices_.end(), {inner + i, outer + i, outer + next, inner + i, outer + next, inner + next});
    }
  }
}

/// Adds the triangles of a mesh, and a rim around them for a smooth edge.
void DrawList::addMesh(const Item& item) {
  const auto& mesh = static_cast<const Mesh&>(*item.shape);
  const std::uint32_t first = item.firstVertex, outer = first + static_cast<std::uint32_t>(mesh.vertices_.size());
  for (auto index : mesh.indices_) indices_.push_back(first + index);
  vertices_.resize(outer);
  if (!item.soft) return;
  const Mesh::Rim& rim = mesh.rim();
  for (const auto& edge : rim.edges) {
    const std::uint32_t a = first + rim.vertices[edge.a], b = first + rim.vertices[edge.b];
    indices_.insert(indices_.end(), {a, b, outer + edge.b, a, outer + edge.b, outer + edge.a});
  }
  vertices_.resize(outer + rim.vertices.size());
}

/// Writes the vertices of an item as its shape stands now. If that needs another number of them, or another picture,
/// the whole list is built again.
void DrawList::place(Item& item) {
  item.touched = false;
  const Shape& shape = *item.shape;
  const Matrix& view = shape.toContentMatrix();  // brings the alpha up to date too
  const std::uint32_t color = drawlist::pack(item.stroke ? shape.strokeColor_ : shape.color_, shape.shownAlpha_);
  Batch& batch = batches_[item.batch];
  const bool translucent = color >> 24 != 255;
  if (item.soft || translucent || (item.paint && !item.paint->pixels().coverage().opaque)) batch.opaque = false;
  if (item.cored && translucent) batches_[item.batch - 1].opaque = false;
  if (batch.effect && !batch.effect->parameters.empty())
    std::fill_n(parameters_.begin() + item.firstVertex, item.vertexCount, shape.effectParameters_);
  if (shape.outline_ == Shape::Outline::mesh)
    placeMesh(item, view, color);
  else if (shape.outline_ == Shape::Outline::box && !item.soft && !item.stroke)
    placeBox(item, view, color);
  else
    placeRings(item, view, color);
}

/// Switches the batch to mipmaps when this many pixels are too few for the share of the paint that they show.
/// A canvas goes without them for longer, because its mipmaps are made anew after each stroke.
void DrawList::noteDensity(const Item& item, double pixels, double share) {
  const Pixels& paint = item.paint->pixels();
  const double least = paint.isCanvas() ? 0.4 : 0.49;  // pixels along a texel
  if (std::abs(pixels) >= least * least * std::abs(share) * paint.width() * paint.height()) return;
  batches_[item.batch].mipmaps = true;
  if (item.cored) batches_[item.batch - 1].mipmaps = true;
}

/// Places a rectangle without a rim. Nearly everything on a screen is one, so it has this quick way of its own.
void DrawList::placeBox(const Item& item, const Matrix& view, std::uint32_t color) {
  const auto& box = static_cast<const Rectangle&>(*item.shape);
  if (view.turned() && !drawlist::fadesOut(item.paint)) return rearrange();
  const double w = std::max(0.0, box.Rectangle::width()), h = std::max(0.0, box.Rectangle::height());
  Patch patch;
  if (item.paint) {
    box.fillPatch(patch);
    noteDensity(item, (view.a * view.d - view.b * view.c) * w * h * pixelsPerUnit_ * pixelsPerUnit_,
                (patch.u1 - patch.u0) * (patch.v1 - patch.v0));
  }
  const Point across{view.a * w / 2, view.b * w / 2}, down{view.c * h / 2, view.d * h / 2};
  const Point top = Point{view.tx, view.ty} - down, bottom = Point{view.tx, view.ty} + down;
  const auto corner = [&](Point p, float u, float v) { return Vertex{float(p.x), float(p.y), u, v, color}; };
  Vertex* vertex = &vertices_[item.firstVertex + item.vertexCount - 4];
  vertex[0] = corner(top - across, patch.u0, patch.v0);
  vertex[1] = corner(top + across, patch.u1, patch.v0);
  vertex[2] = corner(bottom + across, patch.u1, patch.v1);
  vertex[3] = corner(bottom - across, patch.u0, patch.v1);
  if (item.cored)
    placeCore(item, patch);
  else if (isWorthCore(box, item.paint, view))
    rearrange();  // it has grown
}

/// Tells whether to draw the core of a box's picture apart.
bool DrawList::isWorthCore(const Shape& box, const Texture* paint, const Matrix& view) const {
  constexpr double smallest = 256 * 256;  // the area of the whole picture on the screen, in pixels
  const double area = std::abs(view.a * view.d - view.b * view.c) * box.width() * box.height();
  return area * pixelsPerUnit_ * pixelsPerUnit_ >= smallest && paint && paint->wrap() == Wrap::clamp && !box.effect_ &&
         paint->pixels().coverage().core;
}

/// Places the inner ring of a box whose outer one is placed: around as much of the picture's core as the box shows.
void DrawList::placeCore(const Item& item, const Patch& patch) {
  const Bounds& core = *item.paint->pixels().coverage().core;
  const auto share = [](double at, float from, float to) {
    return from == to ? 0 : std::clamp(static_cast<float>(at - from) / (to - from), 0.f, 1.f);
  };
  const auto [left, right] = std::minmax({share(core.xMin, patch.u0, patch.u1), share(core.xMax, patch.u0, patch.u1)});
  const auto [top, bottom] = std::minmax({share(core.yMin, patch.v0, patch.v1), share(core.yMax, patch.v0, patch.v1)});
  Vertex* const inner = &vertices_[item.firstVertex];
  const Vertex &first = inner[4], &across = inner[5], &down = inner[7];
  const auto corner = [&](float s, float t) {
    return Vertex{std::lerp(first.x, across.x, s) + t * (down.x - first.x),
                  std::lerp(first.y, down.y, t) + s * (across.y - first.y), std::lerp(patch.u0, patch.u1, s),
                  std::lerp(patch.v0, patch.v1, t), first.color};
  };
  inner[0] = corner(left, top);
  inner[1] = corner(right, top);
  inner[2] = corner(right, bottom);
  inner[3] = corner(left, bottom);
}

void DrawList::placeRings(const Item& item, const Matrix& view, std::uint32_t color) {
  Shape& shape = *item.shape;
  const bool round = shape.outline_ == Shape::Outline::circle, turned = round || view.turned();
  if (turned && !item.soft && !drawlist::fadesOut(item.paint)) return rearrange();

  Patch patch;
  if (shape.outline_ == Shape::Outline::patch) {
    patch = shape.patch(toPixels_ * view);
    if (patch.texture != item.paint) return rearrange();
  } else {
    patch.box = shape.localBounds();
    if (item.paint) shape.fillPatch(patch);
  }
  const Point middle = view.apply(patch.box.centre());
  const double width = patch.box.width() / 2, height = patch.box.height() / 2;
  const float u = (patch.u0 + patch.u1) / 2, v = (patch.v0 + patch.v1) / 2;
  const double du = width > 0 ? (patch.u1 - u) / width : 0, dv = height > 0 ? (patch.v1 - v) / height : 0;
  if (item.paint) noteDensity(item, (view.a * view.d - view.b * view.c) * pixelsPerUnit_ * pixelsPerUnit_, du * dv);

  // Half a pixel in the shape's own units: a smooth edge runs from full colour to nothing across one pixel.
  double softX = 0, softY = 0;
  if (turned && item.soft) {
    const double xPixels = drawlist::length(view.a, view.b) * pixelsPerUnit_;
    const double yPixels = drawlist::length(view.c, view.d) * pixelsPerUnit_;
    if (xPixels > 0 && yPixels > 0) {
      softX = 0.5 / xPixels;
      softY = 0.5 / yPixels;
    }
    if (round && drawlist::cornersOfCircle(width * std::max(xPixels, yPixels)) > item.corners + 8) rearrange();
  }

  Vertex* vertex = &vertices_[item.firstVertex];
  const auto ring = [&](double moreX, double moreY, std::uint32_t ringColor) {
    const double w = std::max(0.0, width + moreX), h = std::max(0.0, height + moreY);
    const double ax = view.a * w, ay = view.b * w, bx = view.c * h, by = view.d * h;
    const double au = du * w, bv = dv * h;
    const auto corner = [&](double x, double y) {
      *vertex++ = {static_cast<float>(middle.x + ax * x + bx * y), static_cast<float>(middle.y + ay * x + by * y),
                   static_cast<float>(u + au * x), static_cast<float>(v + bv * y), ringColor};
    };
    if (!round) {
      corner(-1, -1);
      corner(1, -1);
      corner(1, 1);
      corner(-1, 1);
      return;
    }
    const double step = 2 * std::numbers::pi / item.corners, cosine = std::cos(step), sine = std::sin(step);
    double x = 1, y = 0;
    for (int i = 0; i < item.corners; ++i) {
      corner(x, y);
      const double next = x * cosine - y * sine;
      y = x * sine + y * cosine;
      x = next;
    }
  };
  if (!item.stroke) {
    ring(-softX, -softY, color);
    if (item.soft) ring(softX, softY, 0);
    return;
  }
  const double half = shape.strokeWidth_ / 2;
  if (item.soft) ring(-half - softX, -half - softY, 0);
  ring(-half + softX, -half + softY, color);
  ring(half - softX, half - softY, color);
  if (item.soft) ring(half + softX, half + softY, 0);
}

void DrawList::placeMesh(const Item& item, const Matrix& m, std::uint32_t color) {
  const auto& mesh = static_cast<const Mesh&>(*item.shape);
  const float a = static_cast<float>(m.a), b = static_cast<float>(m.b), c = static_cast<float>(m.c),
              d = static_cast<float>(m.d), tx = static_cast<float>(m.tx), ty = static_cast<float>(m.ty);
  Patch patch;
  if (item.paint) mesh.fillPatch(patch);
  const float perU = patch.u1 - patch.u0, perV = patch.v1 - patch.v0;
  Vertex* const vertices = vertices_.data() + item.firstVertex;
  Vertex* to = vertices;
  for (const Mesh::Vertex& from : mesh.vertices_)
    *to++ = {a * from.x + c * from.y + tx, b * from.x + d * from.y + ty, from.u * perU + patch.u0,
             from.v * perV + patch.v0, color};
  if (item.paint && !mesh.indices_.empty()) {  // the first triangle stands for all
    const Vertex &p = vertices[mesh.indices_[0]], &q = vertices[mesh.indices_[1]], &r = vertices[mesh.indices_[2]];
    noteDensity(item, ((q.x - p.x) * (r.y - p.y) - (q.y - p.y) * (r.x - p.x)) * pixelsPerUnit_ * pixelsPerUnit_,
                (q.u - p.u) * (r.v - p.v) - (q.v - p.v) * (r.u - p.u));
  }
  if (item.soft) placeRim(item);
}

/// Moves the vertices on a mesh's edge half a pixel inwards, and puts their clear twins as far outwards.
void DrawList::placeRim(const Item& item) {
  const auto& mesh = static_cast<const Mesh&>(*item.shape);
  const Mesh::Rim& rim = mesh.rim();
  Vertex* const vertices = vertices_.data() + item.firstVertex;
  Vertex* to = vertices + mesh.vertices_.size();
  outwards_.assign(rim.vertices.size(), {});
  for (const auto& edge : rim.edges) {
    const Vertex &from = vertices[rim.vertices[edge.a]], &next = vertices[rim.vertices[edge.b]],
                 &inside = vertices[edge.inside];
    const float x = next.y - from.y, y = from.x - next.x;
    const float length = std::sqrt(x * x + y * y);
    if (length == 0) continue;
    const float sign = (inside.x - from.x) * x + (inside.y - from.y) * y > 0 ? -1 : 1;
    const Point normal{x * sign / length, y * sign / length};
    for (std::uint32_t end : {edge.a, edge.b}) outwards_[end] = outwards_[end] + normal;
  }
  const double half = 0.5 / pixelsPerUnit_;
  for (size_t i = 0; i < rim.vertices.size(); ++i) {
    Vertex& inner = vertices[rim.vertices[i]];
    const Point out = outwards_[i];
    const double square = out.x * out.x + out.y * out.y;  // 4 on a straight line, less at a corner
    const double more = square > 0 ? half * 2 / std::max(square, 1.0) : 0;
    const auto x = static_cast<float>(out.x * more), y = static_cast<float>(out.y * more);
    *to++ = {inner.x + x, inner.y + y, inner.u, inner.v, 0};
    inner.x -= x;
    inner.y -= y;
  }
}

}  // namespace engine
