#include "engine/device/bus.hpp"

#include <cstdlib>
#include <string>

namespace engine {

static BusConnection join(const std::string& address) {
  dbus_threads_init_default();
  DBusConnection* opened = dbus_connection_open_private(address.c_str(), nullptr);
  if (!opened) return nullptr;
  // `dbus_bus_register` would say hello as well, but wait for the answer.
  const BusMessage hello(dbus_message_new_method_call(DBUS_SERVICE_DBUS, DBUS_PATH_DBUS, DBUS_INTERFACE_DBUS, "Hello"));
  dbus_connection_send(opened, hello.get(), nullptr);
  return {opened, [](DBusConnection* connection) {
            dbus_connection_close(connection);
            dbus_connection_unref(connection);
          }};
}

BusConnection joinSessionBus() {
  // Left without an address, the library would start a bus.
  const char* address = std::getenv("DBUS_SESSION_BUS_ADDRESS");
  const char* folder = std::getenv("XDG_RUNTIME_DIR");
  if (!address && !folder) return nullptr;
  return join(address ? address : "unix:path=" + std::string(folder) + "/bus");
}

BusConnection joinSystemBus() {
  const char* address = std::getenv("DBUS_SYSTEM_BUS_ADDRESS");
  return join(address ? address : "unix:path=/run/dbus/system_bus_socket");
}

}  // namespace engine
