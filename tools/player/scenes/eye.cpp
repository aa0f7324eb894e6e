/*
 * Builds two heads whose eyes react to touches, and keeps them moving with timers and transitions.
 * onCreate adds each head through addFriend and fills in its eyes afterwards; from then on a frame
 * listener hands both heads to watch. That method compares the state of the eyes with the
 * remembered `poked` flag and acts when it changes. The touch listener of a head reads the same
 * flag to tell a poke in the eye from a touch elsewhere. Listeners and timers refer to the heads
 * by reference, so these must stay where they are in the visit's vector.
 */
#include "eye.hpp"

#include <algorithm>

#include "app/character/animated_eye.hpp"
#include "app/character/spine_color_object.hpp"
#include "app/screens/loading.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/core/random.hpp"
#include "lib/graphics/images.hpp"
#include "wall.hpp"

namespace scenes {
namespace {

using app::AnimatedEye, app::Eye;

constexpr app::PartOptions toLookAt{.noCanvas = true, .noColor = true};

std::shared_ptr<Eye> addEye(engine::Group& face, engine::Point place, double slant) {
  const std::string pictures = "assets/spine/shape/eye/12/images/", lids = "assets/psd/eye/images/";
  auto eye = face.add<Eye>(Eye::Options{.eyeBase = pictures + "eye.png",
                                        .eye = pictures + "eyeball.png",
                                        .tEyelid = lib::app().images->newImageRect(face, lids + "upper_lid.png"),
                                        .bEyelid = lib::app().images->newImageRect(face, lids + "lower_lid.png"),
                                        .touchable = true});
  eye->setPosition(place);
  eye->setRotation(slant);
  return eye;
}

std::shared_ptr<Eye> addPartEye(engine::Group& face, const std::string& part, engine::Point place) {
  const auto file = app::SkeletonFile::load(part);
  // Slots other than "eye" are answered with nullptr. The part must have an attachment of this
  // name, because the eye is fetched by it at the end.
  const auto skeleton = face.add<app::SpineAnimation>(file, [file](const auto& slot) {
    return slot.attachment->name == "eye" ? std::make_shared<AnimatedEye>(*file, slot, "large/1") : nullptr;
  });
  skeleton->stopUpdate();
  skeleton->setPosition(place);
  skeleton->setScale(2);
  return skeleton->getChildByName("eye")->ref<Eye>();
}

}  // namespace

void EyeScene::onCreate() {
  auto& visit = visit_.emplace();
  const auto& screen = lib::app().screen;
  addWall(view(), "large/107");
  // addFriend returns references into this vector and captures them in listeners. Room for both
  // heads in advance keeps emplace_back from moving the first one; a third head needs a larger
  // number here.
  visit.friends.reserve(2);

  Friend& fluff = addFriend("face/8", "mouth/14", {screen.cx, 800}, 1.35);
  // The sides -1 and 1 mirror the eyes: x is -150 and 150, the slant -10 and 10.
  for (const double side : {-1, 1}) fluff.eyes.push_back(addEye(*fluff.face->members(), {side * 150, -40}, side * 10));
  // This needs a loop of its own, since each eye is given the list of both, which is complete only
  // now.
  for (const auto& eye : fluff.eyes) eye->tiedEyes(fluff.eyes);

  Friend& chick = addFriend("face/14", "mouth/10", {screen.cx + 380, 1720}, 0.6);
  chick.eyes.push_back(addPartEye(*chick.face->members(), "eye/2_l", {0, -100}));

  for (Friend& each : visit.friends) blinkAgain(each);
  visit.frames = engine::run().events.listen<engine::FrameEvent>([this](auto&) {
    for (Friend& each : visit_->friends) watch(each);
  });
  app::Loading::destroy();
}

EyeScene::Friend& EyeScene::addFriend(const std::string& face, const std::string& mouth, engine::Point place,
                                      double scale) {
  const auto head = view().add<app::SpineContainerObject>(face, toLookAt);
  head->setPosition(place);
  head->setScale(scale);
  const auto lips = std::make_shared<app::SpineColorObject>(mouth, toLookAt);
  lips->setPosition(0, 210);
  head->members()->addMemberInLocalPosition(lips);
  sway(*head, 2);
  Friend& added = visit_->friends.emplace_back(Friend{head, scale});
  // The answer waits 30 ms, longer than one frame at 60 frames a second, so that watch can set
  // `poked` first. If the finger hit an eye, the flag is set and the laugh is left out, as watch
  // has already played the squeak.
  head->listen<engine::TouchEvent>([this, &added](auto& touch) {
    if (touch.phase == engine::TouchPhase::began)
      timerMgr.setTimeout(30, [this, &added] {
        if (!added.poked) laugh(*added.face);
      });
    return false;  // the eyes want to see it too, and by then they have told whether it is on them
  });
  return added;
}

void EyeScene::sway(engine::DisplayObject& head, double angle) {
  // Each finished turn starts the next one with the opposite sign, so an angle of 2 leads to -2,
  // then to 2 again, without end.
  transMgr.to(
      head, {.time = 1800, .easing = engine::Easing::inOutQuad, .rotation = angle, .onComplete = [=, this](auto& back) {
               sway(back, -angle);
             }});
}

void EyeScene::blinkAgain(Friend& each) {
  // A new pause is drawn after each blink, so the two heads drift apart. A random value of 0.5
  // gives 1500 + 1500 = 3000 ms.
  timerMgr.setTimeout(1500 + 3000 * lib::randomReal(), [this, &each] {
    for (const auto& eye : each.eyes) eye->blink();
    blinkAgain(each);
  });
}

void EyeScene::laugh(app::CharacterPart& head) {
  lib::app().sounds->play("level_giggle");
  head.members()->playEmotion("default1");
}

void EyeScene::watch(Friend& each) {
  const bool poked = std::ranges::any_of(each.eyes, &Eye::isDisturbed);
  // The exchange stores the new state and returns the old one. While a finger rests on an eye the
  // two are equal, and neither sound nor transition starts again in each frame.
  if (poked == std::exchange(each.poked, poked)) return;
  auto& head = *each.face;
  if (poked) {
    lib::app().sounds->play("level_squeak");
    head.members()->playEmotion("hit1");
  } else {
    laugh(head);
  }
  // It cowers under the finger, and springs back like jelly.
  const double width = each.scale * (poked ? 1.05 : 1), height = each.scale * (poked ? 0.9 : 1);
  const auto easing = poked ? engine::Easing::outQuad : engine::Easing::outElastic;
  // The targets are absolute scales, hence the factor each.scale: the small head at 0.6 is pressed
  // to 0.63 by 0.54 and returns to 0.6 by 0.6.
  transMgr.to(head, {.time = poked ? 120. : 900., .easing = easing, .xScale = width, .yScale = height});
}

}  // namespace scenes
