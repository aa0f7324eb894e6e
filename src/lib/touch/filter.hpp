#pragma once
// Decides which other pressed buttons are cancelled when one is released. With the default filter, all are.

namespace lib {

struct Filter {
  int groupIndex = 0;  // buttons of the same positive group always conflict, and those of the same negative one never
  unsigned categoryBits = 1, maskBits = 0xffff;  // otherwise they do if the mask of each has the other's category

  bool checkConflict(const Filter& other) const {
    if (groupIndex != 0 && groupIndex == other.groupIndex) return groupIndex > 0;
    return (maskBits & other.categoryBits) && (categoryBits & other.maskBits);
  }
};

}  // namespace lib
