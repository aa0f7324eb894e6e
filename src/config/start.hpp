#pragma once
// From the launch to the first scene.

#include <any>
#include <string>

namespace config {

/// Call it before the first frame. When the run begins, the logo appears; 100 ms later the records are read, the crash
/// reporter is registered and the home screen is entered.
void start();

/// Starts the app at once, without the logo and in any scene, for tests and developers.
void startWith(const std::string& scene, const std::any& parameters = {});

}  // namespace config
