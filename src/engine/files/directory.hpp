#pragma once

namespace engine {

/// The base directories that all paths are relative to.
enum class Directory {
  resource,   // read only; holds `assets/`
  documents,  // the user's data, which is kept
  temporary,  // emptied at every start
  caches,     // may be deleted at any time
};

}  // namespace engine
