#include "drawing.hpp"

#include <cairo.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>

namespace bake {
namespace {

constexpr int tileSize = 512;

/// Returns whether a list, separated by commas, holds the name. An empty list holds all.
bool listed(const std::string& list, const std::string& name) {
  return list.empty() || ("," + list + ",").find("," + name + ",") != std::string::npos;
}

/// Returns the FNV-1a hash of a text.
uint32_t seedOf(const std::string& text) {
  uint32_t seed = 2166136261u;
  for (unsigned char c : text) seed = (seed ^ c) * 16777619u;
  return seed;
}

/// Returns the value of a name. For a name like `width-40` that is the value of `width` less 40.
std::string filled(const std::string& name, const Values& values) {
  if (const auto value = values.find(name); value != values.end()) return value->second;
  const size_t sign = name.find_first_of("+-");
  const auto number = values.find(name.substr(0, sign));
  if (sign == std::string::npos || number == values.end()) throw std::runtime_error("no value for {" + name + "}");
  return std::to_string(std::stod(number->second) + std::stod(name.substr(sign)));
}

/// Cuts a hole in the shape of a sheet through it and all that lies below it. Its shadow stays.
void takeAway(Picture& below, const Picture& sheet) {
  for (int y = 0; y < sheet.height; y++)
    for (int x = 0; x < sheet.width; x++) {
      const float rest = 1 - sheet.at(x, y)[3];
      float* out = below.at(x + sheet.left, y + sheet.top);
      for (int c = 0; c < 4; c++) out[c] *= rest;
    }
}

struct ViewBox {
  double left = 0, top = 0, width = 0, height = 0;
};

/// Falls back on the drawing's width and height when it has no "viewBox".
ViewBox viewBoxOf(const pugi::xml_node& root) {
  ViewBox box{0, 0, root.attribute("width").as_double(), root.attribute("height").as_double()};
  if (std::string text = root.attribute("viewBox").as_string(); !text.empty()) {
    std::ranges::replace(text, ',', ' ');
    std::istringstream(text) >> box.left >> box.top >> box.width >> box.height;
  }
  return box;
}

Finish finishOf(const pugi::xml_node& group) {
  return {.cut = group.attribute("data-cut").as_float(1),
          .grain = group.attribute("data-grain").as_float(1),
          .rim = group.attribute("data-rim").as_float(1),
          .lift = group.attribute("data-lift").as_float(1)};
}

/// Rasterises the groups of an SVG document one by one.
struct Canvas {
  const int width, height;  // in pixels
  const double scale;
  const bool flip;
  const Surface surface{cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy};
  std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> svg{nullptr, g_object_unref};

  void load(const std::string& text) {
    GError* error = nullptr;
    svg.reset(rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(text.data()), text.size(), &error));
    if (!svg) throw std::runtime_error(error->message);
  }

  /// Returns one sheet as it is drawn, with a margin for its wobble and shadow. It is empty when it has no paint.
  Picture sheet(const std::string& id, int margin) {
    const Pen pen(cairo_create(surface.get()), cairo_destroy);
    cairo_set_operator(pen.get(), CAIRO_OPERATOR_CLEAR);
    cairo_paint(pen.get());
    cairo_set_operator(pen.get(), CAIRO_OPERATOR_OVER);
    cairo_scale(pen.get(), scale, scale);
    const RsvgRectangle all{0, 0, width / scale, height / scale};
    GError* error = nullptr;
    if (!rsvg_handle_render_layer(svg.get(), pen.get(), ("#" + id).c_str(), &all, &error))
      throw std::runtime_error(error->message);
    if (flip) mirror(surface.get());  // only now, since librsvg cannot render masks on a mirrored canvas
    const std::optional<Area> paint = paintedArea(surface.get());
    return paint ? fromSurface(surface.get(), paint->grown(margin, width, height)) : Picture();
  }
};

}  // namespace

Drawing::Drawing(std::string svg, const Values& values) : svg_(std::move(svg)) {
  for (size_t open = svg_.find('{'); open != svg_.npos; open = svg_.find('{', open)) {
    const size_t close = svg_.find('}', open);
    const std::string name = svg_.substr(open + 1, close - open - 1);
    svg_.replace(open, close - open + 1, filled(name, values));
  }
  const auto option = [&](const char* name) {
    const auto value = values.find(name);
    return value == values.end() ? std::string() : value->second;
  };
  only_ = option("only");
  flip_ = option("flip") == "1";
  if (!option("scale").empty()) scale_ = std::stod(option("scale"));
  window_ = option("window");
}

std::string Drawing::sources() const {
  return svg_ + "\n" + only_ + "\n" + std::to_string(scale_) + (flip_ ? " flip" : "") + window_;
}

Rendering Drawing::render(Studio& studio) const {
  pugi::xml_document document;
  if (const auto result = document.load_buffer(svg_.data(), svg_.size()); !result)
    throw std::runtime_error(result.description());
  const pugi::xml_node root = document.document_element();
  const ViewBox box = viewBoxOf(root);
  const auto unit = float(root.attribute("data-unit").as_double(1) * scale_);
  const bool freeShadow = root.attribute("data-shadow").as_string() == std::string("free");
  const bool seamless = bool(root.attribute("data-tile"));
  Canvas canvas{int(std::lround(box.width * scale_)), int(std::lround(box.height * scale_)), scale_, flip_};
  canvas.load(svg_);

  Picture out(canvas.width, canvas.height);
  for (const pugi::xml_node group : root.children("g")) {
    const std::string id = group.attribute("id").as_string();
    if (group != root.find_child_by_attribute("g", "id", id.c_str()))
      throw std::runtime_error("two sheets are called " + id);
    if (!listed(only_, id)) continue;
    const Finish finish = finishOf(group);
    const int margin = int(std::ceil((8 * finish.cut + 14 * finish.lift + 3) * unit));
    Picture sheet = canvas.sheet(id, seamless ? canvas.width : margin);
    if (!sheet.width) continue;  // an ornament that this picture does without
    if (seamless)
      studio.tile().cutTile(sheet, finish, unit);
    else
      studio.roll().cut(sheet, finish, unit, seedOf(root.attribute("id").as_string() + id + (flip_ ? "f" : "")));
    lay(out, sheet, finish, unit, freeShadow ? Shadow::everywhere : Shadow::onSheets);
    if (group.attribute("data-hole")) takeAway(out, sheet);
  }

  if (!freeShadow && !seamless && !root.attribute("data-whole")) out = trimmed(out, 2);
  if (!window_.empty())
    out = cropped(out, {0, 0, std::stoi(window_), std::stoi(window_.substr(window_.find('x') + 1))});
  const double x = -box.left * scale_;
  const double originX = (flip_ ? canvas.width - x : x) - out.left, originY = -box.top * scale_ - out.top;
  return {std::move(out), originX, originY};
}

const Roll& Studio::roll() {
  std::call_once(rollOnce_, [&] { roll_.emplace(1024); });
  return *roll_;
}

const Roll& Studio::tile() {
  std::call_once(tileOnce_, [&] { tile_.emplace(tileSize); });
  return *tile_;
}

}  // namespace bake
