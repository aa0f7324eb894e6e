#include "app/painting/material.hpp"

#include <algorithm>

#include "engine/core/calls.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/graphics/shader.hpp"

namespace app {
namespace material {

engine::TextureRef load(const std::string& file) {
  auto& textures = *engine::run().textures;
  const auto load = [&](const std::string& name) {
    return textures.load(name, engine::Directory::resource, engine::Wrap::repeat);
  };
  if (auto texture = load(file)) return texture;
  if (auto plain = load("assets/images/textures/texture_default.jpg")) return plain;
  throw engine::Error("The plain paper is missing");
}

}  // namespace material

void setMaterial(engine::Shape& shape, const std::string& textureFile, const engine::Bounds& ofSheet) {
  const auto texture = material::load(textureFile);
  shape.setFill(texture);
  shape.setFillScale(texture->width() / ofSheet.width(), texture->height() / ofSheet.height());
  shape.setFillOffset(-ofSheet.xMin, -ofSheet.yMin);
}

void setMaskedMaterial(engine::Shape& shape, const engine::TextureRef& form, const std::string& textureFile,
                       double width, double height) {
  const auto texture = material::load(textureFile);
  shape.setFill(form, texture);
  lib::shader::apply(shape, lib::shader::composites::texture_ignore,
                     {{"scaleX", width / texture->width()}, {"scaleY", height / texture->height()}});
}

Material::Material(const std::string& textureFile, double width, double height, TextureScale scale,
                   engine::Point offset)
    : Rectangle(0, 0, width, height) {
  const auto texture = material::load(textureFile);
  const double covering = std::max(width / texture->width(), height / texture->height());
  const double zoom = scale == TextureScale::repeat  ? 1
                      : scale == TextureScale::clamp ? std::max(1.0, covering)
                                                     : covering;
  setFill(texture);
  setFillScale(texture->width() * zoom / width, texture->height() * zoom / height);
  setFillOffset(offset.x / zoom, offset.y / zoom);
}

}  // namespace app
