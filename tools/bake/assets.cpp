#include "assets.hpp"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <future>
#include <iostream>
#include <sstream>
#include <stdexcept>
#include <thread>

#include "save.hpp"
#include "text.hpp"

namespace bake {
namespace {

namespace fs = std::filesystem;

/// Returns the path of the half-size copy of a character part's picture. For any other picture it is empty.
std::string halfPathOf(const std::string& path) {
  const std::string shape = "spine/shape/", images = "/images/";
  const size_t middle = path.find(images);
  if (!path.starts_with(shape) || middle == std::string::npos) return {};
  return "spine/shape_ext/" + path.substr(shape.size(), middle - shape.size()) + "/thumbs/" +
         path.substr(middle + images.size());
}

/// Returns the name of a rendered file in its folder of the cache.
std::string cachedName(const std::string& path) { return "whole" + fs::path(path).extension().string(); }

/// Makes a file under another name and renames it, so that a running app never finds half of it.
void replace(const fs::path& file, const std::function<void(const fs::path&)>& make) {
  const fs::path aside = file.string() + ".new";
  fs::create_directories(file.parent_path());
  fs::remove(aside);
  make(aside);
  fs::rename(aside, file);
}

/// Removes the files below a folder that are not kept, and the folders that are empty then.
void sweepBelow(const fs::path& folder, const std::string& path, const std::map<std::string, std::string>& kept) {
  for (const auto& entry : fs::directory_iterator(folder)) {
    const std::string inner = path + entry.path().filename().string();
    if (kept.contains(inner)) continue;
    const bool isFolder = !entry.is_symlink() && entry.is_directory();
    if (isFolder) sweepBelow(entry.path(), inner + "/", kept);
    if (!isFolder || fs::is_empty(entry.path())) fs::remove(entry.path());
  }
}

}  // namespace

Assets::Assets(fs::path folder, std::string recipe) : folder_(std::move(folder)), recipe_(std::move(recipe)) {
  fs::create_directories(folder_);
  lock_ = open(folder_.c_str(), O_RDONLY | O_DIRECTORY);
  if (flock(lock_, LOCK_EX) != 0) throw std::runtime_error("cannot lock " + folder_.string());
}

Assets::~Assets() { close(lock_); }

void Assets::claim(const std::string& path, const std::string& digest) {
  if (!digests_.emplace(path, digest).second)
    throw std::runtime_error(path + " is made twice" +
                             (claimants_[path].empty() ? "" : ", first in " + claimants_[path]));
  claimants_[path] = place_;
}

void Assets::makeFor(const std::string& place, const std::function<void()>& work) {
  place_ = place;
  blame(place, work);
  place_.clear();
}

void Assets::order(const std::string& path, const std::string& sources, std::function<void(const fs::path&)> make) {
  claim(path, digestOf(sources + cachedName(path)));
  orders_.push_back({.path = path, .fill = [=](const fs::path& folder) { make(folder / cachedName(path)); }});
}

void Assets::picture(const std::string& path, const std::string& sources, std::function<Rendering()> make) {
  const std::string halfPath = halfPathOf(path);
  claim(path, digestOf(recipe_ + sources + cachedName(path) + (halfPath.empty() ? "" : " and half")));
  if (!halfPath.empty()) claim(halfPath, digest(path));
  auto fill = [=](const fs::path& folder) {
    const auto [picture, x, y] = make();
    save(picture, folder / cachedName(path));
    if (!halfPath.empty()) save(halved(picture), folder / "half.png");
    std::ostringstream size;
    size << picture.width << ' ' << picture.height << ' ' << x << ' ' << y;
    bake::write(folder / "size", size.str());
  };
  orders_.push_back({.path = path, .halfPath = halfPath, .isPicture = true, .fill = fill});
}

void Assets::picture(const std::string& path, const Drawing& drawing) {
  picture(path, drawing.sources(), [this, drawing] { return drawing.render(studio_); });
}

void Assets::place(const fs::path& source, const std::string& path) const {
  const auto time = fs::last_write_time(source);
  std::error_code missing;
  if (fs::last_write_time(file(path), missing) == time && fs::file_size(file(path)) == fs::file_size(source)) return;
  replace(file(path), [&](const fs::path& aside) {
    std::error_code otherDisk;
    fs::create_hard_link(source, aside, otherDisk);
    if (!otherDisk) return;
    fs::copy_file(source, aside);
    fs::last_write_time(aside, time);
  });
}

void Assets::deliver(Order& order) const {
  const fs::path folder = cache_.folder(digest(order.path), order.fill);
  place(folder / cachedName(order.path), order.path);
  if (!order.halfPath.empty()) place(folder / "half.png", order.halfPath);
  if (Image& image = order.image; order.isPicture)
    std::istringstream(read(folder / "size")) >> image.width >> image.height >> image.x >> image.y;
}

void Assets::render() {
  std::atomic<size_t> next = 0, done = 0, failures = 0;
  auto work = [&] {
    for (size_t i = next++; i < orders_.size(); i = next++) {
      try {
        deliver(orders_[i]);
      } catch (const std::exception& error) {
        std::cerr << orders_[i].path + ": " + error.what() + "\n";
        failures++;
      }
      done++;
    }
  };
  std::vector<std::future<void>> workers(std::max(1u, std::thread::hardware_concurrency()));
  for (auto& worker : workers) worker = std::async(std::launch::async, work);
  for (const auto& worker : workers)
    while (worker.wait_for(std::chrono::seconds(5)) == std::future_status::timeout)  // the first build takes minutes
      std::cerr << "rendering sounds, then pictures: " + std::to_string(done) + " of " +
                       std::to_string(orders_.size()) + "\n";
  if (failures) throw std::runtime_error(std::to_string(failures) + " files failed");

  for (const auto& [path, halfPath, isPicture, fill, image] : orders_) {
    if (isPicture) images_[path] = image;
    if (!halfPath.empty())
      images_[halfPath] = {(image.width + 1) / 2, (image.height + 1) / 2, image.x / 2, image.y / 2};
  }
  orders_.clear();
}

const Image& Assets::image(const std::string& path) const {
  const auto found = images_.find(path);
  if (found == images_.end()) throw std::runtime_error("there is no picture " + path);
  return found->second;
}

void Assets::write(const std::string& path, const std::string& text) {
  claim(path, {});
  if (fs::exists(file(path)) && read(file(path)) == text) return;
  replace(file(path), [&](const fs::path& aside) { bake::write(aside, text); });
}

void Assets::sweep() const { sweepBelow(folder_, "", digests_); }

}  // namespace bake
