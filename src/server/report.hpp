#pragma once
// Sends short reports to the maker's server. Answers and failures are ignored. Without a server nothing is sent.

#include <string>

#include "lib/config.hpp"

namespace server {

/// `type` tells the server what kind of report it is, such as "error".
void report(const lib::NetworkConfig&, const std::string& type, const std::string& content);

/// From now on unhandled errors are reported with the name of their scene: each one once, and at most 20 in a run. Of
/// paths only the last name is sent.
void registerCrashReporter(const lib::NetworkConfig&);

}  // namespace server
