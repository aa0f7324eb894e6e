#pragma once
// The sounds of the editor. The scene keeps them as its `sndMgr`, and every object of the editor asks for them there:
//
//   editorSounds(ctx).blockPlace();
//
// A test without the scene installs them itself: `ctx.sndMgr = std::make_unique<EditorSounds>()`.

#include <string>

#include "app/controls/audio_player.hpp"
#include "lib/context.hpp"

namespace app {

/// The sound groups "build", "play" and "cut" are loaded for as long as it lives.
class EditorSounds : public lib::SoundManager {
 public:
  /// Plays when a pen or a paper is chosen.
  void colorPick();
  /// These play when a part is picked up, when it stays where it was dropped, and when it is thrown away.
  void blockDrag();
  void blockPlace();
  void blockVanish();
  /// Plays the camera's shutter.
  void capture();
  /// Plays when the scissors close a loop.
  void cutComplete();

  /// Keep the sound of scissors or pen going; call them at every move of the finger. `delta` is the squared length of
  /// the move in content units: the faster, the louder.
  void cut(double delta);
  void paint(double delta);
  void stopCut() { cutAudio_.stop(); }
  void stopPaint() { drawAudio_.stop(); }

  /// Plays the key "play_" + `name`. Returns null when that sound is not loaded.
  lib::SoundControllerRef play(const std::string& name);
  /// Adds the resource `file` + ".mp3" to the sound list and loads it. Does nothing when there is no such file.
  void addAndLoad(const std::string& key, const std::string& file);
  /// These act on every playback of a key, and ignore keys that the sound list doesn't know.
  void stopPlay(const std::string& key);
  void pausePlay(const std::string& key);
  void resumePlay(const std::string& key);
  /// Stops the whole group "play".
  void stopAllPlay();

 private:
  struct LoadedGroups {
    LoadedGroups();
    ~LoadedGroups();
  } groups_;  // before the players, which read the lengths of their sounds
  AudioPlayer cutAudio_{"cut_moving"}, drawAudio_{"cut_draw_moving"};
};

/// Throws when the context has another kind of sound manager.
EditorSounds& editorSounds(lib::Context&);

}  // namespace app
