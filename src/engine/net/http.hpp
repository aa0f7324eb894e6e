#pragma once
// HTTP requests: `run().http`. No call blocks; the answer arrives in a later frame, on the loop's thread.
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
  double timeLimit = 0;         // ms, anew after each redirect; 0 for none. A transfer that stalls fails in any case
  size_t mostBytes = 64 << 20;  // a longer answer fails as soon as it is too long
  /// For one of many pictures, which would starve each other on a slow line: only few patient requests are in progress
  /// at once, and none beside an ordinary one. Time limits don't count the waiting. After several failures all patient
  /// requests try at once, until something arrives.
  bool isPatient = false;
};

struct HttpAnswer {
  std::string error;  // why no answer came, such as a time-out; empty if the server answered, with any status
  int status = 0;     // 0 after an error
  HttpHeaders headers;
  std::string body;

  /// Returns the value of a header, whatever the case of its name, or null if there is none.
  const std::string* header(const std::string& name) const;
};

class Http {
 public:
  using Handle = int;

  Http();
  ~Http();

  /// Starts a request, and calls `onEnd` once when it has succeeded or failed. The callback may move the body out of
  /// the answer. Throws for an unknown method.
  ///
  /// Up to five redirects are followed, and another server gets no headers but Accept. A redirected POST fails, unless
  /// the status is 307 or 308 and the server stays the same.
  Handle send(HttpRequest, std::function<void(HttpAnswer&)> onEnd = {});
  /// Aborts a request without calling its callback. What has not left the device by then stays there. Does nothing if
  /// the request has ended.
  void cancel(Handle);
  /// Returns the number of requests that have not ended.
  int count() const { return static_cast<int>(jobs_.size()); }

  /// Transfers what it can without waiting, and calls the callbacks. The run calls it once a frame.
  void step();

 private:
  struct Job;
  void start(Job&);
  /// Starts the patient requests whose turn has come, and stops those that have to wait.
  void takeTurns();
  /// Lets curl send and receive. Returns the requests whose transfer has ended, each with its `CURLcode`.
  std::vector<std::pair<Handle, int>> transfer();
  /// Follows a redirect, or else ends the request and calls its callback.
  void finish(Handle, int result);

  void* multi_;  // curl's multi handle
  std::map<Handle, std::unique_ptr<Job>> jobs_;
  Handle last_ = 0;
  size_t receivedInStep_ = 0;  // bytes of all requests in this frame
  int failures_ = 0;           // how many requests have failed since something last arrived
};

}  // namespace engine
