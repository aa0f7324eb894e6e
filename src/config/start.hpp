#pragma once
// From the launch to the first scene.

#include <any>
#include <string>

namespace config {

/// When the run begins: the logo, and 100 ms later the records, the crash reporter and the home screen.
void start();

/// The same at once and without the logo, into any scene.
void startWith(const std::string& scene, const std::any& parameters = {});

}  // namespace config
