#pragma once
// The child's saved works.

#include <vector>

#include "app/model/course.hpp"

namespace app {

/// The folders that the record "saved.data" lists, the oldest first. Entries without a name are passed over.
std::vector<CharacterSource> savedWorks();

}  // namespace app
