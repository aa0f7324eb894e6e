#include "levels/documents/settings.hpp"

#include "lib/app.hpp"

namespace levels {

void QuillmapSettings::qm_addToDirectorGroup(const std::shared_ptr<engine::DisplayObject>& object) const {
  if (const auto group = directorGroup.lock()) group->insert(object);
}

QMSettings& QMSettings::sharedInstance() { return lib::app().shared<QMSettings>(); }

}  // namespace levels
