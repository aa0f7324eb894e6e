#pragma once
// Teaches a stand-in server the whole protocol of the maker's: the connectivity test, reports, both lists, downloads
// and uploads. It keeps its works in memory. A path that was given an answer of its own still gets that one, so a test
// can spoil any step.
//
//   GalleryServer gallery(server);
//   gallery.addSamples(run.files->path("assets/course", engine::Directory::resource), 200);
//
// It is strict: a request with a wrong or missing header is answered with the code 2, an upload with a wrong digest
// with 3, and one whose archive is not as agreed with 4.

#include <zip.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <optional>
#include <set>
#include <sstream>

#include "engine/files/archive.hpp"
#include "stand_in_server.hpp"

class GalleryServer {
 public:
  struct Work {
    std::string thumbnail, document, paintings;  // the bytes of "thumb.png", "data.json" and "custom.zip"
    int downloads = 0;
    std::string ext1 = {};
  };
  /// The names and contents of an archive's files, in its order.
  using Entries = std::vector<std::pair<std::string, std::string>>;
  static inline const std::string api = "/api/tiva_sorrel_v1/";

  /// The defaults are those of an app without settings.
  explicit GalleryServer(StandInServer& server, std::string apiKey = "000000000000000000",
                         std::string digestPrefix = "0000")
      : server_(server), apiKey_(std::move(apiKey)), digestPrefix_(std::move(digestPrefix)) {
    server.answerOthers([this](const std::string& request) { return answer(request); });
  }
  ~GalleryServer() { server_.answerOthers({}); }

  /// Adds a work. The first one gets the id 1, and its files lie in "/files/1/".
  void add(Work work) {
    const std::lock_guard lock(mutex_);
    works_.push_back(std::move(work));
  }
  /// Adds so many of the sample characters in the folder, over and over, with download counts of all sizes.
  void addSamples(const std::string& courseFolder, int count) {
    const std::set<std::filesystem::path> courses(std::filesystem::directory_iterator(courseFolder), {});
    for (int i = 0; i < count; ++i) {
      const auto& course = *std::next(courses.begin(), i % courses.size());
      add({read(course / "thumb.png"), read(course / "data.json"), zip({{"There_is_no_custom_draw.txt", ""}}),
           i * i * 7 % 1500});
    }
  }
  std::vector<Work> works() {
    const std::lock_guard lock(mutex_);
    return works_;
  }

