#pragma once

#include "engine/display/object.hpp"

namespace lib {

/// Something that falls over the whole screen: `Snow` or `Rain`. It falls by itself from the moment it is made.
class Weather : public engine::Group {
 public:
  /// Hides what falls and holds it where it is.
  virtual void pause() = 0;
  virtual void resume() = 0;
};

}  // namespace lib
