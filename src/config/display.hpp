#pragma once

namespace config {

/// What lies behind and above all scenes: a white ground, and black bands beside a notch and at the foot.
void setUpDisplay();

}  // namespace config
