#pragma once

#include <stdexcept>
#include <string>

#include "app/works/course.hpp"
#include "app/works/works.hpp"

/// Copies the sample of a course to "data/sample<key>/" and returns that work, as if the child had made it. The list of
/// works doesn't name it yet.
inline app::CharacterSource sampleWork(const std::string& courseKey) {
  const app::Work work{"sample" + courseKey};
  if (!app::Works::copyIn(work, app::Course{courseKey}.source())) throw std::runtime_error("no sample " + courseKey);
  return work.source();
}
