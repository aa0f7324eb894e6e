#include "toolkit_pages.hpp"

#include "app/character/draw_config.hpp"
#include "app/controls/animation.hpp"
#include "app/controls/digit_pager.hpp"
#include "app/controls/grids.hpp"
#include "app/controls/hide_button.hpp"
#include "app/controls/matching.hpp"
#include "app/controls/noise_point.hpp"
#include "app/controls/time_line.hpp"
#include "app/games/time_bar.hpp"
#include "app/painting/material.hpp"
#include "app/screens/loading.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/controls/button_bar.hpp"
#include "lib/controls/confirm_button.hpp"
#include "lib/controls/dragable_scroll_view.hpp"
#include "lib/controls/easy_button.hpp"
#include "lib/controls/page.hpp"
#include "lib/core/toggler.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/magnet.hpp"
#include "lib/graphics/sprite_sheet_packer.hpp"
#include "lib/touch/endless_moving.hpp"
#include "lib/touch/mtouch_dragger.hpp"
#include "lib/touch/tap.hpp"
#include "wall.hpp"

namespace scenes {
namespace {

using namespace engine;
using lib::Component, lib::Context;

constexpr Size windowSize{630, 400};

std::string common(const std::string& file) { return "assets/images/scene/common/" + file; }
std::string face(const std::string& part) { return "assets/thumbnails/" + part + ".png"; }

std::shared_ptr<Image> addFacePart(Group& parent, const std::string& part, Point at, double size = 180) {
  auto image = lib::app().images->newImageRect(parent, face(part));
  lib::zoomObject(*image, {size, size});
  image->setPosition(at);
  return image;
}

/// Adds a thing that does something when it is tapped.
std::shared_ptr<Image> addToy(Context& ctx, Group& parent, const std::string& part, Point at,
                              const std::function<void(DisplayObject&)>& onTap) {
  auto toy = addFacePart(parent, part, at);
  toy->name = part;
  std::erase(toy->name, '/');  // which separates names in a path
  Component::add<lib::Tap>(*toy, {.onTapEnded = [&ctx, onTap](lib::Tap& tap) {
    ctx.sndMgr->tap();
    onTap(tap.target());
  }});
  return toy;
}

ToolkitPagesScene::Board buttons() {
  const auto sound = [](Context& ctx) { return [&ctx] { ctx.sndMgr->tap(); }; };
  return {"Buttons",
          {{"widget::newHoverButton",
            [=](Context& ctx, Group& window) {
              lib::widget::newHoverButton(window, common("next.png"), sound(ctx), {})->name = "hover";
            }},
           {"widget::newBreathableButton",
            [=](Context& ctx, Group& window) {
              lib::widget::newBreathableButton(ctx, window, common("back1.png"), "", sound(ctx), {});
            }},
           {"widget::newSwitchButton",
            [](Context& ctx, Group& window) {
              const auto back = [](lib::ButtonEvent event) {
                static_cast<lib::SwitchButton&>(*event.target.parent()).switchBack();
              };
              const auto button =
                  lib::widget::newSwitchButton(ctx, common("confirm1.png"), common("ui7-icon-x.png"), {}, back);
              window.insert(button);
              button->button(1).name = "yes";
              button->button(2).name = "no";
            }},
           {"ButtonBar",
            [=](Context& ctx, Group& window) {
              std::vector<lib::BarButton> entries;
              for (int i = 0; i < 4; ++i) {
                const std::string part = face("nose/" + std::to_string(i + 1));
                entries.push_back({.position = {(i - 1.5) * 150, 0},
                                   .defaultList = {{part, 0.5}},
                                   .overList = {{part, 0.8}},
                                   .selected = i == 1,
                                   .onPress = sound(ctx)});
              }
              window.add<lib::ButtonBar>(entries)->name = "bar";
            }},
           {"HideButton",
            [](Context& ctx, Group& window) {
              const auto drawer = window.add<app::HideButton>(
                  ctx, app::HideButton::Options{.appear = {0, 90}, .hide = {0, 270}, .hideTime = 4000});
              drawer->name = "drawer";
              addWall(*drawer, "large/305", Bounds::around({}, {560, 240}));
              for (int i = 0; i < 3; ++i)
                addFacePart(*drawer, "mouth/" + std::to_string(i + 1), {(i - 1) * 180.0, 10}, 140);
              drawer->setTouchHide();
            }},
           {"ui::newLabel", [](Context&, Group& window) {
              for (const auto& [text, align, y] : {std::tuple{"left", Align::left, -120.0},
                                                   {"centre", Align::centre, -40.0},
                                                   {"right", Align::right, 40.0}})
                lib::ui::newLabel(window, {.bounds = {-260, y, 260, y + 80},
                                           .text = text,
                                           .align = align,
                                           .font = Font::app,
                                           .size = 60,
                                           .textColor = lib::hexColor("#3B2A26")});
            }}}};
}

ToolkitPagesScene::Board animations() {
  namespace Animation = app::Animation;
  return {
      "Animations (tap)",
      {{"blink",
        [](Context& ctx, Group& window) {
          Animation::blink(*addFacePart(window, "nose/10", {}), 300, Animation::forever, &ctx.transMgr);
        }},
       {"flipX, flipY, Toggler",
        [](Context& ctx, Group& window) {
          using Flip = void (*)(DisplayObject&, double, double, std::function<void()>);
          const auto turns = std::make_shared<lib::Toggler<Flip>>(Animation::flipX, Animation::flipY);
          addToy(ctx, window, "glasses/1", {},
                 [turns](DisplayObject& toy) { turns->toggle()(toy, std::abs(toy.xScale()), 150, {}); });
        }},
       {"moveOut, moveIn",
        [](Context& ctx, Group& window) {
          Animation::Objects parts;
          for (int i = 0; i < 4; ++i)
            parts.push_back(addFacePart(window, "eye/" + std::to_string(i + 2) + "_l", {(i - 1.5) * 140, -90}, 120));
          addToy(ctx, window, "mouth/2", {0, 90}, [parts](DisplayObject&) {
            Animation::moveOut(parts);
            Animation::moveIn(parts);
          });
        }},
       {"moveOutComplex, moveIn",
        [](Context& ctx, Group& window) {
          Animation::Objects parts;
          for (int i = 0; i < 6; ++i) {
            const double angle = toRadians(60 * i);
            parts.push_back(addFacePart(window, "nose/" + std::to_string(i + 1),
                                        {200 * std::cos(angle), 140 * std::sin(angle)}, 90));
          }
          addToy(ctx, window, "nose/8", {}, [parts](DisplayObject& toy) {
            Animation::moveOutComplex(toy.toContent({}), parts, 400, [parts] { Animation::moveIn(parts, 400); });
          });
        }},
       {"animationLeftAndRight, animationUpAndDown",
        [](Context& ctx, Group& window) {
          addToy(ctx, window, "mouth/4", {-150, 0},
                 [](DisplayObject& toy) { Animation::animationLeftAndRight(toy, 150, -210, -150, 2); });
          addToy(ctx, window, "mouth/5", {150, 0},
                 [](DisplayObject& toy) { Animation::animationUpAndDown(toy, 150, -60, 0, 2); });
        }},
       {"groupTransitionTo", [](Context& ctx, Group& window) {
          addToy(ctx, window, "glasses/3", {-180, 0}, [&window](DisplayObject& toy) {
            const double side = toy.x() < 0 ? 180 : -180;
            Animation::groupTransitionTo(toy, window.toContent({side, 0}), toy.xScale(), {.time = 300});
          });
        }}}};
}

ToolkitPagesScene::Board fingers() {
  return {"Fingers",
          {{"MDrag",
            [](Context&, Group& window) {
              auto& dragger = window.data<lib::MDrag>();
              for (int i = 0; i < 2; ++i) {
                const auto part = addFacePart(window, "glasses/" + std::to_string(i + 4), {(i - 0.5) * 300, 0});
                part->name = "dragged";
                dragger.addObject(*part);
              }
            }},
           {"Jigsaw",
            [](Context& ctx, Group& window) {
              const auto edges = window.add<Group>();
              app::Jigsaw puzzle(ctx, *edges, [&ctx] { ctx.sndMgr->flip(); });
              for (int i = 0; i < 2; ++i) {
                const std::string part = "eye/" + std::to_string(i + 5) + "_l";
                const auto edge = addFacePart(*edges, part, {(i - 0.5) * 300, 100}, 150);
                edge->setColor({0, 0, 0, 0.3});
                const auto piece = addFacePart(window, part, {(0.5 - i) * 300, -100}, 150);
                edge->name = piece->name = "piece" + std::to_string(i + 1);
                puzzle.moveTouch(*piece);
              }
            }},
           {"addBugTouch",
            [](Context& ctx, Group& window) {
              const auto counter = window.add<Text>("x0", 250, -160, Font::app, 60);
              counter->name = "pairs";
              counter->setColor(lib::hexColor("#3B2A26"));
              const Point middle = window.toContent({});
              for (int i = 0; i < 4; ++i) {
                const std::string kind = std::to_string(i % 2 + 9);
                const auto bug = addFacePart(window, "nose/" + kind, {(i - 1.5) * 150, i % 2 * 80.0}, 110);
                bug->name = "bug" + std::to_string(i + 1);
                app::addBugTouch(ctx, *bug, kind, *counter, Bounds::around(middle, windowSize));
              }
            }},
           {"EndlessMoving",
            [](Context& ctx, Group& window) {
              const auto row = window.add<Group>();
              for (int i = 0; i < 12; ++i)
                addFacePart(*row, "mouth/" + std::to_string(i + 1), {(i - 5.5) * 190, 0}, 180);
              Component::add<lib::EndlessMoving>(*row, {.context = &ctx, .speed = 2});
            }},
           {"Grids",
            [](Context&, Group& window) {
              const auto grid = std::make_shared<app::Grids>(Bounds::around({}, {600, 360}), Size{60, 60});
              const auto marks = window.add<Group>();
              grid->draw(window);
              const auto area = lib::newTouchArea(window, Bounds::around({}, {600, 360}));
              area->listen<TouchEvent>([grid, marks, &window](TouchEvent& event) {
                const auto* cell = grid->gridInPos(window.toLocal(event.point()));
                if (!cell) return false;
                marks->clear();
                for (const auto& near : grid->getNeighbor(cell->row, cell->column, 0))
                  marks->add<Rectangle>(near.centre.x, near.centre.y, 56, 56)
                      ->setColor(lib::hexColor(near.id == cell->id ? "#E4572E" : "#F2B84B"));
                return true;
              });
            }},
           {"Magnet", [](Context&, Group& window) {
              using enum lib::Magnet;
              const auto frame = window.add<Container>(560, 340);
              addWall(*frame, "large/3", frame->localBounds());
              for (const auto magnet : {topLeft, topCenter, topRight, centerLeft, center, centerRight, bottomLeft,
                                        bottomCenter, bottomRight})
                lib::alignTo(magnet, *addFacePart(*frame, "nose/3", {}, 70), {10, 10});
            }}}};
}

ToolkitPagesScene::Board lists() {
  return {
      "Lists and pages",
      {{"DragableScrollView",
        [](Context&, Group& window) {
          const auto list =
              window.add<lib::DragableScrollView>(lib::ScrollOptions{.width = 600, .height = 220, .padding = {20, 20}});
          list->name = "cards";
          const auto table = window.add<Group>();
          list->addListBkg(std::make_shared<app::Material>(app::DrawConfig::getTexturePath("large/305"), 600, 220),
                           true);
          list->attachNewCardRender([table](DisplayObject& card) {
            const auto copy = addFacePart(*table, "mouth/" + card.name, {});
            copy->name = "copy";
            return copy;
          });
          list->onDragRelease([](DisplayObject&) { return false; });
          list->attachCardRender(
              [](int index) {
                auto card = std::make_shared<Group>();
                card->name = std::to_string(index);
                addFacePart(*card, "mouth/" + card->name, {});
                return card;
              },
              10, 20);
          list->lockItem(2);
          list->roll(300, 700);
        }},
       {"PagerSlideView, DigitPager",
        [](Context& ctx, Group& window) {
          const auto grid = window.add<lib::PagerSlideView>(lib::PagerOptions{
              .width = 600, .height = 280, .columns = 3, .recordNum = 13, .oneFinger = true, .dragThreshold = 10});
          grid->name = "grid";
          grid->setY(-50);
          grid->attachCellRender([](const lib::PagerSlideViewCell& cell) {
            auto card = std::make_shared<Group>();
            addFacePart(*card, "mouth/" + std::to_string(cell.id), {});
            return card;
          });
          addWall(window, "large/2", Bounds::around({0, 150}, {260, 90}));
          const auto digits = window.add<app::DigitPager>();
          digits->name = "digits";
          digits->setY(150);
          digits->follow(*grid);
          grid->addFlipListener([&ctx] { ctx.sndMgr->flip(); });
          grid->render();
        }},
       {"Page",
        [](Context& ctx, Group& window) {
          for (int i = 0; i < 2; ++i) {
            const auto page = window.add<lib::Page>(lib::PageOptions{.width = 260, .height = 340, .depth = 40});
            page->name = "page" + std::to_string(i + 1);
            const auto paper = [](const char* name) {
              return run().textures->load("assets/images/textures/thumbnail/" + std::string(name) + ".jpg");
            };
            page->setFrontAndBackImages(paper(i ? "1810" : "2510"), paper("2510"));
            page->zOrder = 2 - i;
            page->updateWidth();
            page->enableTouch();
            page->addTouchRect({-60, -60, 60, 60}, lib::PageSide::front);
            page->listen<lib::TouchRectEvent>([&ctx](lib::TouchRectEvent& event) {
              if (event.phase == lib::TouchRectEvent::release) ctx.sndMgr->tap();
            });
            page->listen<lib::PageEvent>([&ctx](lib::PageEvent& event) {
              if (event.phase != lib::PagePhase::crossed) return;
              ctx.sndMgr->flip();
              event.page.toFront();
            });
          }
        }},
       {"SpritePacker",
        [](Context&, Group& window) {
          lib::SpritePacker packer("packed", Directory::temporary);
          for (const char* file : {"next.png", "confirm1.png", "ui7-icon-x.png", "back1.png", "back.png", "card.png"}) {
            const auto ground = std::make_shared<Group>();
            packer.addImage(lib::app().images->newImageRect(*ground, common(file)));
          }
          packer.pack();
          if (const auto written = packer.write_sprite_file(); !written) throw Error(written.error);
          const auto sheet = window.add<Image>(run().textures->load("packed.png", Directory::temporary));
          lib::zoomObject(*sheet, {600, 380});
        }},
       {"newSmoothRect, newExpandedImageRect",
        [](Context&, Group& window) {
          const auto smooth = lib::newSmoothRect(-150, 0, 200, 200);
          smooth->setColor(lib::hexColor("#3E9FAA"));
          window.insert(smooth);
          lib::app().images->newExpandedImageRect(window, face("nose/4"), 60, {150, 0})->setStroke(3, {1, 0, 0});
        }},
       {"getImgEdgeShape", [](Context&, Group& window) {
          const auto part = lib::app().images->newImageRect(window, face("glasses/2"));
          const auto outline = lib::app().images->getImgEdgeShape(face("glasses/2"), {part->width(), part->height()});
          for (const Point point : outline) window.add<Circle>(point.x, point.y, 5)->setColor(lib::hexColor("#E4572E"));
        }}}};
}

ToolkitPagesScene::Board games() {
  const auto splash = [](const std::string& name) {
    return ToolkitPagesScene::Station{
        name, [name](Context&, Group& window) {
          const auto sprite = lib::app().images->newSprite("assets/images/sprite/animations/" + name + ".json");
          window.insert(sprite);
          sprite->name = name;
          sprite->play();
          sprite->listen<TouchEvent>([&sprite = *sprite](TouchEvent& event) {
            if (event.phase == TouchPhase::began) sprite.play();
            return true;
          });
        }};
  };
  return {"Games (tap)",
          {splash("spray1"),
           splash("spray2"),
           splash("spray"),
           {"TimeLine",
            [](Context&, Group& window) {
              const auto fuse = window.add<app::TimeLine>(5000);
              fuse->name = "fuse";
              fuse->setScale(0.8);
              fuse->setX(-50);
              fuse->own(run().events.listen<FrameEvent>([&fuse = *fuse](auto& frame) { fuse.clock(frame.delta); }));
            }},
           {"TimeBar",
            [](Context&, Group& window) {
              const auto bar = window.add<app::TimeBar>(5000);
              lib::zoomObject(*bar, {600, 300});
              bar->own(run().events.listen<FrameEvent>([&bar = *bar](auto& frame) { bar.update(frame.delta); }));
            }},
           {"NoisePoint", [](Context& ctx, Group& window) {
              addToy(ctx, window, "eye/3_l", {}, [&ctx](DisplayObject&) {
                const auto noise = run().stage->add<app::NoisePoint>();
                noise->name = "noise";
                ctx.timerMgr.setTimeout(700, [noise] { noise->remove(); });
              });
            }}}};
}

}  // namespace

void ToolkitPagesScene::onCreate() {
  addWall(view(), "large/9019");
  board_ = view().add<Group>();
  addTopLeftButton(view(), common("back"), [this] { showBoard(shown_ - 1); })->name = "back";
  const auto next = lib::widget::newHoverButton(view(), common("next.png"), guard([this] { sndMgr->tap(); }),
                                                [this] { showBoard(shown_ + 1); });
  next->name = "next";
  lib::alignTo(lib::Magnet::topRight, *next, {20, 20});
  showBoard(shown_);
  app::Loading::destroy();
}

void ToolkitPagesScene::showBoard(int number) {
  const std::vector<Board> boards{buttons(), animations(), fingers(), lists(), games()};
  if (number < 0 || number >= std::ssize(boards))
    return app::Loading::start(
        [scene = number < 0 ? "toolkit_night" : "toolkit_painting"] { app::gotoScene({scene}); });
  shown_ = number;
  const auto& screen = lib::app().screen;
  const auto board = board_.lock();
  board->clear();
  const auto write = [&](const std::string& text, Point at, double size) {
    const auto line = board->add<Text>(text, at.x, at.y, Font::app, size);
    line->setColor(lib::hexColor("#3B2A26"));
    return line;
  };
  write(boards[number].title, {screen.cx, screen.t + 130}, 80)->name = "title";
  for (int i = 0; const Station& station : boards[number].stations) {
    const Point middle{screen.cx + (i % 2 - 0.5) * 720, 520 + i / 2 * 580.0};
    lib::app().images->newImageRect(*board, common("card.png"))->setPosition({middle.x, middle.y + 30});
    const auto window = board->add<Container>(windowSize.width, windowSize.height);
    window->setPosition(middle);
    station.build(*this, *window);
    const auto name = write(station.name, {middle.x, middle.y + windowSize.height / 2 + 38}, 38);
    lib::zoomObject(*name, windowSize, lib::Fit::clampToWidth);
    ++i;
  }
}

}  // namespace scenes
