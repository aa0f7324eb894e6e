/*
 * Rebuilds the parts of a stored character. `create` builds a part by its kind, drops it if
 * nothing came of it, and only then applies the stored transform; faces call it again for their
 * members. A drawn part that the app lacks is replaced by a default, while an unusable cut piece
 * is left out and the rest is kept.
 */
#include "app/character/combination_object.hpp"

#include "app/character/custom_group.hpp"
#include "app/character/draw_config.hpp"
#include "app/character/head_group.hpp"
#include "app/character/spine_color_eye.hpp"
#include "app/character/spine_color_object.hpp"
#include "app/character/spine_container_object.hpp"
#include "app/character/spine_partial.hpp"
#include "lib/app.hpp"

namespace app {
namespace combination_object {

// Declared early because `addMembers` and `create` call each other through the functions between
// them.
PartRef create(const CharacterElement&, const PartOptions&);

void place(engine::DisplayObject& object, const CharacterElement::Transform& transform) {
  object.setPosition(transform.position);
  object.setScale(transform.xScale, transform.yScale);
  object.setRotation(transform.rotation);
}

/// Returns the element's drawn part if the app has it, else the first one of its type.
std::string drawnPart(const CharacterElement& element) {
  const bool ofRole = element.spineType == PartKind::other;
  // The name must also suit the element: a role part named "eye/3_r" gets the default role, even
  // if that eye exists.
  const bool fits = ofRole ? element.spine.starts_with("roles1/") : partTypeNamed(element.spine) == element.type;
  if (fits && SpineAnimeCombine::exists(element.spine)) return element.spine;
  return ofRole ? drawConfig().getDefaultRole() : drawConfig().getDefaultComponent(element.type).value();
}

void addMembers(CharacterPart& face, const CharacterElement& element, const PartOptions& options) {
  for (const CharacterElement& child : element.children)
    if (const PartRef member = create(child, options)) face.members()->addMemberInLocalPosition(member);
}

PartRef createHead(const CharacterElement& element, const PartOptions& options) {
  const PartRef head = std::make_shared<SpineContainerObject>(drawnPart(element), options, element.surfaces);
  addMembers(*head, element, options);
  // Members must be in before this, as their eyes widen the box. It also moves the head itself,
  // but `place` later overwrites that position, so only the shift of the children lasts.
  head->centering();  // its stored position is the middle of the head with all its members
  const engine::DisplayObject& face = *head->originMain();
  // Measured on the face without its members, so hair or eyes do not affect it. Setting it here
  // keeps the first `setScaleValue` from taking the stored scale as the slider's middle.
  if (options.editMode) head->initScaleValue = drawConfig().headScaleOnBody({face.width(), face.height()});
  return head;
}

PartRef withPieces(std::shared_ptr<CutPart> part, const CharacterElement& element, const PartOptions& options) {
  for (const CharacterElement& child : element.children) {
    if (child.spineType != PartKind::cutoff) continue;
    if (const auto piece = CutoffObjectFree::create(child.piece, options)) {
      place(*piece, child.transform);
      part->addCutoffInLocalPosition(piece);
    } else {
      lib::app().log.debug(options.paintSource.folder + "data.json: a piece is left out for its outline");
    }
  }
  return part;
}

PartRef createCutFace(const CharacterElement& element, const PartOptions& options) {
  const auto face = std::make_shared<HeadGroup>();
  // Unlike a drawn head, a cut face is not centred here: the stored offsets already say where its
  // pieces and members lie.
  face->fromData(element.offsets);
  addMembers(*face, element, options);
  return withPieces(face, element, options);
}

PartRef createUnplaced(const CharacterElement& element, const PartOptions& options) {
  switch (element.spineType) {
    case PartKind::head:
      return createHead(element, options);
    case PartKind::headComponent:
      return std::make_shared<SpineColorObject>(drawnPart(element), options, element.surfaces);
    case PartKind::eye:
      return std::make_shared<SpineColorEye>(drawnPart(element), options);
    case PartKind::other:
      return std::make_shared<SpinePartial>(drawnPart(element), element.partials, options, element.surfaces);
    case PartKind::headGroup:
      return createCutFace(element, options);
    case PartKind::customGroup:
      return withPieces(std::make_shared<CustomGroup>(element.type), element, options);
    case PartKind::cutoff:  // no part of its own
      break;
  }
  return nullptr;
}

/// Whether nothing is left of a part that was cut from paper.
bool isEmpty(CharacterPart& part) {
  const bool carriesMembers = part.members() && part.members()->count() > 0;
  // Drawn parts never count as empty. A cut face that lost all its pieces is kept while it still
  // has a member.
  return !part.spine() && part.surfaces().empty() && !carriesMembers;
}

PartRef create(const CharacterElement& element, const PartOptions& options) {
  const PartRef part = createUnplaced(element, options);
  if (!part || isEmpty(*part)) {
    lib::app().log.debug(options.paintSource.folder + "data.json: \"" + element.spine + "\" gives no part");
    return nullptr;
  }
  place(*part, element.transform);
  return part;
}

}  // namespace combination_object

CombinationObject::CombinationObject(const CharacterDocument& document, PartOptions options)
    : roleScale(document.roleScale) {
  // Set before the loop, since the parts receive these options and the debug lines name this
  // folder. `options` is a copy, so the caller's source stays unchanged.
  options.paintSource = document.source;
  for (const CharacterElement& element : document.info)
    if (const auto part = combination_object::create(element, options)) insert(part);
}

}  // namespace app
