#pragma once

#include "app/screens/my_scene.hpp"

namespace scenes {

class TrafficLight;

/// A state machine to look at: a traffic light, and a duck that heeds it. A touch of a lamp asks for the event that
/// leads there, and every change is written to the log.
class TrafficLightScene : public app::MyScene {
  void onCreate() override;

  app::PerVisit<TrafficLight> light_{*this};
};

}  // namespace scenes
