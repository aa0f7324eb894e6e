#pragma once
// Moves works between the device and the maker's server: its lists, their thumbnails, downloads and uploads.
//
//   exchange.requestNewest([&](const server::WorkList& list) {
//     exchange.requestJson(list.thumb_url, list.items.at(0), [](const Work& work) { ... });
//   });
//
// Every operation ends with one call of `onComplete` or of `onBlock`, unless it is cancelled. A failed request or an
// answer that makes no sense has shown a tip by then, and a full disk the alert "Not enough storage.". Parsing, packing
// and writing happen beside the loop. Fetched files are cached in the temporary directory, which is emptied when an
// exchange is made and when it is destroyed.

#include "app/works/works.hpp"
#include "lib/core/job_queue.hpp"
#include "server/module.hpp"
#include "server/work_list.hpp"

namespace app {

class WorkExchange {
 public:
  using OnList = lib::Callback<const server::WorkList&>;
  using OnAnswer = server::NetworkModule::OnComplete;

  /// Downloads are listed in the given record, and uploads marked there. The app's next start lists downloads also with
  /// the child's other works.
  explicit WorkExchange(const lib::NetworkConfig& config, std::string dataFileName = Works::record)
      : config_(config), dataFileName_(std::move(dataFileName)), network_(config) {}

  void requestNewest(OnList onComplete, lib::Callback<> onBlock = {});
  void requestBest(OnList onComplete, lib::Callback<> onBlock = {});
  /// Fetches a file below `baseURL` to the same path in the temporary directory. If it lies there already, `onComplete`
  /// is called at once and nothing is sent. An empty answer is a failure without a tip.
  void requestThumb(const std::string& baseURL, const std::string& filePath, lib::Callback<> onComplete,
                    lib::Callback<> onBlock = {});
  /// Downloads a work of a list and adds it to the child's works. Of a failed or cancelled download nothing stays among
  /// the documents. A damaged archive is a failure without a tip.
  void requestJson(const std::string& baseURL, const server::ListItem&, lib::Callback<const Work&> onComplete,
                   lib::Callback<> onBlock = {});
  /// Sends a work's thumbnail, document and paintings, and marks it as uploaded.
  void upload(const Work&, lib::Callback<> onComplete, lib::Callback<> onBlock = {});

  /// Asks whether a file is there, without fetching it.
  void checkUrl(const std::string& baseURL, const std::string& filePath, OnAnswer, lib::Callback<> onBlock = {});
  /// Asks for a work's document alone.
  void peekJson(const server::ListItem&, OnAnswer, lib::Callback<> onBlock = {});

  /// Sets where the indicators of the operations to come appear.
  void setLoadingParams(engine::Group& parent, engine::Point place) { network_.setLoadingParams(parent, place); }
  /// Ends all operations and removes their indicators. Their callbacks never run.
  void cancelAll();

 private:
  struct Download;
  struct Cache {
    Cache() { server::NetworkModule::clearCache(); }
    ~Cache() { server::NetworkModule::clearCache(); }
  };

  void requestList(const std::string& url, OnList onComplete, lib::Callback<> onBlock);
  void checkDocument(const std::shared_ptr<Download>&);
  void fetchFiles(const std::shared_ptr<Download>&);
  void store(const std::shared_ptr<Download>&);

  const lib::NetworkConfig config_;
  const std::string dataFileName_;
  Cache cache_;  // outlives the jobs, which write into it
  lib::JobQueue jobs_;
  server::NetworkModule network_;
};

}  // namespace app
