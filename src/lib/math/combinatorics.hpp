#pragma once
// Combinations of lists.

#include <vector>

namespace lib {

/// Returns all ways to take one element from each list. The choice from the first list changes fastest. Without lists
/// there is one way, which takes nothing.
template <class T>
std::vector<std::vector<T>> cartesianProduct(const std::vector<std::vector<T>>& lists) {
  std::vector<std::vector<T>> tuples{{}};
  for (const auto& list : lists) {
    std::vector<std::vector<T>> longer;
    for (const T& element : list)
      for (auto tuple : tuples) {
        tuple.push_back(element);
        longer.push_back(std::move(tuple));
      }
    tuples = std::move(longer);
  }
  return tuples;
}

}  // namespace lib
