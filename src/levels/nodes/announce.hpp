#pragma once

#include "engine/display/object.hpp"
#include "engine/run.hpp"

namespace levels {

/// Sends an event about `event.object` to the listeners of the whole run and then to those of the object. Returns false
/// when one of them has removed the object.
template <class Event>
bool announce(Event event) {
  const auto held = event.object.ref();
  engine::run().events.dispatch(event);
  held->dispatch(event);
  return !held->removed();
}

}  // namespace levels
