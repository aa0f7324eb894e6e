#pragma once

namespace config {

/// Adds what lies behind and above all scenes: a white ground and, on a screen with a notch, a black band along the top
/// edge and one along the bottom edge.
void setUpDisplay();

}  // namespace config
