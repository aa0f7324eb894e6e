#include "lib/config.hpp"

#include <cstdlib>

#include "engine/device/device.hpp"
#include "engine/run.hpp"
#include "lib/files/data.hpp"

namespace lib {
namespace {

/// Returns an environment variable, or `otherwise` if it is unset or empty.
std::string setting(const char* name, const char* otherwise) {
  const char* value = std::getenv(name);
  return value && *value ? value : otherwise;
}

bool isWidescreen(const engine::Screen& screen) { return screen.pixelHeight / screen.pixelWidth > 1.6; }

}  // namespace

Config::Config()
    : debug(engine::run().device->simulator), testMode(debug), needToAdapt(isWidescreen(engine::run().screen)) {
  settingsKey = setting("PAPER_FRIENDS_SETTINGS_KEY", "box");
  appstore.url = setting("PAPER_FRIENDS_WEB_SITE", "");
  network.baseURL = setting("PAPER_FRIENDS_SERVER", "");
  if (!network.baseURL.empty() && !network.baseURL.ends_with('/')) network.baseURL += '/';
  network.apiKey = setting("PAPER_FRIENDS_API_KEY", "000000000000000000");
  network.digestPrefix = setting("PAPER_FRIENDS_DIGEST_PREFIX", "0000");
}

engine::HttpHeaders NetworkConfig::genHeaders() const {
  const auto& run = engine::run();
  const auto& device = *run.device;
  const auto installId = Data::loadJson("install_id");
  return {
      {"x-tiva-app", "tiva_vorneth_foldwick"},
      {"x-tiva-key", apiKey},
      {"x-tiva-ver", device.appVersion.empty() ? "1.0" : device.appVersion},
      {"x-tiva-model", device.model},
      {"x-tiva-platform", device.platform},
      {"x-tiva-device_id", device.id},
      {"x-tiva-install_id", installId && installId->is_string() ? installId->get<std::string>() : ""},
      {"x-tiva-screen_width", std::to_string(std::lround(run.screen.pixelWidth))},
      {"x-tiva-screen_height", std::to_string(std::lround(run.screen.pixelHeight))},
      {"x-tiva-json_ver", "1"},
      {"Accept", "application/json"},
  };
}

}  // namespace lib
