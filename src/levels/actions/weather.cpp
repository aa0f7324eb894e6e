// Snow and rain over the whole screen.

#include "engine/run.hpp"
#include "levels/actions/actions.hpp"
#include "levels/triggers/context.hpp"
#include "lib/graphics/rain.hpp"
#include "lib/graphics/snow.hpp"

namespace levels {
namespace {

/// The weathers that a level has made. They lie over everything that was on the screen by then, and hide while the
/// level is paused or the child draws.
class Sky {
 public:
  explicit Sky(LevelActionContext& ctx) : levelPaused_(ctx.paused()) {
    const auto hideWhile = [this](bool& state) {
      return [this, &state](bool isOn) {
        state = isOn;
        for (auto& [name, weather] : weathers_) show(weather);
      };
    };
    pauses_ = ctx.onPauseChanged(hideWhile(levelPaused_));
    drawings_ = ctx.actionSignal.listen<bool>("drawing", hideWhile(childDraws_));
  }
  Sky(const Sky&) = delete;
  ~Sky() {
    for (auto& [name, weather] : weathers_) weather.field->remove();
  }

  /// Makes the weather of that name, unless it exists.
  void make(const std::string& name) {
    auto& field = weathers_[name].field;
    auto& stage = *engine::run().stage;
    if (!field && name == "snow") field = stage.add<lib::Snow>();
    if (!field && name == "rain") field = stage.add<lib::Rain>();
  }
  void play(const std::string& name, bool on) {
    Weather& weather = weathers_.at(name);
    weather.plays = on;
    show(weather);
  }
  void stopAllBut(const std::string& kept) {
    for (auto& [name, weather] : weathers_)
      if (name != kept) play(name, false);
  }

 private:
  struct Weather {
    std::shared_ptr<lib::Weather> field;
    bool plays = false;
  };
  void show(const Weather& weather) const {
    if (weather.plays && !levelPaused_ && !childDraws_)
      weather.field->resume();
    else
      weather.field->pause();
  }

  std::map<std::string, Weather> weathers_;
  bool levelPaused_, childDraws_ = false;
  engine::ScopedSubscription pauses_, drawings_;
};

/// Shows or hides the snow or the rain, and at its first run hides the other one. Without a name it hides both.
struct WeatherAction : Action {
  using Action::Action;
  const std::string name = text("name");
  const bool play = flag("play", false);

  void onCreated() override {
    if (name != "" && name != "snow" && name != "rain") throw engine::Error("weather name " + name + " not exist!");
  }
  void run() override {
    auto sky = ctx.findKept<Sky>(Kept::weather, "");
    if (!sky) ctx.keep(Kept::weather, "", sky = std::make_shared<Sky>(ctx));
    if (!name.empty()) sky->make(name);
    if (name.empty() || !std::exchange(isInitialized_, true)) sky->stopAllBut(name);
    if (!name.empty()) sky->play(name, play);
  }
  bool runsWithoutTarget() const override { return true; }

 private:
  bool isInitialized_ = false;
};

}  // namespace

void addWeatherActions(ActionManager& actions) { actions.add<WeatherAction>("weather"); }

}  // namespace levels
