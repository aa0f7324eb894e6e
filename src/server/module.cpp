/*
 * Sends HTTP requests and sorts each answer into success or failure. Every request goes through
 * send, which keeps an entry with its handle and indicator in pending_ until the answer comes or
 * cancelAll drops it. A success reaches onComplete; a failure is told by onTips or a tip, and then
 * onBlock runs.
 */
#include "server/module.hpp"

#include <numeric>

#include "engine/files/files.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"

namespace server {
namespace {

using engine::HttpAnswer;

/// Returns the server's own status code, of which "1" means success. Files come without one, and count as "1".
std::string codeOf(const HttpAnswer& answer) {
  // This header wins over the content type: an image sent with code "5" is a failure.
  if (const std::string* code = answer.header("x-tiva-code")) return *code;
  if (const std::string* type = answer.header("Content-Type"))
    for (const char* known : {"image/", "application/zip", "application/json"})
      if (type->find(known) != type->npos) return "1";
  // A page of type text/html without a code ends here, and its tip reads "Network Error: 999".
  return "999";
}

/// Returns the text of the tip for an answer, or an empty text for a success.
std::string failureOf(const HttpAnswer& answer) {
  // The order matters: a status of 404 fails with its body as text, even when the code header says
  // "1".
  if (!answer.error.empty()) return "Network Unavailable: " + answer.error;
  if (answer.status >= 400) return "Network Error: " + answer.body;
  const std::string code = codeOf(answer);
  return code == "1" ? "" : "Network Error: " + code;
}

}  // namespace

void NetworkModule::request(const std::string& url, const std::string& mode, OnComplete onComplete,
                            lib::Callback<> onBlock, OnTips onTips) {
  send({.method = mode, .url = url}, std::move(onComplete), std::move(onBlock), std::move(onTips));
}

void NetworkModule::networkTest(OnComplete onComplete, lib::Callback<> onBlock) {
  setLoadingParams(*engine::run().stage, {lib::app().screen.cx, lib::app().screen.cy});
  engine::HttpRequest request{.url = config_.test(), .timeLimit = config_.testTimeLimit};
  send(std::move(request), std::move(onComplete), std::move(onBlock), std::nullopt);
}

void NetworkModule::send(engine::HttpRequest request, OnComplete onComplete, lib::Callback<> onBlock, OnTips onTips) {
  const engine::HttpHeaders standard = config_.genHeaders();
  request.headers.insert(request.headers.begin(), standard.begin(), standard.end());
  // The callback keeps this iterator, which stays valid in a list while other requests come and
  // go. The handle is written only once send has returned, so the answer must not arrive before
  // that.
  const auto pending = pending_.insert(pending_.end(), {.indicator = networkLoading()});
  pending->handle = engine::run().http->send(std::move(request), [=, this](HttpAnswer& answer) {
    // Drops this request's hold on the indicator before any callback runs.
    pending_.erase(pending);
    const std::string failure = config_.offline() ? "Network Unavailable: no server is set" : failureOf(answer);
    if (failure.empty()) return onComplete(answer);
    const auto tell = onTips.value_or([&] { Tips::create(failure, options_.tip); });
    tell();  // a callback contains its errors, so the caller always gets to unlock its screen
    onBlock();
  });
}

void NetworkModule::setLoadingParams(engine::Group& parent, engine::Point place) {
  loadingParent_ = parent.ref<engine::Group>();
  loadingPlace_ = place;
}

NetworkModule::Indicator NetworkModule::networkLoading() const {
  // The names are bound by position, so they must keep the order of the fields in Loading.
  const auto& [filename, numFrames, width, height, time] = options_.loading;
  // With the default options this is 12 * 64 = 768 by 64, and the frames below are numbered 1 to
  // 12.
  const engine::Size size{numFrames * width, height};
  engine::Sprite::Sequence turn{.name = "loading", .frames = std::vector<int>(numFrames), .time = time};
  std::iota(turn.frames.begin(), turn.frames.end(), 1);
  const auto sheet = engine::loadSheet(filename, engine::Sheet::grid(width, height, numFrames, size), size);
  const auto indicator = std::make_shared<engine::Sprite>(sheet, std::vector{turn});
  indicator->name = "indicator";
  indicator->setPosition(loadingPlace_);
  indicator->play();
  // Under a removed parent the sprite is inserted nowhere, but the caller still gets a valid
  // pointer.
  if (!loadingParent_)
    engine::run().stage->insert(indicator);
  else if (!loadingParent_->removed())
    loadingParent_->insert(indicator);
  // The last copy of the returned pointer removes the sprite.
  return Indicator(indicator.get(), [indicator](auto*) { indicator->remove(); });
}

void NetworkModule::cancelAll() {
  // The entries are moved out first, so pending_ is already empty while the handles are cancelled;
  // their hold on the indicators ends after the loop.
  for (const Pending& pending : std::exchange(pending_, {})) engine::run().http->cancel(pending.handle);
}

void NetworkModule::clearCache() { engine::run().files->removeDirRecursive("", engine::Directory::temporary, true); }

}  // namespace server
