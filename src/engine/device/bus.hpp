#pragma once
// D-Bus: the session's, on which the desktop's services are reached, and the system's, with those of the computer.

#include <dbus/dbus.h>

#include <memory>

namespace engine {

struct DropMessage {
  void operator()(DBusMessage* message) const { dbus_message_unref(message); }
};

using BusConnection = std::shared_ptr<DBusConnection>;
using BusMessage = std::unique_ptr<DBusMessage, DropMessage>;

/// These return a connection of the caller's own, or null when there is no such bus. They never wait for the bus: what
/// is sent goes out while the caller reads.
BusConnection joinSessionBus();
BusConnection joinSystemBus();

}  // namespace engine
