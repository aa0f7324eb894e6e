#pragma once
// The app's settings: `app().config`. Addresses and secrets come from environment variables, which the README lists.

#include <string>

#include "engine/net/http.hpp"

namespace lib {

/// How to reach the maker's server.
struct NetworkConfig {
  std::string baseURL;          // ends with "/"; empty if there is no server, and the app works offline
  std::string apiKey;           // a secret that every request carries
  std::string digestPrefix;     // a secret that signs uploads
  double testTimeLimit = 8000;  // ms for the request to `test()`, during which the child waits at a blocked screen

  bool offline() const { return baseURL.empty(); }

  // The addresses of the server's services. Offline they are empty, so a request fails without leaving the device.
  std::string test() const { return endpoint("test"); }
  std::string upload() const { return endpoint("upload"); }
  std::string newest() const { return endpoint("newest"); }
  std::string best() const { return endpoint("best"); }
  std::string json() const { return endpoint("json_file"); }
  std::string report() const { return endpoint("report"); }
  /// Returns the headers that every request carries: the key, the app's version, and facts about the device.
  engine::HttpHeaders genHeaders() const;

 private:
  std::string endpoint(const char* name) const { return offline() ? "" : baseURL + "api/tiva_sorrel_v1/" + name; }
};

struct Config {
  /// Reads the environment, and the device and screen of the present run.
  Config();

  bool debug;                // switches on the debug log; true in the simulator only
  bool testMode;             // shows test aids; true in the simulator, or after the hidden switch of the home screen
  int testModeTouches = 15;  // the taps that the hidden switch needs
  std::string font = "assets/fonts/app.ttf";
  std::string age;  // chooses another set of roads: "_small" takes those in "assets/levels/road_small"
  std::string roadFolder() const { return "assets/levels/road" + age; }
  int level_select_page = 1;  // the page on which the level select opens
  bool music_state = true;    // whether the music is on; it is not saved, so every start begins with music
  /// Lets the book of characters lie aside until a finger pulls it in.
  bool firstEnteredSceneHome = false;

  std::string settingsKey;  // a secret by which the app knows the settings that it has written itself

  struct {
    std::string url;  // the maker's web site; empty if there is none
  } appstore;
  NetworkConfig network;

  // The editor.
  bool needToAdapt;                    // true on a phone, whose screen is over 1.6 times as high as it is wide
  double tabBaseHeightIncrease = 150;  // units by which the bar of parts is higher on a phone
  double tabCellsScaleValue = 1.35;    // the factor by which its cells are larger on a phone
  double maxBrushScale = 1;            // a factor on every brush size

  struct {
    double carScale = 0.2, sceneScale = 1;
    int current_level = 1, openedLevelNum = 3;
  } game;
};

}  // namespace lib
