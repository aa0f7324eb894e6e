/*
 * Puts a layout into the display tree and attaches listeners to its buttons, which
 * `registerButton` finds by path; the constructor adds the tap sounds the same way.
 */
#include "app/layout/psd_ui_manager.hpp"

#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"

namespace app {

PsdUiManager::PsdUiManager(lib::Context& owner, engine::Group& parent, const std::string& layoutName,
                           bool autoPressSound)
    : name_(layoutName), layout_(LayoutLoader::createLayoutNode(layoutName)) {
  parent.insert(layout_);
  if (!autoPressSound) return;
  // The listener refers to the owner, so it must not run once the owner is gone.
  const auto tap = owner.guard([&owner] { owner.sndMgr->tap(); });
  // An element marked as a button but lacking a `lib::Button` makes the constructor throw.
  for (const auto& element : layout_->children())
    if (infoOf(*element).setting.isOn("button")) registerButton(element->name, tap, {});
}

std::shared_ptr<engine::DisplayObject> PsdUiManager::registerButton(const std::string& path, Listener onPress,
                                                                    Listener onRelease) const {
  const auto element = getChild(path);
  auto* button = lib::Component::get<lib::Button>(*element);
  if (!button) throw engine::Error(name_ + ": " + path + " is no button");
  if (onPress) button->sigRegister(lib::Button::SIG_ON_PRESS, std::move(onPress));
  if (onRelease) button->sigRegister(lib::Button::SIG_ON_RELEASE, std::move(onRelease));
  return element;
}

void groupMask(engine::Group& group, const engine::DisplayObject& maskCoord, const std::string& maskPath) {
  auto mask = engine::run().textures->load(maskPath);
  if (!mask) throw engine::Error("cannot load " + maskPath);
  // The element's origin passes through content coordinates, so element and group may have
  // different parents. It is worked out once and does not follow the element afterwards.
  group.setMask(std::move(mask), group.toLocal(maskCoord.toContent({})));
}

}  // namespace app
