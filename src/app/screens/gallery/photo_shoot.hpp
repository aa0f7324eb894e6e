#pragma once
// Taking a work's photo. The screen turns white, the character grows into it, its picture goes into the user's picture
// library, and it shrinks away. That takes about two seconds, in which nothing else takes touches.

#include "app/works/works.hpp"
#include "lib/context.hpp"

namespace app {

/// Plays on top of `view` and removes all of itself at the end. The owner must have loaded the gallery's sounds. If the
/// picture cannot be written, the storage alert says so.
void takePhoto(lib::Context& owner, engine::Group& view, const Work&);

}  // namespace app
