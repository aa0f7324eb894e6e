#include "engine/device/screen_lock.hpp"

#include <SDL_events.h>

#include <string_view>

#include "engine/device/bus.hpp"

namespace engine {

ScreenLock::ScreenLock() : bus_(joinSessionBus()) {
  if (bus_) dbus_bus_add_match(bus_.get(), "type=signal,member=ActiveChanged", nullptr);
}

void ScreenLock::step() {
  if (!bus_) return;
  dbus_connection_read_write(bus_.get(), 0);
  while (const BusMessage message{dbus_connection_pop_message(bus_.get())}) {
    // Each desktop has an interface of its own, such as org.gnome.ScreenSaver.
    const char* interface = dbus_message_get_interface(message.get());
    dbus_bool_t locked = false;
    if (!interface || !std::string_view(interface).ends_with(".ScreenSaver") ||
        !dbus_message_get_args(message.get(), nullptr, DBUS_TYPE_BOOLEAN, &locked, DBUS_TYPE_INVALID))
      continue;
    locked_ = locked;
    SDL_Event event{.type = Uint32(locked ? SDL_APP_WILLENTERBACKGROUND : SDL_APP_DIDENTERFOREGROUND)};
    SDL_PushEvent(&event);
  }
}

}  // namespace engine
