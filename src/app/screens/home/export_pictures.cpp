/*
 * Turns a character into a flat list of display objects, each with the folder and file name it is
 * to be saved under. exportPictures() hands the parts one by one to a collector, which chooses
 * surfaces and paintings by the kind of part and goes down into the members of heads and head
 * groups. The list grows in the order of these calls, so moving one changes the order of writing.
 */
#include "app/screens/home/export_pictures.hpp"

#include "app/character/cut_part.hpp"
#include "app/character/spine_container_object.hpp"
#include "app/character/spine_partial.hpp"
#include "lib/core/random.hpp"

namespace app {
namespace {

class PictureCollector {
 public:
  static std::string typeName(const CharacterPart& part) {
    if (part.spineType == PartKind::head) return "head";
    if (part.spineType == PartKind::headGroup) return "headGroup";
    if (const auto* limb = dynamic_cast<const SpinePartial*>(&part)) return limb->prefix();
    return traits(part.type).name;
  }

  void addPart(CharacterPart& part, const std::string& folder) {
    // A part with a spine uses up a number too, so inner folders are not numbered without gaps. If
    // the first part is a head with a spine, the counter goes from 1 to 2 here, and the folder of
    // its first member ends in 3.
    if (part.spine()) ++counter_;
    switch (part.spineType) {
      case PartKind::eye:
        return add(part, folder);
      case PartKind::head:
        return addHead(static_cast<SpineContainerObject&>(part), folder);
      case PartKind::headGroup:
        for (PaperSurface* piece : part.surfaces()) addWithPaint(*piece, subfolder(folder, "nil"));  // it has no type
        return addMembers(part, folder);
      default:
        for (PaperSurface* surface : part.surfaces()) addWithPaint(*surface, folder);
    }
  }

  std::vector<ExportPicture> pictures;

 private:
  static std::string randomName() { return lib::getUID(12); }
  std::string subfolder(const std::string& folder, const std::string& type) {
    return folder + "/" + type + std::to_string(++counter_);
  }

  void add(engine::DisplayObject& object, const std::string& folder, std::string name = randomName()) {
    pictures.push_back({object.ref(), folder, std::move(name)});
  }
  void addPaint(const PaperSurface& surface, const std::string& folder, const std::string& name) {
    if (const auto paint = surface.getPaint()) add(*paint, folder, "paint_" + name);
  }
  void addWithPaint(PaperSurface& surface, const std::string& folder) {
    const std::string name = randomName();
    add(surface, folder, name);
    addPaint(surface, folder, name);
  }
  void addMembers(CharacterPart& face, const std::string& folder) {
    face.members()->eachMember([&](CharacterPart& member) { addPart(member, subfolder(folder, typeName(member))); });
  }
  // The main surface yields only its painting, under a name of its own, while the picture "face"
  // comes from originMain(). The loop leaves out the neck, which is added last and only if it is a
  // surface.
  void addHead(SpineContainerObject& head, const std::string& folder) {
    engine::DisplayObject* neck = head.spine()->getChildByName("neck");
    addPaint(head.main(), folder, randomName());
    addMembers(head, folder);
    for (PaperSurface* surface : head.surfaces())
      if (surface != &head.main() && surface != neck) addWithPaint(*surface, folder);
    add(*head.originMain(), folder, "face");
    if (auto* surface = dynamic_cast<PaperSurface*>(neck)) addWithPaint(*surface, folder);
  }

  int counter_ = 1;  // numbers the inner folders, so that no two have one name
};

}  // namespace

std::vector<ExportPicture> exportPictures(const CombinationObject& character) {
  PictureCollector collector;
  int position = 0;
  for (const auto& part : character.parts())
    collector.addPart(*part, PictureCollector::typeName(*part) + std::to_string(++position));
  // A member of a local object is not moved on return by itself; without std::move the list would
  // be copied.
  return std::move(collector.pictures);
}

}  // namespace app
