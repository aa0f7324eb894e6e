#pragma once
// The maker's other apps, for the house ads.

#include "app/popups/house_ads.hpp"

namespace config {

app::AdSettings adSettings();

}  // namespace config
