#pragma once
// The games and the editor take a character only as a saved work. This makes one out of a course's sample.

#include <stdexcept>
#include <string>

#include "app/works/course.hpp"
#include "engine/files/files.hpp"
#include "engine/run.hpp"

namespace player {

/// Copies the sample of a course to "data/sample<key>/" among the documents and returns that work. The gallery does not
/// list it. Throws when there is no such course.
inline app::CharacterSource sampleWork(const std::string& courseKey) {
  auto& files = *engine::run().files;
  const app::CharacterSource sample = app::Course{courseKey}.source();
  const app::CharacterSource work{"data/sample" + courseKey + "/"};
  const auto names = files.list(sample.folder, sample.directory);
  if (names.empty()) throw std::runtime_error("there is no course " + courseKey);
  files.makeDirP(work.folder);
  for (const std::string& name : names) {
    const auto copied = files.copy(sample.folder + name, sample.directory, work.folder + name, work.directory);
    if (!copied) throw std::runtime_error(copied.error);
  }
  return work;
}

}  // namespace player
