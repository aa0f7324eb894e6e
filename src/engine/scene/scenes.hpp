#pragma once
// The app's screens, of which one is current: `run().scenes`. A scene object is made at its first visit and then kept.
// Its view, the group that holds all it shows, is new at every visit.
//
//   scenes.add("home", [] { return std::make_unique<Home>(); });
//   scenes.go("home", {}, SceneEffect::fade, 300);

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/display/object.hpp"
#include "engine/time/tweens.hpp"

namespace engine {

class Scene {
 public:
  virtual ~Scene() = default;
  /// Builds the scene for one visit. Its empty view is on the stage already. `parameters` are those of `Scenes::go`,
  /// which also tells the order of all these hooks.
  virtual void create(const std::any& parameters) = 0;
  virtual void willShow() {}
  virtual void didShow() {}
  virtual void willHide() {}
  virtual void didHide() {}
  virtual void destroy() {}

  const std::string& name() const { return name_; }
  /// Valid only from the beginning of `create` to the end of `destroy`.
  Group& view() const { return *view_; }

 private:
  friend class Scenes;
  std::string name_;
  std::shared_ptr<Group> view_;
};

enum class SceneEffect {
  none,
  fade,
  fromLeft,  // the new scene slides over the old one, from the left
  fromRight,
  slideLeft,  // both scenes move to the left
  slideRight,
};

class Scenes {
 public:
  using Maker = std::function<std::unique_ptr<Scene>()>;
  void add(const std::string& name, Maker);
  bool has(const std::string& name) const { return makers_.contains(name); }

  /// Changes to a scene, with an effect that lasts `time` ms and blocks all touches meanwhile. The order is: the new
  /// scene's `create`, the old one's `willHide`, the new one's `willShow`, the effect, the old one's `didHide`, the new
  /// one's `didShow`, and the old one's `destroy`.
  ///
  /// If `create` throws, the new scene is destroyed, the old one stays, and the exception is passed on. An unknown name
  /// throws too. Going to the current scene ends it first. A change that is asked for during another one follows it,
  /// and cuts its effect short.
  void go(const std::string& name, std::any parameters = {}, SceneEffect = SceneEffect::none, double time = 0);
  /// Hides and destroys the current scene, without entering another.
  void end();
  /// These return null if there is no such scene.
  Scene* current() const { return current_; }
  Scene* previous() const { return previous_; }

  /// The parent of all views. It may be moved into another group.
  std::shared_ptr<Group> stage;

 private:
  struct Change {
    std::string name;
    std::any parameters;
    SceneEffect effect;
    double time;
  };
  Scene& scene(const std::string& name);
  /// Carries out the pending change, and those that the scenes ask for meanwhile.
  void runChanges();
  /// The first half of a change, up to the start of its effect.
  void enter(const Change&);
  /// The second half of a change, after its effect.
  void arrive();
  /// Destroys a scene's visit and removes its view.
  void leave(Scene&);

  std::map<std::string, Maker> makers_;
  std::map<std::string, std::unique_ptr<Scene>> scenes_;
  Scene* current_ = nullptr;
  Scene* previous_ = nullptr;
  Scene* leaving_ = nullptr;  // still visible below the current one
  TweenRef effect_;
  std::shared_ptr<DisplayObject> cover_;  // blocks touches during the effect
  std::optional<Change> next_;
  bool working_ = false;  // a change is in progress, so a new one must wait in `next_`
};

}  // namespace engine
