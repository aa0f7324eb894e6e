/*
 * Turns the text of a scene request into the SceneInfo that opens it. One table drives all three
 * public functions: add() registers the entries that have a maker, named() finds an entry and
 * interprets the text after the colon, and overview() prints the entries as help. The helpers
 * before the table check that text against what exists and convert it into parameters; they throw
 * a runtime_error that lists the choices. The table is built anew on each call, while folders are
 * searched only when an entry's own functions run.
 */
#include "scenes.hpp"

#include <algorithm>
#include <functional>
#include <map>
#include <stdexcept>
#include <vector>

#include "../options.hpp"
#include "ads.hpp"
#include "app/character/draw_config.hpp"
#include "app/screens/book/scene_book.hpp"
#include "app/screens/play/show_page.hpp"
#include "app/works/cars.hpp"
#include "app/works/course.hpp"
#include "blocks.hpp"
#include "colouring.hpp"
#include "config/games.hpp"
#include "documents.hpp"
#include "effects.hpp"
#include "engine.hpp"
#include "engine/files/files.hpp"
#include "engine/run.hpp"
#include "engine/scene/scenes.hpp"
#include "example.hpp"
#include "eye.hpp"
#include "fills.hpp"
#include "layout.hpp"
#include "levels.hpp"
#include "lib/app.hpp"
#include "painting.hpp"
#include "parade.hpp"
#include "popups.hpp"
#include "rig.hpp"
#include "road.hpp"
#include "score.hpp"
#include "skeleton.hpp"
#include "stage.hpp"
#include "throw.hpp"
#include "toolkit.hpp"
#include "toolkit_pages.hpp"
#include "traffic_light.hpp"
#include "workshop.hpp"

