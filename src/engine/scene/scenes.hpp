#pragma once
// Screens, one at a time. A scene object is made at first use and kept; its view is new at every visit.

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
  /// The view stands in the stage already. `parameters` are those of `Scenes::go`.
  virtual void create(const std::any& parameters) = 0;
  virtual void willShow() {}
  virtual void didShow() {}
  virtual void willHide() {}
  virtual void didHide() {}
  virtual void destroy() {}

  const std::string& name() const { return name_; }
  /// Between `create` and `destroy`.
  Group& view() const { return *view_; }

 private:
  friend class Scenes;
  std::string name_;
  std::shared_ptr<Group> view_;
};

enum class SceneEffect { none, fade };

class Scenes {
 public:
  using Maker = std::function<std::unique_ptr<Scene>()>;
  void add(const std::string& name, Maker);
  bool has(const std::string& name) const { return makers_.contains(name); }

  /// New scene: create; old: willHide; new: willShow; the effect; old: didHide; new: didShow; old: destroy.
  /// A scene that fails in `create` is dropped, the old one stays, and the failure comes out of here.
  /// The current scene is left before it is entered again. A change asked for within a change follows it.
  /// While an effect runs, neither scene takes touches.
  void go(const std::string& name, std::any parameters = {}, SceneEffect = SceneEffect::none, double time = 0);
  /// Leaves the current scene for good.
  void end();
  Scene* current() const { return current_; }
  Scene* previous() const { return previous_; }

  /// All views lie in here; it can be put into another group.
  std::shared_ptr<Group> stage;

 private:
  struct Change {
    std::string name;
    std::any parameters;
    SceneEffect effect;
    double time;
  };
  Scene& scene(const std::string& name);
  void work();
  void enter(const Change&);
  void arrive();
  void leave(Scene&);

  std::map<std::string, Maker> makers_;
  std::map<std::string, std::unique_ptr<Scene>> scenes_;
  Scene* current_ = nullptr;
  Scene* previous_ = nullptr;
  Scene* leaving_ = nullptr;  // still visible below the current one
  TweenRef effect_;
  std::shared_ptr<DisplayObject> cover_;  // during the effect
  std::optional<Change> next_;
  bool working_ = false;
};

}  // namespace engine
