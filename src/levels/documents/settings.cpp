#include "levels/documents/settings.hpp"

#include "lib/app.hpp"

namespace levels {

QMSettings& QMSettings::sharedInstance() { return lib::app().shared<QMSettings>(); }

}  // namespace levels
