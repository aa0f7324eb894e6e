#include "extlib/tiva_services/network/report.hpp"

#include <cstdio>
#include <set>

#include "engine/run.hpp"
#include "engine/scene/scenes.hpp"
#include "lib/app.hpp"

namespace tiva {
namespace {

/// An error in something that runs in every frame must not flood the server.
constexpr size_t mostCrashReports = 20;

/// The server's own kind of form encoding: nothing but letters and digits stays as it is.
std::string urlencode(const std::string& text) {
  std::string encoded;
  for (const unsigned char byte : text) {
    char escape[4];
    std::snprintf(escape, sizeof escape, "%%%02X", byte);
    if (byte == '\n') encoded += "%0D";
    if (byte == ' ')
      encoded += '+';
    else if (byte < 128 && std::isalnum(byte))
      encoded += static_cast<char>(byte);
    else
      encoded += escape;
  }
  return encoded;
}

struct CrashReporter {
  std::set<std::string> sent;
  engine::ScopedSubscription listening;
};

}  // namespace

void report(const lib::NetworkConfig& config, const std::string& type, const std::string& content) {
  if (config.offline()) return;
  engine::HttpHeaders headers = config.genHeaders();
  headers.emplace_back("Content-Type", "application/x-www-form-urlencoded");
  engine::run().http->send({.method = "POST",
                            .url = config.report(),
                            .headers = std::move(headers),
                            .body = "type=" + urlencode(type) + "&content=" + urlencode(content)});
}

void registerCrashReporter(const lib::NetworkConfig& config) {
  auto& reporter = lib::app().shared<CrashReporter>();
  reporter.listening = engine::run().events.listen<engine::UnhandledError>([&reporter, config](auto& error) {
    const engine::Scene* scene = engine::run().scenes->current();
    const std::string content = "SceneName: " + (scene ? scene->name() : "main") + "\n" + error.message + error.stack;
    if (reporter.sent.size() < mostCrashReports && reporter.sent.insert(content).second)
      report(config, "error", content);
  });
}

}  // namespace tiva
