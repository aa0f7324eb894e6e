#pragma once
// The app with a stand-in for its server.

#include "app_fixture.hpp"
#include "engine/display/text.hpp"
#include "engine/net/http.hpp"
#include "stand_in_server.hpp"

class ServerFixture : public AppFixture {
 protected:
  static constexpr const char* testPath = "/api/tiva_sorrel_v1/test";
  static inline const std::string goodAnswer = StandInServer::reply(200, "x-tiva-code: 1\r\n");

  ServerFixture() { app.config.network.baseURL = server.url(); }

  /// Until all requests have ended, which their time limits see to. The frame clock stands still.
  void finishRequests() {
    while (run.http->count() > 0) {
      run.frame(0);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }
  /// Empty when no tip is up.
  std::string tipText() {
    const auto* message = static_cast<engine::Text*>(shown("tip/message"));
    return message ? message->text() : "";
  }

  StandInServer server;
};
