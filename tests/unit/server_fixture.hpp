#pragma once
// The app with a stand-in for its server.

#include "app_fixture.hpp"
#include "engine/net/http.hpp"
#include "stand_in_server.hpp"

class ServerFixture : public AppFixture {
 protected:
  static constexpr const char* testPath = "/api/tiva_sorrel_v1/test";
  static inline const std::string goodAnswer = StandInServer::reply(200, "x-tiva-code: 1\r\n");

  ServerFixture() { app.config.network.baseURL = server.url(); }

  /// Plays frames until all requests have ended, at the latest by their time limits. The app's clock stands still.
  void finishRequests() {
    while (run.http->count() > 0) {
      run.frame(0);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }
  /// Returns the message of the network tip, or an empty text when none is shown.
  std::string tipText() { return textOf("tip/message"); }

  StandInServer server;
};
