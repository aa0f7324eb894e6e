#pragma once
// The session's D-Bus, on which the desktop's services are reached.

#include <dbus/dbus.h>

#include <memory>

namespace engine {

using BusConnection = std::shared_ptr<DBusConnection>;
using BusMessage = std::unique_ptr<DBusMessage, decltype([](DBusMessage* message) { dbus_message_unref(message); })>;

/// Returns a connection of the caller's own, or null when the session has no bus. It never waits for the bus: what is
/// sent goes out while the caller reads.
BusConnection joinSessionBus();

}  // namespace engine
