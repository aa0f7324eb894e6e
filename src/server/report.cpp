#include "server/report.hpp"

#include <cctype>
#include <set>

#include "engine/run.hpp"
#include "engine/scene/scenes.hpp"
#include "lib/app.hpp"
#include "server/percent_encode.hpp"

namespace server {
namespace {

/// An error in something that runs in every frame must not flood the server.
constexpr size_t mostCrashReports = 20;

/// Encodes a value of a form in the way that the server expects.
std::string urlencode(const std::string& text) {
  std::string encoded;
  for (const char byte : text) encoded += byte == ' ' ? "+" : byte == '\n' ? "%0D%0A" : percentEncode(byte);
  return encoded;
}

/// Cuts everything from the first absolute path to the last name of the last one, because folders can tell a user's
/// name. A path may hold spaces, brackets and line breaks, so nobody can tell where it ends.
std::string withoutFolders(std::string text) {
  const auto isWithinPath = [](unsigned char before) { return std::isalnum(before) || before == '_' || before == '.'; };
  for (size_t slash = text.find('/'); slash != text.npos; slash = text.find('/', slash + 1))
    if (slash == 0 || !isWithinPath(text[slash - 1])) return text.erase(slash, text.rfind('/') + 1 - slash);
  return text;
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
    const std::string content =
        "SceneName: " + (scene ? scene->name() : "main") + "\n" + withoutFolders(error.message) + error.stack;
    if (reporter.sent.size() < mostCrashReports && reporter.sent.insert(content).second)
      report(config, "error", content);
  });
}

}  // namespace server
