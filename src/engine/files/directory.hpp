#pragma once

namespace engine {

/// Base directories. `resource` is read only and holds `assets/`; `documents` is kept; `temporary` is the app's own and
/// emptied at every start; `caches` may vanish.
enum class Directory { resource, documents, temporary, caches };

}  // namespace engine
