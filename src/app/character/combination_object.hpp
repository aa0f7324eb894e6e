#pragma once
// A character put together from its document, standing still: one part for each element, the lowest first. A drawn part
// that the app does not have becomes the first one of its type; what cannot be built at all is left out.
//
//   if (auto document = CharacterDocument::load(source)) group.add<CombinationObject>(*document, PartOptions{});

#include "app/character/character_part.hpp"
#include "app/character/part_options.hpp"

namespace app {

class CombinationObject : public engine::Group {
 public:
  CombinationObject(const CharacterDocument&, PartOptions);
  const char* kind() const override { return "character"; }

  /// The `roleScale` of its document. It is not applied here.
  const double roleScale;
  /// Returns its children that are parts, the lowest first.
  std::vector<PartRef> parts() const { return partsIn(*this); }
};

}  // namespace app
