#pragma once
// A list that holds each element once, in the order in which they came.

#include <algorithm>
#include <vector>

namespace lib {

template <class T>
class ObjectPool {
 public:
  /// Returns false if the element is there already.
  bool add(T object) {
    if (std::ranges::count(objects_, object)) return false;
    objects_.push_back(std::move(object));
    return true;
  }
  /// Returns false if there is no such element.
  bool remove(const T& object) { return std::erase(objects_, object) > 0; }
  const std::vector<T>& objects() const { return objects_; }

 private:
  std::vector<T> objects_;
};

}  // namespace lib
