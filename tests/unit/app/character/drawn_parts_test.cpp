/*
 * Checks parts drawn from skeleton files, alone and as members of a head: order and hit areas,
 * colours, shadows, scaling, gaze, blinking and emotions. The fixture puts one head on the stage
 * and put() adds members to it; the tests then move, touch or animate them and read back state,
 * bounds or pictures. Time passes only when a test runs frames, waits or updates a skeleton
 * itself, so what depends on animation needs one of these before it is checked.
 */
#include <gmock/gmock.h>

#include "app/character/paper_surface.hpp"
#include "app/character/spine_color_eye.hpp"
#include "app/character/spine_color_object.hpp"
#include "app/character/spine_container_object.hpp"
#include "character_fixture.hpp"
#include "lib/math/geometry.hpp"

namespace {

using namespace app;

struct DrawnParts : CharacterFixture {
  const std::shared_ptr<SpineContainerObject> head = show<SpineContainerObject>("face/1");
  // Declared after `head`, from which it is initialised; swapping the two would read a head that
  // does not exist yet.
  MemberContainer& members = *head->members();

  template <class T = SpineColorObject>
  std::shared_ptr<T> put(const char* name, Point onFace = {}) {
    auto part = std::make_shared<T>(name);
    part->setPosition(onFace);
    // The position set above is taken as a place on the face. addMember(), by contrast, keeps the
    // part where it is on the screen.
    members.addMemberInLocalPosition(part);
    return part;
  }
  static Point pupil(SpineColorEye& eye) {
    // Takes the origin of the bone through the skeleton to the spine's own space and from there to
    // the screen, so it follows both the animation and the transforms of the parents.
    return eye.spine()->toContent(eye.spine()->skeleton.findBone("eyeball")->world.apply({}));
  }
};

TEST_F(DrawnParts, MembersLieInTheOrderOfTheirTypesAndStayWhereTheyWereDropped) {
  head->setScale(0.5);
  head->setRotation(30);
  const auto hair = put("hair/1"), mouth = show<SpineColorObject>("mouth/1");
  const auto left = put<SpineColorEye>("eye/1_l"), right = put<SpineColorEye>("eye/1_r");
  // A point away from the origin also shows a wrong scale or rotation, which the origin alone
  // would hide once the mouth moves into the turned and halved head.
  const Point corner = mouth->toContent({50, 20});
  EXPECT_TRUE(members.addMember(mouth));
  EXPECT_FALSE(members.addMember(mouth));
  EXPECT_NEAR(mouth->toContent({50, 20}).x, corner.x, 1e-6);
  EXPECT_NEAR(mouth->toContent({50, 20}).y, corner.y, 1e-6);
  // The hair was added first and the mouth last, so the type decides; the two eyes share a type
  // and stay in the order of adding.
  EXPECT_THAT(members.children(), testing::ElementsAre(mouth, left, right, hair));

  // A member taken out this way stays on display, whereas remove() below takes the part off the
  // display and out of the count too.
  members.removeMember(*left);
  EXPECT_TRUE(left->isDisplayed());
  EXPECT_THAT(members.getMembersByKey(PartType::eye), testing::ElementsAre(right.get()));
  right->remove();
  EXPECT_EQ(members.getMembersCount(PartType::eye), 0);
}

TEST_F(DrawnParts, AHeadIsPickedUpByItsPaperAndItsMembersButNotByMouthOrNose) {
  // Eye and nose lie far above and below the face, so that its own paper cannot answer for them.
  const auto eye = put<SpineColorEye>("eye/1_l", {0, -900});
  const auto nose = put("nose/1", {0, 900});
  EXPECT_TRUE(head->shapeContains(head->main().toContent({})));
  // Nine units inside the corner of the paper's bounding box, which the outline of the face does
  // not reach.
  EXPECT_FALSE(
      head->shapeContains(head->main().toContent({head->main().width() / 2 - 9, head->main().height() / 2 - 9})));
  EXPECT_TRUE(head->shapeContains(eye->toContent({74, 74})));
  EXPECT_FALSE(eye->polygonContains(eye->toContent({})));
  EXPECT_TRUE(nose->shapeContains(nose->toContent({})));
  EXPECT_FALSE(head->shapeContains(nose->toContent({})));
  EXPECT_FALSE(show<SpineContainerObject>("face/1", PartOptions::playing())->shapeContains({768, 1024}));
}

TEST_F(DrawnParts, AThinPartHasRoomForAFinger) {
  const auto brow = show<SpineColorObject>("eyebrow/1_l");
  const PaperSurface& paper = *brow->surfaces().at(0);
  // With less than 130 in height the paper ends before 65 from its middle, so 68 is off the paper
  // but within the added room, and 72 is beyond both.
  ASSERT_LT(paper.view()->height(), 130);
  EXPECT_FALSE(paper.polygonContains(paper.toContent({0, 68})));
  EXPECT_TRUE(paper.shapeContains(paper.toContent({0, 68})));
  EXPECT_FALSE(paper.shapeContains(paper.toContent({0, 72})));
}

TEST_F(DrawnParts, TheRightOneOfAPairIsTheLeftOneMirroredOutlineAndAll) {
  const auto left = show<SpineColorObject>("horn/2_l"), right = show<SpineColorObject>("horn/2_r");
  left->setOutlineVisible(true);
  right->setOutlineVisible(true);
  EXPECT_EQ(right->spineName, "horn/2_r");
  // The two must differ before the mirroring, or the match below would prove nothing.
  EXPECT_GT(difference(pictureOf(*left), pictureOf(*right)), 0.1);
  right->setXScale(-1);
  EXPECT_LT(difference(pictureOf(*left), pictureOf(*right)), 0.001);
}

TEST_F(DrawnParts, APartialShowsOnlyItsOwnSlots) {
  const auto hand = show<SpinePartial>("roles1/princess", std::vector<Partial>{{"handL"}});
  // "leg" alone would take in both legs; the entry with false leaves out "legL", so "legR" and the
  // body remain.
  const auto both = show<SpinePartial>("roles1/princess", std::vector<Partial>{{"legL", false}, {"leg"}, {"body"}});
  EXPECT_EQ(hand->type, PartType::hand);
  ASSERT_FALSE(hand->surfaces().empty());
  size_t loose = 0;  // no slot here has the setting "fixed"
  hand->eachPart([&](PaperSurface& surface) { loose += surface.name.starts_with("handL"); });
  EXPECT_EQ(loose, hand->surfaces().size());
  EXPECT_FALSE(both->spine()->getChildByName("legL"));
  EXPECT_TRUE(both->spine()->getChildByName("legR") && both->spine()->getChildByName("body"));
}

TEST_F(DrawnParts, APartialIsSizedAtItsJointAndMayBeAnEmptyFrame) {
  const auto make = [&](const PartOptions& options) {
    return show<SpinePartial>("roles1/princess", std::vector<Partial>{{"handL"}}, options);
  };
  const auto hand = make({}), frame = make({.isVirtual = true});
  EXPECT_TRUE(frame->surfaces().empty());
  // A virtual partial draws nothing but must take up the same room as the real one.
  EXPECT_EQ(frame->contentBounds(), hand->contentBounds());

  const auto joint = [&] { return hand->spine()->toContent(hand->bones().at(0)->world.apply({})); };
  const Point shoulder = joint();
  const double width = hand->contentWidth();
  hand->setSpineScale(1.5);
  // The scaling is done about the first bone: the joint stays while the width grows by half. It is
  // kept apart from the part's own scale, so xScale() is still 1.
  EXPECT_EQ(joint(), shoulder);
  EXPECT_NEAR(hand->contentWidth(), 1.5 * width, 1e-6);
  EXPECT_EQ(hand->xScale(), 1);
}

TEST_F(DrawnParts, PaperMixesTheColourOfItsSlotWithItsOwn) {
  const auto nose = put("nose/1");
  PaperSurface& paper = *nose->surfaces().at(0);
  paper.setColor("#ffff00");
  nose->spine()->skeleton.color = {1, 0.5, 0.5};
  // Carries the skeleton's colour over to the view without letting time pass. The channels are
  // multiplied: (1, 1, 0) by (1, 0.5, 0.5) gives (1, 0.5, 0).
  nose->spine()->updateNow(0);
  EXPECT_EQ(paper.view()->color(), (engine::Color{1, 0.5, 0}));
  EXPECT_EQ(paper.color(), "#ffff00");
}

TEST_F(DrawnParts, AMouthIsColouredInByTouchAndKeepsItsColourWhileItOpens) {
  const auto mouth = put("mouth/1");
  const auto surfaces = mouth->surfaces();
  ASSERT_EQ(surfaces.size(), 2u);
  PaperSurface* touched = nullptr;
  std::vector<engine::ScopedSubscription> filling;
  for (PaperSurface* surface : surfaces)
    filling.emplace_back(surface->prepareToFill([&](PaperSurface& under) {
      touched = &under;
      // The callback gets only the paper that was touched; the linked ones, here both papers of
      // the mouth, have to be coloured along with it.
      for (PaperSurface* linked : mouth->findLinkedObjects(under)) linked->setColor("#00ff00");
    }));
  const auto plain = pictureOf(*mouth);
  down(mouth->toContent({0, 300}));
  EXPECT_FALSE(touched);
  down(mouth->toContent({}));
  ASSERT_TRUE(touched);
  for (const PaperSurface* surface : surfaces) EXPECT_EQ(surface->color(), "#00ff00");
  EXPECT_GT(difference(plain, pictureOf(*mouth)), 0.5);

  const Json data = mouth->toData();
  EXPECT_EQ(data["jsonFilename"], "mouth/1");
  const auto twin = put("mouth/1");
  twin->setColors(data["colors"].get<SpineColorObject::Colors>());
  // The colours alone carry the look over: once set on a fresh mouth, they give the same data as
  // the first.
  EXPECT_EQ(twin->toData(), data);
}

TEST_F(DrawnParts, APartTellsWhichPicturesItsSlotsOffer) {
  const auto nose = put("nose/1");
  EXPECT_TRUE(nose->getAllCustomAttaches().empty());
  engine::skeleton::SlotData offering;
  // The choices are read from the slot's name, where the setting follows a semicolon and its
  // values are split at the comma.
  offering.name = "nose;attach=red,blue";
  nose->spine()->skeleton.slots()[0].data = &offering;
  EXPECT_THAT(nose->getAllCustomAttaches(), testing::ElementsAre("red", "blue"));
}

TEST_F(DrawnParts, APartLeansTowardsWhatIsFarAndLoopsItsAnimationOnce) {
  const auto horn = put("horn/2_r"), mouth = put("mouth/1");
  const Point place = horn->spine()->contentBounds().centre();
  // At a distance of 5000, beyond the 1000 given, the part shifts by the full 30. At 20 it goes
  // back to its place: a share of 20 / 1000 would still be 0.6, far over the tolerance.
  horn->faceAt({5000, 0}, {}, 30, 1000);
  EXPECT_NEAR(horn->spine()->contentBounds().centre().x, place.x + 30, 0.01);
  horn->faceAt({20, 0}, {}, 30, 1000);
  EXPECT_NEAR(horn->spine()->contentBounds().centre().x, place.x, 0.01);
  EXPECT_TRUE(mouth->playDefault("greeting"));
  // Refused because the animation is already running, so a repeated call does not start it again.
  EXPECT_FALSE(mouth->playDefault("greeting"));
  EXPECT_FALSE(mouth->playDefault("no such animation"));
}

TEST_F(DrawnParts, AnEyeHasNoShadowWhileItBlinks) {
  const auto eye = put<SpineColorEye>("eye/1_l");
  const auto shadow = eye->surfaces().at(0)->shadow();
  eye->blink();
  // The shadow changes only when this is called, hence the second call after the animation is
  // cleared.
  eye->dealWithShadow();
  EXPECT_FALSE(shadow->visible());
  eye->spine()->state.clear();
  eye->dealWithShadow();
  EXPECT_TRUE(shadow->visible());
  EXPECT_NEAR(eye->getBounds().width(), 0.4 * eye->contentWidth(), 1e-6);
}

TEST_F(DrawnParts, AMemberCanBePutOnAPointOfTheFace) {
  const auto nose = std::make_shared<SpineColorObject>("nose/1");
  head->setScale(0.5);
  EXPECT_TRUE(members.addChildToMainRegion(nose, {100, -40}));
  // The point is in the face's own units, so the head's scale of 0.5 must not show in the nose's
  // position.
  EXPECT_LT(lib::distance(nose->position(), {100, -40}), 1e-6);
}

TEST_F(DrawnParts, APictureAndAPaperAreJoinedByTheEffectOfTheSlotOrOfTheWholeSkeleton) {
  const std::string effect = "composite=custom.alpha_mask", paper = ";paper=textures/large/1.jpg";
  const struct {
    std::string slot, whole;
    // The effect may stand in the slot's name or in the skeleton's config. In the third case the
    // slot's "composite=0" overrules the config; in the fourth neither names an effect, so the
    // paper alone joins nothing.
    bool joined;
  } cases[] = {
      {effect + paper, "", true}, {paper, effect, true}, {"composite=0" + paper, effect, false}, {paper, "", false}};
  for (const auto& [slot, whole, joined] : cases) {
    const std::string name = "lips;" + slot;
    const Json document = {{"skeleton", {{"config", whole}}},
                           {"bones", Json::array({{{"name", "root"}}})},
                           {"slots", Json::array({{{"name", name}, {"bone", "root"}, {"attachment", "mouth-shut"}}})},
                           {"skins", {{"default", {{name, {{"mouth-shut", {{"width", 100}, {"height", 50}}}}}}}}}};
    const SkeletonFile file("mouth/1", document);
    const engine::skeleton::Skeleton skeleton(file.data);
    const auto shape = createCompositePaint(file, skeleton.slots()[0]);
    // No shape at all also counts as not joined, and the && keeps effect() from being called on
    // it.
    EXPECT_EQ(shape && shape->effect()->name == "alpha_mask", joined) << slot << " " << whole;
  }
}

TEST_F(DrawnParts, AnotherShapeCanShowTheirPaper) {
  PaperSurface& paper = head->main();
  const auto old = paper.view();
  head->setScale(0.5);
  const auto sheet = run.stage->add<engine::Rectangle>(0, 0, 300, 200);
  paper.replaceView(sheet);
  // The old view is fitted to the new shape: it measures 300 on the screen although the head is
  // halved. Materials set from here on go to the new shape.
  EXPECT_NEAR(old->contentWidth(), 300, 1e-6);
  paper.changeMaterial("large/1");
  EXPECT_TRUE(sheet->texture());
}

TEST_F(DrawnParts, TheSliderSizesAPartWithinItsRange) {
  EXPECT_EQ(head->getScaleValue(), 0);
  head->setScale(1, 2);
  // The slider is added to the start scale of 1 and the sum is kept in range: -1 would give 0 and
  // is raised to 0.8, 1 would give 2 and is cut to 1.5. The height keeps its ratio of 2.
  for (const auto& [slider, scale] : {std::pair{-1.0, 0.8}, {1.0, 1.5}, {0.0, 1.0}}) {
    head->setScaleValue(slider);
    EXPECT_DOUBLE_EQ(head->xScale(), scale);
    EXPECT_DOUBLE_EQ(head->yScale(), 2 * scale);
    EXPECT_NEAR(head->getScaleValue(), scale - 1, 1e-9);
  }
  head->initScaleValue = 0.2;
  head->setScaleValue(-1);
  // With a start value of 0.2 the lowest setting gives 0.1, so the lower limit of 0.8 does not
  // hold for such small parts.
  EXPECT_DOUBLE_EQ(head->xScale(), 0.1);
}

TEST_F(DrawnParts, OutlineAndDropShadowLieBehindTheirPart) {
  const auto hand = show<SpinePartial>("roles1/princess", std::vector<Partial>{{"handR"}});
  put("hair/1", {300, -600});
  head->centering();
  for (CharacterPart* part : std::initializer_list<CharacterPart*>{head.get(), hand.get()}) {
    const auto plain = pictureOf(*part);
    const engine::Bounds box = part->contentBounds();
    part->setDropShadowVisible(true);
    EXPECT_EQ(part->contentBounds(), box);
    // A low tolerance finds the shadow and a high one in the next line bounds it: it must be
    // there, but only faintly.
    EXPECT_GT(difference(plain, pictureOf(*part), 4), 0);
    EXPECT_LT(difference(plain, pictureOf(*part), 60), 0.01);  // nothing sticks out
    // Turning the outline off takes the drop shadow away too: the picture must match the plain one
    // exactly.
    part->setOutlineVisible(false);
    EXPECT_EQ(difference(plain, pictureOf(*part), 0), 0);
  }
}

TEST_F(DrawnParts, AFadedPartLiesOnPaperAndAMouthFadesAsOnePicture) {
  const auto mouth = put("mouth/1"), nose = put("nose/1");
  for (const auto& part : {mouth, nose}) {
    part->setDropShadowVisible(true);
    auto& paper = dynamic_cast<engine::Shape&>(part->child(0));
    const auto plain = pictureOf(*part);
    part->setDragAlpha(0.4);
    EXPECT_EQ(paper.effect()->name, "tracing_paper");
    EXPECT_EQ(paper.alpha(), 1);
    // The mouth is hidden and shown at 0.4 as a picture within the paper's effect, so its
    // overlapping papers do not shine through each other. The nose keeps its spine visible and
    // fades that instead, with the effect's picture at 0.
    EXPECT_NEAR(paper.effectParameter("picture"), part == mouth ? 0.4 : 0, 1e-6);
    EXPECT_EQ(part->spine()->visible(), part != mouth);
    EXPECT_EQ(part->spine()->alpha(), part == mouth ? 1 : 0.4);
    part->setDragAlpha(1);
    EXPECT_EQ(difference(plain, pictureOf(*part), 0), 0);
  }
}

TEST_F(DrawnParts, APhotoBecomesTheMiddleOfTheFacesPaint) {
  const auto photo = run.stage->add<engine::Rectangle>(100, 100, 200, 200);
  photo->setColor({0, 0, 1});
  head->paint(photo);
  EXPECT_TRUE(photo->removed());
  EXPECT_TRUE(head->main().getPaint());
  // A box of 4 by 4 at a quarter of the size is one pixel, so these are the four bytes of opaque
  // blue.
  EXPECT_THAT(pictureOf(*head, engine::Bounds::around(head->main().toContent({}), {4, 4})).pixels,
              testing::ElementsAre(0, 0, 255, 255));
}

TEST_F(DrawnParts, BothEyesFollowATargetAndRestWhenItIsGone) {
  const auto eyes = {put<SpineColorEye>("eye/1_l", {-200, 0}), put<SpineColorEye>("eye/1_r", {200, 0})};
  const auto target = run.stage->add<engine::Group>();
  head->stareAt(target.get());
  std::vector<Point> rest;
  // Taken before any frame has run, while the pupils are still at rest.
  for (const auto& eye : eyes) rest.push_back(pupil(*eye));
  const auto expectLook = [&](Point way, const char* when) {
    // Eight frames of 250 give the pupils time to settle, so what is compared is where they end
    // and not the way there.
    for (int i = 0; i < 8; ++i) run.frame(250);  // slow frames must not make them tremble
    for (int i = 0; const auto& eye : eyes) {
      const Point look = pupil(*eye) - rest[i++];
      EXPECT_NEAR(look.x, way.x, 10) << when;
      EXPECT_NEAR(look.y, way.y, 10) << when;
    }
  };
  target->setPosition(members.toContent({600, 0}));
  expectLook({32, 0}, "right");
  target->setPosition(members.toContent({0, -600}));
  expectLook({0, -25}, "above");
  // Close to the middle between the eyes both look straight ahead and do not squint at the target.
  target->setPosition(members.toContent({50, 0}));
  expectLook({}, "between them");
  target->setPosition(members.toContent({-600, 0}));
  expectLook({-32, 0}, "left");
  target->remove();
  expectLook({}, "gone");
  head->stareAt(members.toContent({600, 0}));
  expectLook({32, 0}, "at a point");
  head->stareAt(nullptr);
  expectLook({}, "at nothing");
}

TEST_F(DrawnParts, APupilNeverLeavesItsEye) {
  const auto eye = show<SpineColorEye>("eye/1_r", PartOptions{.noEyeShadow = true});
  eye->setRotation(20);
  const auto straight = pictureOf(*eye);
  const engine::Bounds box = eye->contentBounds();
  // Moves the bone in its setup pose, not in its current one, so the shift lasts through the
  // frames that follow.
  eye->spine()->skeleton.findBone("eyeball")->setup.x += 110;
  wait(500);
  const auto aside = pictureOf(*eye);
  EXPECT_GT(difference(straight, aside), 0.2);
  EXPECT_EQ(eye->contentBounds(), box);
  int outside = 0;
  // Counts pixels that were clear with the eye looking straight and are now more than faintly
  // covered; one would mean that the pupil shows beyond the eye.
  for (size_t i = 3; i < aside.pixels.size(); i += 4) outside += straight.pixels[i] == 0 && aside.pixels[i] > 60;
  EXPECT_EQ(outside, 0);
}

TEST_F(DrawnParts, EyesBlinkTogetherOnceTheyMay) {
  const auto left = put<SpineColorEye>("eye/1_l"), right = put<SpineColorEye>("eye/1_r");
  head->setVisible(false);
  wait(5100);
  EXPECT_FALSE(left->spine()->state.isPlaying());
  head->setEyeBlinkable(true);
  int frames = 0;
  while (!left->spine()->state.isPlaying() && ++frames <= 300) run.frame();
  // If no blink comes, the loop stops with `frames` at 301 and the upper limit fails, so the test
  // cannot hang.
  EXPECT_THAT(frames, testing::AllOf(testing::Ge(100), testing::Le(300)));
  EXPECT_TRUE(right->spine()->state.isPlaying());

  members.playEmotion("scare");
  left->blink();
  // A blink must not replace an emotion that is already playing.
  EXPECT_EQ(left->spine()->state.current(0)->animation->name, "scare");
}

TEST_F(DrawnParts, AnEmotionTellsWhenItsLongestPartEnds) {
  const auto eye = put<SpineColorEye>("eye/1_l");
  const auto mouth = put("mouth/1");
  int ends = 0;
  const auto count = [&] { ++ends; };
  const double length = std::max(eye->spine()->duration("greeting"), mouth->spine()->duration("greeting"));
  EXPECT_TRUE(members.playEmotion("greeting", {.timeScale = 0.5, .onComplete = count}));
  // Half speed doubles the time: a length of 1000 ends at 2000. This stops 100 short, the pause
  // adds nothing, and the 200 after resume() pass the end.
  wait(length * 2 - 100);
  EXPECT_EQ(ends, 0);
  members.pause();
  wait(500);
  EXPECT_EQ(ends, 0);
  members.resume();
  wait(200);
  EXPECT_EQ(ends, 1);
  members.endEmotion();
  wait(300);
  EXPECT_FALSE(mouth->spine()->state.isPlaying());
  EXPECT_FALSE(members.playEmotion("no such emotion", {.onComplete = count}));
  // Neither endEmotion() nor the emotion that nobody has may call the callback again.
  EXPECT_EQ(ends, 1);
}

TEST_F(DrawnParts, AnEmotionIsNotEndedByTheOneBefore) {
  int ends = 0;
  const auto eye = put<SpineColorEye>("eye/1_l");
  members.playEmotion("blink", {.onComplete = [&] { ++ends; }});
  members.removeMember(*eye);  // so it has no share in the next one
  put("mouth/1");
  members.playEmotion("greeting");
  // The removed eye still runs its old blink to the end on its own. That must not reach the
  // callback, since "greeting" has taken over.
  eye->spine()->updateNow(5000);
  EXPECT_EQ(ends, 0);
}

TEST_F(DrawnParts, AnEmotionThatNobodyHasLetsTheOneBeforeEnd) {
  int ends = 0;
  const auto eye = put<SpineColorEye>("eye/1_l");
  members.playEmotion("blink", {.onComplete = [&] { ++ends; }});
  // No member can play this one, so the blink stays in charge and its callback still comes when
  // the eye is done.
  members.playEmotion("no such emotion");
  eye->spine()->updateNow(5000);
  EXPECT_EQ(ends, 1);
}

}  // namespace