namespace scenes {
namespace {

using app::SceneData, app::SceneInfo;
using Names = std::vector<std::string>;

// A row of the table, filled by position, so the order of the fields matters: an empty pair of
// braces in a row skips a maker or an open function. When both functions are present, named() runs
// documents first, and open sees only text that passed the check.
struct Entry {
  std::string name, line;
  /// Null for the app's own screens, which are registered by the app.
  engine::Scenes::Maker make = nullptr;
  /// Takes what follows the colon. Without it, the scene of that name gets this text as its parameter.
  std::function<SceneInfo(const std::string& what)> open = nullptr;
  /// The documents that can follow the colon, one of which must.
  std::function<Names()> documents = nullptr;
};

template <class Scene>
std::unique_ptr<engine::Scene> make() {
  return std::make_unique<Scene>();
}

/// Throws with all that exist, unless it is one of them.
void checkIsOneOf(const Names& known, const std::string& what, const std::string& usage) {
  // The comparison is exact, including upper and lower case, and a match returns before the list
  // for the message is put together.
  if (std::ranges::count(known, what) > 0) return;
  std::string list;
  for (const std::string& name : known) list += " " + name;
  throw std::runtime_error("\"" + usage + "\" needs one of these:" + list);
}

/// Returns the keys of all courses that have a model.
Names courses() {
  Names keys;
  // Free courses are left out, so workOf() and score() refuse their keys.
  for (const app::Course& course : app::allCourses())
    if (!course.isFree()) keys.push_back(course.key);
  return keys;
}

/// Returns a saved work for "data/WORK", and else the sample of a course: without a key, of course 5.
app::CharacterSource workOf(const std::string& what) {
  // The default goes through the same check as a typed key, so course 5 has to be among courses().
  if (what.empty()) return workOf("5");
  Names known = courses();
  // Saved works get their prefix here, so that one list serves both the check and the message, and
  // a course key cannot be confused with a work of the same name.
  for (const std::string& work : engine::run().files->list("data")) known.push_back("data/" + work);
  checkIsOneOf(known, what, ":COURSE or :data/WORK");
  // A work becomes a folder with a slash at its end, "data/7" giving "data/7/", whereas a plain
  // "7" is taken as the key of a course.
  return what.starts_with("data/") ? app::CharacterSource{what + "/"} : app::Course{what}.source();
}

// Chooses between three ways into the editor: no text opens a free build, "5" builds after course
// 5, and "data/7" edits that saved work. workOf() has already thrown for anything unknown by the
// time the prefix is tested.
SceneInfo editor(const std::string& what) {
  if (what.empty()) return SceneInfo::draw();
  const app::CharacterSource character = workOf(what);
  return SceneInfo::draw({}, what.starts_with("data/") ? SceneData::reedit(character) : SceneData::course(character));
}

SceneInfo result(const std::string& score) {
  // Without a score an empty optional is passed instead of 0, so the two cases stay distinct. The
  // character is the sample of course 5 either way.
  return SceneInfo::draw_complete({}, workOf("5"), score.empty() ? std::optional<double>() : player::readNumber(score));
}

// Counts from 1, and takes the first car when there is no text. With three cars, "3" returns
// cars[2], and "0" or "4" throws. An empty list throws too, since 1 is then already too large.
app::CarSource sampleCar(const std::string& number) {
  const auto cars = app::sampleCars();
  const int index = number.empty() ? 1 : int(player::readNumber(number));
  if (index < 1 || index > std::ssize(cars))
    throw std::runtime_error("the cars are numbered from 1 to " + std::to_string(cars.size()));
  return cars[index - 1];
}

// Reads "ROAD" or "ROAD:CAR". For "2:3" the colon is at 1, so levelID becomes 2 and the third
// sample car is the work. For "2" there is no colon, and substr() up to npos takes the whole text.
// Whatever is not given keeps the default of CarParams.
SceneInfo car(const std::string& what) {
  app::CarParams params;
  const size_t colon = what.find(':');
  if (!what.empty()) params.levelID = int(player::readNumber(what.substr(0, colon)));
  if (colon != what.npos) params.work = sampleCar(what.substr(colon + 1));
  return SceneInfo::car(params);
}

/// Returns the names of all levels in a folder, without what they begin with.
Names levelsIn(const std::string& folder, const std::string& prefix = "") {
  // With the prefix "level", a document named "level7" is listed as "7", and one that begins
  // otherwise is dropped. RoadScene puts "level" in front again, so the two must agree.
  Names names;
  for (const Document& level : documentsIn(folder, ".pqms"))
    if (level.name.starts_with(prefix)) names.push_back(level.name.substr(prefix.size()));
  return names;
}

/// Returns the names of all layout documents.
Names layouts() {
  // The names are the folders relative to this root: "assets/psd/show" becomes "show". The 1 added
  // to the length skips the slash, so each document has to lie in a folder below the root.
  const std::string root = "assets/psd";
  Names names;
  for (const Document& layout : documentsIn(root, "layout.json"))
    names.push_back(layout.folder.substr(root.size() + 1));
  return names;
}

SceneInfo photo(const std::string& cover) {
  // Heads come first: the name of one becomes the path of its main picture, while other covers are
  // passed on by name.
  const auto heads = app::drawConfig().partsList(app::PartType::face);
  if (std::ranges::count(heads, cover) > 0)
    return {"photo", WorkshopParams{"assets/spine/shape/face/" + cover + "/images/main.png"}};
  Names covers{"", "circle", "rect", "plain"};
  // A head has already returned above; the heads are added so that the message for an unknown
  // cover names them as well.
  covers.insert(covers.end(), heads.begin(), heads.end());
  checkIsOneOf(covers, cover, "photo:COVER");
  return {"photo", WorkshopParams{cover}};
}

SceneInfo cut(const std::string& type) {
  checkIsOneOf(
      {"", "face", "eye", "mouth", "nose", "hair", "eyebrow", "beard", "horn", "glasses", "body", "hand", "leg"}, type,
      "cut:TYPE");
  return {"cut", WorkshopParams{type}};
}

SceneInfo score(const std::string& what) {
  // In "5:data/7" the model is course 5 and the build is the saved work. With "5" alone the
  // course's sample is compared with itself, and with "5:" the build falls back on workOf()'s
  // default.
  const size_t colon = what.find(':');
  const std::string course = what.substr(0, colon);
  // The model is checked against the courses alone, which is narrower than workOf(), so a saved
  // work can only be the build.
  checkIsOneOf(courses(), course, "score:COURSE:BUILD");
  return {"score", ScoreParams{workOf(course), workOf(colon == what.npos ? course : what.substr(colon + 1))}};
}

std::vector<Entry> table() {
  // A row with neither function hands its text to the scene unchecked, as "stage" does. The
  // functions run when named() picks their row, not while the table is built.
  std::vector<Entry> entries = {
      {"home", "the home screen", {}, [](auto&) { return SceneInfo::home(); }},
      {"select", "the list of courses", {}, [](auto&) { return SceneInfo::select(); }},
      {"gallery", "the child's own works", {}, [](auto&) { return SceneInfo::gallery(); }},
      {"webview", "the online gallery", {}, [](auto&) { return SceneInfo::webview(); }},
      {"book", "a book of all courses, with a page to turn for each; :first is the very first visit",
       make<app::SceneBook>,
       [](auto& what) {
         // Resolving the name already changes the app's configuration, before the scene exists.
         // The flag is written in both cases, so a request without "first" clears it again.
         lib::app().config.firstEnteredSceneHome = what == "first";
         return SceneInfo{"book"};
       }},
      {"ads", "the banners and pictures of the maker's other apps, one after the other", make<AdsScene>},
      {"editor", "a free build; :COURSE builds after a model, :data/WORK edits a work again", {}, editor},
      {"result", "the screen after a build; :SCORE, up to 100, gives stars", {}, result},
      {"car", "the car game on a random road; :ROAD or :ROAD:CAR choose", {}, car},
      {"level_select",
       "the levels of the car game; :CAR chooses what to drive",
       {},
       [](auto& number) { return SceneInfo::level_select({}, sampleCar(number)); }},
      {"car_parade", "the sample cars roll over a rainbow", make<ParadeScene>},
      {"road",
       "a piece of a road, which a finger drags along",
       make<RoadScene>,
       {},
       [] { return levelsIn("assets/levels/road", "level"); }},
      {"levels", "a level to play with", make<LevelsScene>, {}, [] { return levelsIn("assets/levels"); }},
      {"layout", "a layout document as a screen", make<LayoutScene>, {}, layouts},
      {"popups", "popups that need a whole game first, or that no screen opens", make<PopupsScene>},
      {"traffic_light", "a state machine to touch, a button, and a duck that heeds them", make<TrafficLightScene>},
      {"blocks", "a duck in the snow, which swipes steer: blocks for games at work", make<BlocksScene>},
      {"throw",
       "a level to throw tomatoes at, by a tap or with a slingshot",
       make<ThrowScene>,
       {},
       [] { return levelsIn("assets/levels"); }},
      {"stage", "any character in any dance; :DANCE begins with that one", make<StageScene>},
      {"play_page", "a friend with things to eat, to play on and to unpack; :COURSE or :data/WORK choose",
       make<app::ShowPage>, [](auto& what) { return SceneInfo{"play_page", workOf(what)}; }},
      {"colour_part", "a part of a face, coloured in with the pens", make<ColourPartScene>},
      {"papers", "a friend that takes another paper wherever it is touched; :COURSE or :data/WORK choose",
       make<PapersScene>, [](auto& what) { return SceneInfo{"papers", workOf(what)}; }},
      {"eye", "two heads whose eyes follow a finger, and flinch from it", make<EyeScene>},
      {"skeleton",
       "one skeleton alone; a touch plays its next animation",
       make<SkeletonScene>,
       {},
       [] {
         Names names;
         const std::string root = "assets/spine/shape", inner = "/export";
         // Cuts the root with its slash off the front and "/export" off the end:
         // "assets/spine/shape/hand/a/export" becomes "hand/a". The end is removed by its length
         // without being compared, so it relies on the folders ending that way.
         for (const Document& each : documentsIn(root, "skeleton.json"))
           names.push_back(each.folder.substr(root.size() + 1, each.folder.size() - root.size() - 1 - inner.size()));
         return names;
       }},
      {"rig", "a friend that dances as a finger has rearranged it; :COURSE or :data/WORK choose", make<RigScene>,
       [](auto& what) { return SceneInfo{"rig", workOf(what)}; }},
      {"photo", "the face photo; :circle, :rect or :plain choose the cover, :HEAD the shape of a head",
       make<PhotoScene>, photo},
      {"cut", "the page that cuts parts; :TYPE chooses one, such as hand", make<CutScene>, cut},
      {"colour", "the page that paints; :COURSE or :data/WORK choose the character", make<ColourScene>,
       [](auto& what) { return SceneInfo{"colour", WorkshopParams{.character = workOf(what)}}; }},
      {"picker", "whose eye is this? Its owner comes to be painted; :COURSE or :data/WORK choose", make<PickerScene>,
       [](auto& what) { return SceneInfo{"picker", WorkshopParams{.character = workOf(what)}}; }},
      {"colour_rows", "pens and papers along the bottom edge; :COURSE or :data/WORK choose the character",
       make<RowsScene>, [](auto& what) { return SceneInfo{"colour_rows", WorkshopParams{.character = workOf(what)}}; }},
      {"cut_canvas", "a sheet of paper with real holes", make<CutCanvasScene>,
       [](auto&) { return SceneInfo{"cut_canvas"}; }},
      {"score", "the scores of a build; :COURSE:data/WORK choose the model and the build, which can also be a course",
       make<ScoreScene>, score},
      {"toolkit", "buttons, lists, pages and popups at work", make<ToolkitScene>},
      {"toolkit_pages", "every control on a card with its name", make<ToolkitPagesScene>},
      {"toolkit_painting", "every brush on every kind of canvas", make<PaintingScene>},
      {"toolkit_shapes", "shapes that are cut, joined and filled", make<ShapesScene>},
      {"toolkit_fills", "pictures filled with paper and with each other", make<FillsScene>},
      {"toolkit_night", "the page that the toolkit's curtain opens on", make<ToolkitNightScene>},
      {"engine", "everything that the engine can draw", make<EngineScene>},
      {"engine_effects", "all effects on one board", make<EffectsScene>},
      {"example", "the smallest whole screen, to copy", make<ExampleScene>},
  };
  // The games follow the fixed rows, and a search stops at the first match, so a game that shared
  // a name with a fixed row would not be reached. The lambda keeps its own copy of the name
  // because it outlives the loop variable.
  for (const app::GameInfo& game : config::gameTable())
    entries.push_back({game.name,
                       "a game with a course's character; :COURSE or :data/WORK choose",
                       {},
                       [name = game.name](auto& what) { return SceneInfo::game({}, workOf(what), name); }});
  return entries;
}

/// Names that some scenes had before.
const std::map<std::string, std::string> olderNames = {{"testCamera", "photo"},
                                                       {"test_home", "home"},
                                                       {"test_spine", "stage"},
                                                       {"removeablePagerSlider", "toolkit"},
                                                       {"sceneDragableScrollView", "toolkit"}};

}  // namespace

// Registers each maker under the name of its row. The open functions repeat that name in the
// SceneInfo they return, so both have to be changed together.
void add(engine::Scenes& scenes) {
  for (const Entry& entry : table())
    if (entry.make) scenes.add(entry.name, entry.make);
}

// Splits at the first colon only, so "score:5:data/7" leaves "5:data/7" for score() to split
// further. Older names are replaced before the search and keep their text: "testCamera:circle"
// opens "photo" with "circle".
SceneInfo named(const std::string& name) {
  const size_t colon = name.find(':');
  std::string scene = name.substr(0, colon);
  const std::string what = colon == name.npos ? "" : name.substr(colon + 1);
  if (const auto older = olderNames.find(scene); older != olderNames.end()) scene = older->second;
  // The table needs a variable of its own, because the iterator found below points into it.
  const auto entries = table();
  const auto entry = std::ranges::find(entries, scene, &Entry::name);
  if (entry == entries.end()) {
    if (scene.starts_with("app.ui.")) return {scene};  // the name that the app itself uses
    throw std::runtime_error("there is no scene \"" + scene + "\". These exist:\n" + overview());
  }
  // This check comes before anything is opened, so a wrong document ends in a list of the right
  // ones and not in a scene that fails to load.
  if (entry->documents) checkIsOneOf(entry->documents(), what, scene + ":WHAT");
  if (entry->open) return entry->open(what);
  // The text travels as a std::string, the type to which RoadScene casts its parameter back.
  return {scene, what};
}

std::string overview() {
  std::string lines;
  for (const Entry& entry : table()) {
    // The descriptions line up after 18 characters: "levels:WHAT" has 11 and gets 7 spaces. A name
    // of 18 or more still gets one, so that it never runs into its description.
    const std::string name = entry.name + (entry.documents ? ":WHAT" : "");
    lines += "  " + name + std::string(name.size() < 18 ? 18 - name.size() : 1, ' ') + entry.line + "\n";
  }
  return lines;
}

}  // namespace scenes
