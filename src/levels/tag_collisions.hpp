#pragma once
// Callbacks for the contacts between level objects, chosen by the tags of the two.
//
//   level->collisions.registerCallback(TagCollisions::beginOrEnd, ballTag, goalTag, [](TagCollision& hit) { ... });

#include <functional>
#include <map>
#include <tuple>

#include "engine/physics/physics.hpp"
#include "levels/nodes/node.hpp"

namespace levels {

struct TagCollision {
  struct Side {
    engine::DisplayObject& sprite;
    // The fixture that touches. An object without fixtures gives its own name and the id 0.
    std::string qmFixtureName;
    int qmFixtureId;
  };
  const engine::Contact& contact;
  Side a, b;  // in the order of the tags that were registered
};

class TagCollisions {
 public:
  enum Moment { beginOrEnd, pre, post };
  using Callback = std::function<void(TagCollision&)>;

  /// Replaces an earlier callback for this moment and these tags. A contact calls one callback at most, also when the
  /// tags are registered in both orders.
  void registerCallback(Moment, int tagA, int tagB, Callback);
  /// Takes the tags in the order in which they were registered. A callback may cancel itself.
  void cancelCallback(Moment, int tagA, int tagB);
  void clear();

 private:
  void dispatch(const engine::Contact&);

  std::map<std::tuple<Moment, int, int>, Callback> callbacks_;
  engine::ScopedSubscription contacts_;
};

}  // namespace levels
