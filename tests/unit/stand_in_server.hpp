#pragma once
// A server on this machine that stands in for the maker's. It answers each path with the bytes that it was given, good
// or bad, hangs up on any other unless it was told how to answer those, and keeps what it was asked.

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

class StandInServer {
 public:
  /// Listens on 127.0.0.1. Without a port it takes any free one.
  explicit StandInServer(int port = 0) {
    const int on = 1;
    setsockopt(socket_, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(port);
    socklen_t size = sizeof address;
    if (bind(socket_, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(socket_, 64) != 0)
      throw std::runtime_error("The stand-in server has no port");
    getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
    thread_ = std::thread([this] {
      while (true) {
        const int client = accept(socket_, nullptr, nullptr);
        if (client < 0) return;
        serve(client);
        close(client);
      }
    });
  }
  ~StandInServer() {
    setSilent(false);
    shutdown(socket_, SHUT_RDWR);
    thread_.join();
    close(socket_);
  }

  std::string url(const std::string& path = "/") const { return "http://127.0.0.1:" + std::to_string(port_) + path; }

  /// Sets the bytes with which a path is answered from now on.
  void answer(const std::string& path, std::string bytes) {
    const std::lock_guard lock(mutex_);
    answers_[path] = std::move(bytes);
  }
  /// Takes back the answer that a path was given.
  void forget(const std::string& path) {
    const std::lock_guard lock(mutex_);
    answers_.erase(path);
  }
  /// Sets what answers the paths that were given no bytes. It runs on the server's thread.
  void answerOthers(std::function<std::string(const std::string& request)> answerTo) {
    const std::lock_guard lock(mutex_);
    others_ = std::move(answerTo);
  }
  /// Returns the bytes of a whole HTTP answer. Each line of `headers` must end in "\r\n".
  static std::string reply(int status, const std::string& headers, const std::string& body = {}) {
    return "HTTP/1.1 " + std::to_string(status) + " X\r\n" + headers +
           "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
  }
  /// Holds all answers back until it is called with false.
  void setSilent(bool silent) {
    const std::lock_guard lock(mutex_);
    silent_ = silent;
    speaks_.notify_all();
  }

  /// Returns the whole text of each request so far, the oldest first.
  std::vector<std::string> requests() {
    const std::lock_guard lock(mutex_);
    return requests_;
  }
  /// Tells whether a client has broken off a connection whose answer said "Connection: close", in place of closing it.
  /// The next request has to be answered before it knows.
  bool wasBrokenOff() const { return brokenOff_; }

 private:
  static std::string readRequest(int client) {
    std::string request;
    char part[4096];
    for (size_t wanted = std::string::npos; request.size() < wanted;) {
      const auto got = recv(client, part, sizeof part, 0);
      if (got <= 0) break;
      request.append(part, got);
      const auto end = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
      if (end != request.npos) wanted = end + 4 + (length < end ? std::stoul(request.substr(length + 16)) : 0);
    }
    return request;
  }

  void serve(int client) {
    const std::string request = readRequest(client);
    const auto from = request.find(' ') + 1;
    std::unique_lock lock(mutex_);
    requests_.push_back(request);
    speaks_.wait(lock, [this] { return !silent_; });
    const auto given = answers_.find(request.substr(from, request.find(' ', from) - from));
    const std::string bytes = given != answers_.end() ? given->second : others_ ? others_(request) : "";
    lock.unlock();
    send(client, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    char end;
    if (bytes.find("Connection: close") != bytes.npos && recv(client, &end, 1, 0) < 0) brokenOff_ = true;
  }

  const int socket_ = socket(AF_INET, SOCK_STREAM, 0);
  int port_ = 0;
  std::mutex mutex_;
  std::condition_variable speaks_;
  bool silent_ = false;
  std::atomic<bool> brokenOff_ = false;
  std::map<std::string, std::string> answers_;
  std::function<std::string(const std::string&)> others_;
  std::vector<std::string> requests_;
  std::thread thread_;
};
