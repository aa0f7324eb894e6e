#pragma once
// House ads: now and then a start of the app brings a banner for another app of the same maker. A tap on it opens a
// picture of that app, whose button leads to the app's page once a grown-up has passed the gate.
//
//   Ads::initialize(view(), config::adSettings());  // once a run, because each call counts as a start

#include <optional>
#include <string>
#include <vector>

#include "engine/display/object.hpp"

namespace app {

struct Ad {
  std::string name;  // the folder of its pictures: a.png is the banner, b.png the get button, c.png the full picture
  std::string url;   // the app's page
};

struct AdSettings {
  std::vector<Ad> advertisements = {};
  int coachNums = 5;    // the counter must exceed this before any ad shows
  double rate = 0.3;    // the share of the starts from then on that show one
  int repeatTimes = 5;  // how often each ad is shown; after that, no ad is shown again
  std::string baseImageDir = "assets/images/ads/";
};

/// What a start of the app comes to.
struct AdLaunch {
  int times;                 // the counter's new value
  std::optional<size_t> ad;  // the index of the ad to show
  friend bool operator==(const AdLaunch&, const AdLaunch&) = default;
};

struct Ads {
  /// Counts a start, and by the rule of `next` adds a banner to `parent`. The record "ads.data" holds the counter. Does
  /// nothing on Android, nor when there are no ads.
  static void initialize(engine::Group& parent, const AdSettings&);
  /// The rule: `times` is the counter so far, and `draw` a random number from 1 to 100. An unlucky start does not
  /// count, so the ads come in their order.
  static AdLaunch next(int times, int draw, const AdSettings&);

  /// Slides a banner into the bottom right corner. Without one of its pictures an ad shows nothing.
  static void addBanner(engine::Group& parent, const Ad&, const std::string& baseImageDir);
  /// Opens the full picture above all scenes. It stays until it is closed or leads to the app's page.
  static std::shared_ptr<engine::Group> createAdsView(const Ad&, const std::string& baseImageDir);
};

}  // namespace app
