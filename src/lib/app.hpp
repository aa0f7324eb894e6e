#pragma once
// What lives as long as the app and is shared by its screens, above the engine's run. Made by main or by a test.
//
//   const auto& screen = app().screen;
//   box->setPosition(screen.cx, screen.b - 100);

#include <memory>
#include <typeindex>
#include <utility>
#include <vector>

#include "engine/core/geometry.hpp"
#include "lib/config.hpp"
#include "lib/system/logger.hpp"

namespace lib {

class Images;
class SoundList;
class TextureCache;

/// The part of the screen that a finger can reach, less the safe-area insets, in content units. Set once at the start.
struct ScreenBox {
  double w = 1536, h = 2048;          // content area
  double aw = 0, ah = 0;              // visible size
  double t = 0, b = 0, l = 0, r = 0;  // visible edges
  double rw = 0, rh = 0;              // r - l, b - t
  double cx = 768, cy = 1024;         // content centre
  double ratio = 1;                   // pixels of a unit
  engine::Bounds bounds() const { return {l, t, r, b}; }
};

struct App {
  App();
  ~App();

  Config config;
  Logger log;
  ScreenBox screen;
  std::unique_ptr<Images> images;          // sizes of all pictures, and pictures by their registered size
  std::unique_ptr<TextureCache> textures;  // shared by screens
  std::unique_ptr<SoundList> sounds;       // by key

  /// The one value of a type that lives as long as the app, made at first use: a module's cache, the curtain.
  template <class T>
  T& shared() {
    for (auto& [type, value] : shared_)
      if (type == typeid(T)) return *static_cast<T*>(value.get());
    auto value = std::make_shared<T>();
    shared_.emplace_back(typeid(T), value);
    return *value;
  }

 private:
  std::vector<std::pair<std::type_index, std::shared_ptr<void>>> shared_;
};

/// The one that is alive.
App& app();

}  // namespace lib
