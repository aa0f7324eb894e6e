#pragma once
// The tree of a level. A layer is a group of nodes of any type; a batch is a group that holds only sprites. Children
// are stacked in the document's order.
//
// The searches look at the tree as it is now, so they miss nodes that a host has moved elsewhere.

#include "levels/documents/settings.hpp"
#include "levels/nodes/node.hpp"

namespace levels {

/// Builds a layer with all its descendants. A sprite whose picture cannot be found is left out.
std::shared_ptr<engine::Group> layerWithDictionary(const QMDictionary&, const QuillmapSettings&);

/// Returns the direct children of the given type, in order.
Objects childNodes(const engine::Group&, NodeType);
/// Returns the nodes below a layer or batch, depth first: those of one type, or all.
Objects allNodes(const engine::Group&, std::optional<NodeType> = {});
/// Returns the first node of that type and name below a layer or batch, depth first, or null.
ObjectRef nodeWithUniqueName(const engine::Group&, NodeType, const std::string& name);
/// Returns the direct children of that type and tag, in order. Sprites are also sought in child batches, but not in
/// child layers.
Objects nodesWithTag(const engine::Group&, NodeType, int tag);

}  // namespace levels
