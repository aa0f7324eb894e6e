#pragma once
// The app's settings: app().config. Addresses and secrets come from the environment, see the README.

#include <string>

#include "engine/net/http.hpp"

namespace lib {

/// The maker's server.
struct NetworkConfig {
  std::string baseURL;          // ends with "/"; empty: there is no server, and the app works offline
  std::string apiKey;           // secret
  std::string digestPrefix;     // secret that signs uploads
  double testTimeLimit = 8000;  // ms that a child waits before a locked screen for the server's first word

  bool offline() const { return baseURL.empty(); }

  // Addresses; offline they are empty, and a request to them fails without leaving the device.
  std::string test() const { return endpoint("test"); }
  std::string upload() const { return endpoint("upload"); }
  std::string newest() const { return endpoint("newest"); }
  std::string best() const { return endpoint("best"); }
  std::string json() const { return endpoint("json_file"); }
  std::string report() const { return endpoint("report"); }
  /// What every request carries.
  engine::HttpHeaders genHeaders() const;

 private:
  std::string endpoint(const char* name) const { return offline() ? "" : baseURL + "api/tiva_sorrel_v1/" + name; }
};

struct Config {
  /// For the device of the present run.
  Config();

  bool debug;     // only in the simulator
  bool testMode;  // shows test aids: in the simulator, or by the hidden switch of the home screen
  int testModeTouches = 15;
  std::string font = "assets/fonts/app.ttf";
  bool music_state = true;  // kept in memory only: every start begins with music

  struct {
    std::string url;  // the maker's web site
  } appstore;
  NetworkConfig network;

  // The editor.
  bool needToAdapt;  // to a phone
  double tabBaseHeightIncrease = 150, tabCellsScaleValue = 1.35, maxBrushScale = 1;

  struct {
    double carScale = 0.2, sceneScale = 1;
    int current_level = 1, openedLevelNum = 3;
  } game;
};

}  // namespace lib
