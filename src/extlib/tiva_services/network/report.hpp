#pragma once
// Short texts for the maker. Nobody waits for the answer and nobody hears of a failure; without a server nothing is
// sent.

#include <string>

#include "lib/config.hpp"

namespace tiva {

void report(const lib::NetworkConfig&, const std::string& type, const std::string& content);

/// From now on unhandled errors are reported with their scene: each different one once, and only so many in a run.
void registerCrashReporter(const lib::NetworkConfig&);

}  // namespace tiva
