#pragma once

#include "engine/display/object.hpp"

namespace lib {

/// Something that falls over the whole screen: `Snow` or `Rain`. It falls by itself from the moment it is made.
class Weather : public engine::Group {
 public:
  Weather() { resume(); }

  /// Hides what falls and holds it where it is. A weather that its owner has made invisible stays so when it resumes.
  void pause();
  void resume();

 protected:
  void onRemove() override { falling_.cancel(); }
  /// Called in every frame.
  virtual void fall(double milliseconds) = 0;

  const std::shared_ptr<engine::Group> field_ = add<engine::Group>();  // holds all that falls

 private:
  engine::ScopedSubscription falling_;
};

}  // namespace lib
