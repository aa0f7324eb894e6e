#pragma once
// A picture that bends. The group lies where the flat picture would fit its vertices best, with its origin at the
// picture's middle, so what it holds can reckon in the picture's own units. The meshes in it do the rest of the
// bending.
//
//   auto flag = stage.add<MeshGroup>(size, uvs);
//   flag->add<engine::Mesh>(uvs, triangles, uvs)->setFill(texture);
//   flag->setVertices(waving);

#include <span>
#include <vector>

#include "engine/display/shapes.hpp"

namespace lib {

class MeshGroup : public engine::Group {
 public:
  /// `uvs`: where each vertex lies on a picture of this size, from 0 to 1.
  MeshGroup(engine::Size, std::span<const engine::Point> uvs);

  /// One for each vertex, in the parent's coordinates. Every mesh below of that many vertices takes them.
  void setVertices(std::span<const engine::Point>);

 private:
  std::vector<engine::Point> flat_;  // about the picture's middle
};

}  // namespace lib
