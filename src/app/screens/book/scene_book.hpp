#pragma once
// A book of all courses on a table. A tap on a picture begins to build that friend, whose face looks on from a telly
// behind the book. No button of the app leads here yet; the player opens it as "book".

#include "app/screens/book/book.hpp"
#include "app/screens/book/home_show.hpp"
#include "app/screens/my_scene.hpp"
#include "app/screens/overlays.hpp"

namespace app {

class SceneBook : public MyScene {
  void onCreate() override;
  void addTable(engine::Group& place);
  void showOnTelly(const Course&);
  void choose(lib::TouchRectEvent::Phase, const Course&);

  struct Visit {
    NoSnow noSnow;
    std::shared_ptr<Book> book;
    std::shared_ptr<HomeShow> telly;
  };
  PerVisit<Visit> visit_{*this};
};

}  // namespace app
