#include "engine/device/computer_sleep.hpp"

#include <SDL_events.h>

#include "engine/run.hpp"

namespace engine {
namespace computer_sleep {

constexpr const char* service = "org.freedesktop.login1";
constexpr const char* manager = "org.freedesktop.login1.Manager";

}  // namespace computer_sleep

ComputerSleep::ComputerSleep() : bus_(joinSystemBus()) {
  if (!bus_) return;
  dbus_bus_add_match(bus_.get(), "type=signal,sender=org.freedesktop.login1,member=PrepareForSleep", nullptr);
  askForDelay();
}

void ComputerSleep::askForDelay() {
  using namespace computer_sleep;
  const BusMessage call(dbus_message_new_method_call(service, "/org/freedesktop/login1", manager, "Inhibit"));
  const char *what = "sleep", *who = "Paper Friends", *why = "The child's painting is copied", *mode = "delay";
  dbus_message_append_args(call.get(), DBUS_TYPE_STRING, &what, DBUS_TYPE_STRING, &who, DBUS_TYPE_STRING, &why,
                           DBUS_TYPE_STRING, &mode, DBUS_TYPE_INVALID);
  dbus_connection_send(bus_.get(), call.get(), nullptr);
}

void ComputerSleep::dropTaps() {
  constexpr int pause = 1000;    // ms
  constexpr int mostPauses = 5;  // logind waits for other programs for five seconds at most
  for (int i = 0; i < mostPauses; ++i) {
    dbus_connection_read_write(bus_.get(), pause);
    SDL_PumpEvents();
    const bool tapped = SDL_HasEvent(SDL_FINGERDOWN) || SDL_HasEvent(SDL_MOUSEBUTTONDOWN);
    SDL_FlushEvent(SDL_FINGERDOWN);
    SDL_FlushEvent(SDL_MOUSEBUTTONDOWN);
    if (!tapped || dbus_connection_get_dispatch_status(bus_.get()) == DBUS_DISPATCH_DATA_REMAINS) return;
  }
}

void ComputerSleep::step(bool screenIsLocked) {
  using namespace computer_sleep;
  if (!bus_) return;
  dbus_connection_read_write(bus_.get(), 0);
  while (BusMessage message{dbus_connection_pop_message(bus_.get())}) {
    dbus_bool_t fallsAsleep = false;
    if (dbus_message_has_signature(message.get(), DBUS_TYPE_UNIX_FD_AS_STRING)) {
      delay_ = std::move(message);
    } else if (!dbus_message_is_signal(message.get(), manager, "PrepareForSleep") ||
               !dbus_message_get_args(message.get(), nullptr, DBUS_TYPE_BOOLEAN, &fallsAsleep, DBUS_TYPE_INVALID)) {
      continue;
    } else if (fallsAsleep) {
      run().suspend();
      delay_.reset();
      dropTaps();
    } else {
      askForDelay();
      if (screenIsLocked) continue;
      SDL_Event event{.type = SDL_APP_DIDENTERFOREGROUND};
      SDL_PushEvent(&event);
    }
  }
}

}  // namespace engine
