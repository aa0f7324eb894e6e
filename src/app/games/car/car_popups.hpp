#pragma once
// What opens above a ride: the pause popup, a gift, a broken car, and the end of the road.

#include "app/popups/pause.hpp"
#include "app/works/cars.hpp"

namespace app {

/// The pause popup, whose middle button offers another car: it shows two cars in place of the pencil.
class RidePause : public Pause {
 public:
  RidePause(lib::Context&, const Calls&);
};

/// Shows a gift that the child hasn't got yet, if there is one, and notes that it has it now.
class GiftPopup : public LayoutPopup {
 public:
  GiftPopup(lib::Context&, const lib::Callback<>& onClosed);

 private:
  void showGift();
  engine::ScopedSubscription frames_;
};

/// Offers another car, or the same road once more.
class FailPopup : public LayoutPopup {
 public:
  FailPopup(lib::Context&, const lib::Callback<>& editCall, const lib::Callback<>& restartCall);
};

/// Ends a road with a number. Above its buttons the car drives on, so the physics must go on too. Three stars on the
/// highest open road open the next one.
class FinishPopup : public LayoutPopup {
 public:
  struct Calls {
    lib::Callback<> backCall = {}, editCall = {}, restartCall = {}, nextCall = {};
  };
  FinishPopup(lib::Context&, const CarSource&, int starCount, const Calls&);

 private:
  void offerNextLevel(int starCount, const lib::Callback<>& nextCall);
};

/// Ends a random road.
class FinishPanel : public LayoutPopup {
 public:
  FinishPanel(lib::Context&, const lib::Callback<>& homeCall, const lib::Callback<>& restartCall);
};

}  // namespace app
