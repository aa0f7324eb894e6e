#pragma once
// A screen's client of the maker's server. Each request carries the app's headers and shows an indicator until it
// ends; one that fails shows a tip. Nothing is called back once the client is gone.
//
//   network.request(config.newest(), "GET", [this](const engine::HttpAnswer& answer) { list(answer.body); });

#include <list>
#include <optional>
#include <string>

#include "engine/display/sprite.hpp"
#include "engine/net/http.hpp"
#include "lib/config.hpp"
#include "lib/core/callback.hpp"
#include "server/network_fail_tips.hpp"

namespace server {

/// The looks of a client.
struct NetworkOptions {
  /// The sheet of the indicator: frames in a row, which are played without end in `time` ms.
  struct Loading {
    std::string filename = "assets/images/scene/webview/loading-sprite.png";
    int numFrames = 12;
    double width = 64, height = 64;
    double time = 600;
  };
  Loading loading = {};
  Tips::Images tip = {};
};

class NetworkModule {
 public:
  /// Receives a good answer, and may move the body out of it.
  using OnComplete = lib::Callback<engine::HttpAnswer&>;

  /// A turning pinwheel. It leaves the screen when its last holder lets go.
  using Indicator = std::shared_ptr<engine::Sprite>;

  explicit NetworkModule(lib::NetworkConfig config, NetworkOptions options = {})
      : config_(std::move(config)), options_(std::move(options)) {}
  NetworkModule(const NetworkModule&) = delete;
  ~NetworkModule() { cancelAll(); }

  /// Is called in place of the tip. An empty callback only silences it.
  using OnTips = std::optional<lib::Callback<>>;

  /// Sends a request whose method `mode` is "GET" or "HEAD". After any failure it shows the tip and then calls
  /// `onBlock`.
  void request(const std::string& url, const std::string& mode, OnComplete, lib::Callback<> onBlock = {}, OnTips = {});
  /// Does the same for any request. Its own headers are sent after the app's.
  void send(engine::HttpRequest, OnComplete, lib::Callback<> onBlock, OnTips = {});
  /// Asks whether the server is there. This indicator, and those of later requests, stand in the middle of the screen.
  void networkTest(OnComplete, lib::Callback<> onBlock);
  /// Sets where the indicators of later requests appear. The point is in the parent's coordinates.
  void setLoadingParams(engine::Group& parent, engine::Point);
  /// Shows an indicator at that place, for work that comes before or after a request.
  [[nodiscard]] Indicator networkLoading() const;

  /// Ends all requests and removes their indicators. Their callbacks never run.
  void cancelAll();
  /// Empties the temporary directory, where downloads lie.
  static void clearCache();

 private:
  struct Pending {
    engine::Http::Handle handle = 0;
    Indicator indicator;
  };

  const lib::NetworkConfig config_;
  const NetworkOptions options_;
  std::list<Pending> pending_;
  std::shared_ptr<engine::Group> loadingParent_;  // null stands for the stage
  engine::Point loadingPlace_;
};

}  // namespace server
