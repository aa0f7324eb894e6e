#pragma once
// The app's table of sounds: which file each key plays.

namespace app {

/// Gives `app().sounds` the table. Called once at the start, before anything is played.
void setUpSounds();

}  // namespace app
