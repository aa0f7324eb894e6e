#pragma once
// Requests to a server. Nothing waits: the answer arrives in a later turn.
//
//   auto request = http.send({.url = url, .headers = {{"accept", "application/json"}}}, [](const HttpAnswer& answer) {
//     if (!answer.error.empty()) ...
//   });
//   http.cancel(request);

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace engine {

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
  std::string method = "GET";  // or "HEAD" or "POST"
  std::string url;             // http or https
  HttpHeaders headers = {};    // names are sent as written
  std::string body = {};
  double timeLimit = 120000;  // ms, for all of it; a transfer that stalls ends sooner
};

struct HttpAnswer {
  std::string error;  // of the transport, time-outs too; empty when the server answered, whatever it said
  int status = 0;
  HttpHeaders headers;
  std::string body;

  /// Found without regard to case; nothing when there is none.
  const std::string* header(const std::string& name) const;
};

class Http {
 public:
  using Handle = int;

  Http();
  ~Http();

  /// Follows redirects; another server gets no headers but Accept. A POST fails unless a 307 or 308 keeps its origin.
  /// The callback may move the body out of the answer.
  Handle send(HttpRequest, std::function<void(HttpAnswer&)> onEnd = {});
  /// Its callback does not run any more. Does nothing to a request that has ended.
  void cancel(Handle);
  int count() const { return static_cast<int>(jobs_.size()); }

  /// Once a frame.
  void step();

 private:
  struct Job;
  void start(Job&);

  void* multi_;
  std::map<Handle, std::unique_ptr<Job>> jobs_;
  Handle last_ = 0;
};

}  // namespace engine
