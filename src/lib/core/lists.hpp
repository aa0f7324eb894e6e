#pragma once
// Helpers for lists that the standard library lacks.

#include <map>
#include <string>
#include <vector>

namespace lib {

/// Returns `size` elements from position `index` on, counted from 1. After the last element it goes on at the first.
/// The list must not be empty.
template <class T>
std::vector<T> wraprange(const std::vector<T>& list, size_t index, size_t size) {
  std::vector<T> run;
  for (size_t i = 0; i < size; ++i) run.push_back(list[(index - 1 + i) % list.size()]);
  return run;
}

/// Makes records of a flat list, such as the cells of a table: each takes one value for every name. Values that are
/// left over at the end are dropped.
template <class T>
std::vector<std::map<std::string, T>> pack(const std::vector<T>& values, const std::vector<std::string>& names) {
  std::vector<std::map<std::string, T>> records;
  for (size_t first = 0; !names.empty() && first + names.size() <= values.size(); first += names.size()) {
    records.emplace_back();
    for (size_t i = 0; i < names.size(); ++i) records.back()[names[i]] = values[first + i];
  }
  return records;
}

}  // namespace lib
