#pragma once
// A group for a picture that is bent like a mesh. The group takes the transform that best fits the flat picture to the
// vertices, with its origin at the picture's centre. So ordinary children can be placed in the picture's own units and
// follow it roughly, while the meshes among them are bent exactly.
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
  /// `uvs` tell where each vertex lies on a picture of the given size, from 0 to 1.
  MeshGroup(engine::Size, std::span<const engine::Point> uvs);

  /// Takes one point for each vertex, in the parent's coordinates, and throws for another number of points. Every
  /// descendant mesh with as many vertices is bent to them.
  void setVertices(std::span<const engine::Point>);

 private:
  std::vector<engine::Point> flat_;  // the vertices on the unbent picture, relative to its centre
};

}  // namespace lib
