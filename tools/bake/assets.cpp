#include "assets.hpp"

#include <openssl/evp.h>
#include <unistd.h>

#include <atomic>
#include <fstream>
#include <iostream>
#include <mutex>
#include <sstream>
#include <stdexcept>
#include <thread>

namespace bake {
namespace {

namespace fs = std::filesystem;

const std::string record = ".made";  // what the last run made: path, digest, size and origin

std::string digestOf(const std::string& text) {
  unsigned char bytes[EVP_MAX_MD_SIZE];
  EVP_Digest(text.data(), text.size(), bytes, nullptr, EVP_sha256(), nullptr);
  std::string out;
  for (int i = 0; i < 16; i++) {
    out += "0123456789abcdef"[bytes[i] >> 4];
    out += "0123456789abcdef"[bytes[i] & 15];
  }
  return out;
}

/// The half-size copy that shadows and small screens use, for the picture of a character part.
std::string smallPath(const std::string& path) {
  const std::string shape = "spine/shape/", images = "/images/";
  const size_t middle = path.find(images);
  if (!path.starts_with(shape) || middle == std::string::npos) return {};
  return "spine/shape_ext/" + path.substr(shape.size(), middle - shape.size()) + "/thumbs/" +
         path.substr(middle + images.size());
}

/// Others may read the cache at any time, so a file appears there whole or not at all.
void settle(const fs::path& file, const std::function<void(const fs::path&)>& write) {
  static std::atomic<int> number = 0;
  const fs::path aside = file.parent_path() / ("aside-" + std::to_string(getpid()) + "-" + std::to_string(number++) +
                                               file.extension().string());
  write(aside);
  fs::rename(aside, file);
}

}  // namespace

std::string read(const fs::path& file) {
  std::ifstream in(file, std::ios::binary);
  if (!in) throw std::runtime_error("cannot read " + file.string());
  std::ostringstream text;
  text << in.rdbuf();
  return text.str();
}

Assets::Assets(fs::path folder, fs::path cache, std::string recipe)
    : folder(std::move(folder)), cache(std::move(cache)), recipe(std::move(recipe)) {
  std::ifstream in(file(record));
  for (std::string line; std::getline(in, line);) {
    std::istringstream words(line);
    std::string path;
    File known;
    words >> path >> known.digest >> known.image.width >> known.image.height >> known.image.x >> known.image.y;
    present[path] = known;
  }
}

void Assets::picture(const std::string& path, const std::string& sources, std::function<Made()> make) {
  const std::string digest = digestOf(recipe + sources + fs::path(path).extension().string());
  if (!wanted.emplace(path, digest).second) throw std::runtime_error(path + " is made twice");
  orders.push_back({path, digest, std::move(make)});
}

void Assets::picture(const std::string& path, const Drawing& drawing) {
  picture(path, drawing.sources(), [this, drawing] { return drawing.made(studio); });
}

bool Assets::upToDate(const Order& order) const {
  const auto known = present.find(order.path);
  const std::string small = smallPath(order.path);
  return known != present.end() && known->second.digest == order.digest && fs::exists(file(order.path)) &&
         (small.empty() || fs::exists(file(small)));
}

void Assets::place(const std::string& path, const fs::path& source) {
  const fs::path target = file(path);
  fs::create_directories(target.parent_path());
  fs::remove(target);
  std::error_code otherDisk;
  fs::create_hard_link(source, target, otherDisk);
  if (otherDisk) fs::copy_file(source, target);
}

Image Assets::fetch(const Order& order) {
  const fs::path shelf = cache / order.digest.substr(0, 2), note = shelf / (order.digest + ".txt");
  const std::string ending = fs::path(order.path).extension(), small = smallPath(order.path);
  const fs::path whole = shelf / (order.digest + ending), half = shelf / (order.digest + "-half" + ending);
  if (!fs::exists(note) || (!small.empty() && !fs::exists(half))) {
    fs::create_directories(shelf);
    const Made result = order.make();
    settle(whole, [&](const fs::path& aside) { save(result.picture, aside); });
    if (!small.empty()) settle(half, [&](const fs::path& aside) { save(halved(result.picture), aside); });
    settle(note, [&](const fs::path& aside) {  // comes last: the pictures are there
      std::ofstream(aside) << result.picture.width << ' ' << result.picture.height << ' ' << result.x << ' ' << result.y;
    });
  }
  Image image;
  std::istringstream(read(note)) >> image.width >> image.height >> image.x >> image.y;
  place(order.path, whole);
  if (!small.empty()) place(small, half);
  return image;
}

void Assets::render() {
  std::vector<const Order*> stale;
  for (const Order& order : orders)
    if (!upToDate(order)) stale.push_back(&order);
  if (!stale.empty()) {  // a run that is cut short must not leave new files under old digests
    for (const Order* order : stale) present[order->path].digest = "unfinished";
    remember();
  }

  std::atomic<size_t> next = 0;
  int failures = 0;
  std::mutex results;
  std::vector<std::jthread> workers;
  for (size_t i = 0; i < std::min<size_t>(stale.size(), std::max(1u, std::thread::hardware_concurrency())); i++)
    workers.emplace_back([&] {
      for (size_t k; (k = next++) < stale.size();) try {
          const Image image = fetch(*stale[k]);
          const std::lock_guard lock(results);
          present[stale[k]->path] = {stale[k]->digest, image};
        } catch (const std::exception& error) {
          const std::lock_guard lock(results);
          std::cerr << stale[k]->path << ": " << error.what() << "\n";
          failures++;
        }
    });
  workers.clear();
  if (failures) {
    remember();
    throw std::runtime_error(std::to_string(failures) + " pictures failed");
  }

  for (const Order& order : orders) {
    const Image& image = pictures[order.path] = present[order.path].image;
    if (const std::string small = smallPath(order.path); !small.empty()) {
      pictures[small] = {(image.width + 1) / 2, (image.height + 1) / 2, image.x / 2, image.y / 2};
      wanted[small] = order.digest;
      present[small] = {order.digest, pictures[small]};
    }
  }
  orders.clear();
}

const Image& Assets::image(const std::string& path) const {
  const auto found = pictures.find(path);
  if (found == pictures.end()) throw std::runtime_error("there is no picture " + path);
  return found->second;
}

void Assets::write(const std::string& path, const std::string& text) {
  if (!wanted.emplace(path, "-").second) throw std::runtime_error(path + " is made twice");
  present[path] = {"-", {}};
  const fs::path target = file(path);
  if (fs::exists(target) && read(target) == text) return;
  fs::create_directories(target.parent_path());
  settle(target, [&](const fs::path& aside) { std::ofstream(aside, std::ios::binary) << text; });
}

void Assets::finish() {
  for (auto known = present.begin(); known != present.end();) {
    if (wanted.contains(known->first)) {
      ++known;
      continue;
    }
    fs::remove(file(known->first));
    for (fs::path up = file(known->first).parent_path(); up != folder && fs::exists(up) && fs::is_empty(up);
         up = up.parent_path())
      fs::remove(up);
    known = present.erase(known);
  }
  remember();
}

void Assets::remember() {
  std::ostringstream text;
  for (const auto& [path, known] : present)
    text << path << ' ' << known.digest << ' ' << known.image.width << ' ' << known.image.height << ' '
         << known.image.x << ' ' << known.image.y << '\n';
  if (const fs::path target = file(record); !fs::exists(target) || read(target) != text.str()) {
    fs::create_directories(folder);
    settle(target, [&](const fs::path& aside) { std::ofstream(aside) << text.str(); });
  }
}

}  // namespace bake
