#pragma once
// Which held buttons a released one cancels. Left as it is: all of its kind.

namespace lib {

struct Filter {
  int groupIndex = 0;  // a shared positive group always conflicts, a negative one never
  unsigned categoryBits = 1, maskBits = 0xffff;

  bool checkConflict(const Filter& other) const {
    if (groupIndex != 0 && groupIndex == other.groupIndex) return groupIndex > 0;
    return (maskBits & other.categoryBits) && (categoryBits & other.maskBits);
  }
};

}  // namespace lib
