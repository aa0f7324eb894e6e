#include "Quillmap/documents/settings.hpp"

#include "lib/app.hpp"

namespace quillmap {

QMSettings& QMSettings::sharedInstance() { return lib::app().shared<QMSettings>(); }

}  // namespace quillmap
