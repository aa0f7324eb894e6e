#include "app/games/dancing/free_game.hpp"

#include "app/games/dancing/gesture_canvas.hpp"
#include "lib/app.hpp"

namespace app::dancing {

DancingGame::DancingGame(const GameSetup& setup)
    : DanceGame(setup, lib::app().shared<Songs>(), Transition::crossFade) {}

void DancingGame::onCreate() {
  DanceGame::onCreate();
  const lib::ScreenBox& screen = lib::app().screen;
  const auto canvas = mainGroup->add<GestureCanvas>(screen.rw, screen.rh);
  canvas->setPosition(screen.bounds().centre());
  canvas->listen<GestureCanvas::OnGesture>([this](const GestureCanvas::OnGesture& event) {
    if (event.gesture) requestMove(*event.gesture);
  });
}

}  // namespace app::dancing