  /// Returns the bytes of an archive with these files. It accepts any names, also unsafe ones.
  static std::string zip(const Entries& entries) {
    zip_source_t* buffer = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    zip_source_keep(buffer);
    zip_t* archive = zip_open_from_source(buffer, ZIP_TRUNCATE, nullptr);
    for (const auto& [name, data] : entries)
      zip_file_add(archive, name.c_str(), zip_source_buffer(archive, data.data(), data.size(), 0), 0);
    zip_close(archive);
    zip_stat_t status;
    zip_source_stat(buffer, &status);
    std::string bytes(status.size, '\0');
    zip_source_open(buffer);
    zip_source_read(buffer, bytes.data(), bytes.size());
    zip_source_free(buffer);
    return bytes;
  }
  /// Returns the files of an archive. There are none for a damaged archive, or one with a file above 64 MB.
  static Entries unzip(const std::string& bytes) {
    zip_source_t* buffer = zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr);
    const std::unique_ptr<zip_t, decltype(&zip_discard)> archive(zip_open_from_source(buffer, ZIP_RDONLY, nullptr),
                                                                 zip_discard);
    if (!archive) {
      zip_source_free(buffer);
      return {};
    }
    Entries entries;
    for (zip_stat_t status; zip_stat_index(archive.get(), entries.size(), 0, &status) == 0;) {
      const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(archive.get(), status.index, 0),
                                                                    zip_fclose);
      if (!file || status.size > 64 << 20) return {};
      std::string data(status.size, '\0');
      if (zip_fread(file.get(), data.data(), data.size()) != std::ssize(data)) return {};
      entries.emplace_back(status.name, std::move(data));
    }
    return entries;
  }

 private:
  static std::string read(const std::filesystem::path& path) {
    std::ostringstream bytes;
    bytes << std::ifstream(path, std::ios::binary).rdbuf();
    return bytes.str();
  }
  /// Returns the value of a request's header, if it has one. Upper and lower case count in the name.
  static std::optional<std::string> header(const std::string& request, const std::string& name) {
    const size_t line = request.find("\r\n" + name + ":");
    if (line >= request.find("\r\n\r\n")) return {};
    const size_t value = request.find_first_not_of(' ', line + name.size() + 3);
    return request.substr(value, request.find("\r\n", value) - value);
  }
  static std::string code(int number) {
    return StandInServer::reply(200, "x-tiva-code: " + std::to_string(number) + "\r\n");
  }
  static std::string file(const std::string& type, const std::string& bytes) {
    return StandInServer::reply(200, "Content-Type: " + type + "\r\n", bytes);
  }

  bool hasStandardHeaders(const std::string& request) const {
    for (const std::string name :
         {"ver", "model", "platform", "device_id", "install_id", "screen_width", "screen_height"})
      if (!header(request, "x-tiva-" + name)) return false;
    return header(request, "x-tiva-app") == "tiva_vorneth_foldwick" && header(request, "x-tiva-key") == apiKey_ &&
           header(request, "x-tiva-json_ver") == "1" && header(request, "Accept") == "application/json";
  }

  std::string answer(const std::string& request) {
    const auto is = [&](const std::string& start) { return request.starts_with(start + " "); };
    if (!hasStandardHeaders(request)) return code(2);
    if (is("GET " + api + "test") || is("POST " + api + "report")) return code(1);
    if (is("POST " + api + "upload")) return upload(request);

    const std::lock_guard lock(mutex_);
    if (is("GET " + api + "newest")) return list(Order::newestFirst);
    if (is("GET " + api + "best")) return list(Order::mostDownloadedFirst);
    for (size_t i = 0; i < works_.size(); ++i) {
      const std::string id = std::to_string(i + 1);
      if (is("GET /files/" + id + "/thumb.png")) return file("image/png", works_[i].thumbnail);
      if (is("GET /files/" + id + "/custom.zip")) return file("application/zip", works_[i].paintings);
      if (!is("GET " + api + "json_file?id=" + id)) continue;
      ++works_[i].downloads;
      return file("application/json", works_[i].document);
    }
    return StandInServer::reply(404, "", "not found");
  }

  enum class Order { newestFirst, mostDownloadedFirst };
  std::string list(Order order) const {
    std::vector<nlohmann::json> items;
    for (size_t id = works_.size(); id > 0; --id) {
      const Work& work = works_[id - 1];
      items.push_back({{"id", id}, {"tb", std::to_string(id) + "/thumb.png"}, {"dn", work.downloads}});
      if (!work.ext1.empty()) items.back()["ext1"] = work.ext1;
    }
    if (order == Order::mostDownloadedFirst)
      std::ranges::stable_sort(items, [](auto& a, auto& b) { return a["dn"] > b["dn"]; });
    return file("application/json", nlohmann::json{{"items", items}, {"thumb_url", server_.url("/files")}}.dump());
  }

  std::string upload(const std::string& request) {
    const std::string body = request.substr(request.find("\r\n\r\n") + 4);
    const auto ext1 = header(request, "x-tiva-ext1");
    if (header(request, "Content-Type") != "application/octet-stream" ||
        !header(request, "filename").value_or("").ends_with(".zip") || (ext1 && ext1 != "isFreeMode"))
      return code(2);
    if (header(request, "x-tiva-fsg") != engine::md5(digestPrefix_ + body)) return code(3);
    const Entries files = unzip(body);
    if (files.size() != 3 || files[0].first != "thumb.png" || files[1].first != "data.json" ||
        files[2].first != "custom.zip" || unzip(files[2].second).empty())
      return code(4);
    add({files[0].second, files[1].second, files[2].second, 0, ext1.value_or("")});
    return code(1);
  }

  StandInServer& server_;
  const std::string apiKey_, digestPrefix_;
  std::mutex mutex_;
  std::vector<Work> works_;
};
