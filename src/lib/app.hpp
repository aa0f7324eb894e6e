#pragma once
// The services that all screens share, on top of the engine's. `main` or a test makes one `App` after the
// `engine::Run`, and `app()` finds it from anywhere. Only one can exist at a time.
//
//   const auto& screen = app().screen;
//   box->setPosition(screen.cx, screen.b - 100);

#include <memory>

#include "engine/core/geometry.hpp"
#include "engine/core/typed_data.hpp"
#include "lib/config.hpp"
#include "lib/core/logger.hpp"

namespace lib {

class Images;
class SoundList;
class TextureCache;

/// The visible part of the screen without the safe-area insets, in content coordinates. It is measured once, at the
/// start.
struct ScreenBox {
  double w = 1536, h = 2048;          // the size of the content area
  double rw = 0, rh = 0;              // the size of the box
  double t = 0, b = 0, l = 0, r = 0;  // its top, bottom, left and right edges
  double cx = 768, cy = 1024;         // the centre of the content area
  double ratio = 1;                   // pixels per unit
  engine::Bounds bounds() const { return {l, t, r, b}; }
};

struct App {
  App();
  ~App();

  Config config;
  Logger log;
  ScreenBox screen;
  std::unique_ptr<Images> images;
  std::unique_ptr<TextureCache> textures;
  std::unique_ptr<SoundList> sounds;

  /// Returns the app's one instance of T, default-constructing it at first use. A module keeps lasting state here in
  /// place of a global, such as a cache or the curtain. T is a struct that only this module uses.
  template <engine::OwnType T>
  T& shared() {
    return shared_.get<T>();
  }

 private:
  engine::TypedData shared_;
};

/// Returns the app that exists now. Throws if there is none.
App& app();

}  // namespace lib
