#include "drawing.hpp"

#include <cairo.h>
#include <librsvg/rsvg.h>
#include <pugixml.hpp>

#include <algorithm>
#include <cmath>
#include <memory>
#include <sstream>
#include <stdexcept>

namespace bake {
namespace {

constexpr int tileSize = 512;

bool listed(const std::string& list, const std::string& name) {
  return list.empty() || ("," + list + ",").find("," + name + ",") != std::string::npos;
}

uint32_t seedOf(const std::string& text) {
  uint32_t seed = 2166136261u;
  for (unsigned char c : text) seed = (seed ^ c) * 16777619u;
  return seed;
}

/// The value of a name, or for `width-40` that of `width` less 40.
std::string filled(const std::string& name, const Values& values) {
  if (const auto value = values.find(name); value != values.end()) return value->second;
  const size_t sign = name.find_first_of("+-");
  const auto number = values.find(name.substr(0, sign));
  if (sign == std::string::npos || number == values.end()) throw std::runtime_error("no value for {" + name + "}");
  return std::to_string(std::stod(number->second) + std::stod(name.substr(sign)));
}

/// Removes a sheet again and all that lies below it. Its shadow stays.
void takeAway(Picture& below, const Picture& sheet) {
  for (int y = 0; y < sheet.height; y++)
    for (int x = 0; x < sheet.width; x++) {
      const float rest = 1 - sheet.at(x, y)[3];
      float* out = below.at(x + sheet.left, y + sheet.top);
      for (int c = 0; c < 4; c++) out[c] *= rest;
    }
}

struct Canvas {
  int width, height;
  double scale;
  bool flip;
  std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface;
  std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> svg;

  /// One sheet as drawn, with a margin for its wobble and shadow. Nothing when it has no paint.
  Picture sheet(const std::string& id, int margin) {
    const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> pen(cairo_create(surface.get()), cairo_destroy);
    cairo_set_operator(pen.get(), CAIRO_OPERATOR_CLEAR);
    cairo_paint(pen.get());
    cairo_set_operator(pen.get(), CAIRO_OPERATOR_OVER);
    cairo_scale(pen.get(), scale, scale);
    const RsvgRectangle all{0, 0, width / scale, height / scale};
    GError* error = nullptr;
    if (!rsvg_handle_render_layer(svg.get(), pen.get(), ("#" + id).c_str(), &all, &error))
      throw std::runtime_error(error->message);
    if (flip) mirror(surface.get());  // afterwards: librsvg cannot render masks on a mirrored canvas
    const std::optional<Area> paint = paintedArea(surface.get());
    return paint ? fromSurface(surface.get(), paint->grown(margin, width, height)) : Picture();
  }
};

}  // namespace

Drawing::Drawing(std::string text, const Values& values) : svg(std::move(text)) {
  for (size_t open = 0; (open = svg.find('{', open)) != std::string::npos;) {
    const size_t close = svg.find('}', open);
    const std::string name = svg.substr(open + 1, close - open - 1);
    svg.replace(open, close - open + 1, filled(name, values));
  }
  auto option = [&](const char* name) {
    const auto value = values.find(name);
    return value == values.end() ? std::string() : value->second;
  };
  only = option("only");
  flip = option("flip") == "1";
  if (!option("scale").empty()) scale = std::stod(option("scale"));
  window = option("window");
}

std::string Drawing::sources() const {
  return svg + "\n" + only + "\n" + std::to_string(scale) + (flip ? " flip" : "") + window;
}

Made Drawing::made(Studio& studio) const {
  pugi::xml_document document;
  if (const auto result = document.load_buffer(svg.data(), svg.size()); !result)
    throw std::runtime_error(result.description());
  const pugi::xml_node root = document.document_element();
  double left = 0, top = 0, width = root.attribute("width").as_double(), height = root.attribute("height").as_double();
  if (std::string box = root.attribute("viewBox").as_string(); !box.empty()) {
    std::replace(box.begin(), box.end(), ',', ' ');
    std::istringstream(box) >> left >> top >> width >> height;
  }
  const auto unit = float(root.attribute("data-unit").as_double(1) * scale);
  const bool free = root.attribute("data-shadow").as_string() == std::string("free"),
             seamless = bool(root.attribute("data-tile"));

  GError* error = nullptr;
  Canvas canvas{
      int(std::lround(width * scale)),
      int(std::lround(height * scale)),
      scale,
      flip,
      {nullptr, cairo_surface_destroy},
      {rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error), g_object_unref}};
  if (!canvas.svg) throw std::runtime_error(error->message);
  canvas.surface.reset(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, canvas.width, canvas.height));

  Picture out(canvas.width, canvas.height);
  for (const pugi::xml_node group : root.children("g")) {
    const std::string id = group.attribute("id").as_string();
    if (group != root.find_child_by_attribute("g", "id", id.c_str()))
      throw std::runtime_error("two sheets are called " + id);
    if (!listed(only, id)) continue;
    const Finish finish{.cut = group.attribute("data-cut").as_float(1),
                        .grain = group.attribute("data-grain").as_float(1),
                        .rim = group.attribute("data-rim").as_float(1),
                        .lift = group.attribute("data-lift").as_float(1)};
    const int margin = int(std::ceil((8 * finish.cut + 14 * finish.lift + 3) * unit));
    Picture sheet = canvas.sheet(id, seamless ? canvas.width : margin);
    if (!sheet.width) continue;  // an ornament that this picture does without
    const uint32_t seed = seedOf(root.attribute("id").as_string() + id + (flip ? "f" : ""));
    (seamless ? studio.tile() : studio.roll()).cut(sheet, finish, unit, seed, seamless);
    lay(out, sheet, finish, unit, free);
    if (group.attribute("data-hole")) takeAway(out, sheet);
  }
  if (!free && !seamless && !root.attribute("data-whole")) out = trimmed(out, 2);
  if (!window.empty()) out = cropped(out, {0, 0, std::stoi(window), std::stoi(window.substr(window.find('x') + 1))});
  const double x = -left * scale;
  const double originX = (flip ? canvas.width - x : x) - out.left, originY = -top * scale - out.top;
  return {std::move(out), originX, originY};
}

const Roll& Studio::roll() {
  std::call_once(rollOnce, [&] { rollPaper.emplace(1024); });
  return *rollPaper;
}

const Roll& Studio::tile() {
  std::call_once(tileOnce, [&] { tilePaper.emplace(tileSize); });
  return *tilePaper;
}

}  // namespace bake
