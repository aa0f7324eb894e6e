#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "cache.hpp"
#include "drawing.hpp"
#include "files.hpp"

namespace bake {

/// The size of a picture in pixels, and the place of its drawing's origin in it.
struct Image {
  int width = 0, height = 0;
  double x = 0, y = 0;
};

/// The folder assets/, to which all paths here are relative. After a run it holds what the run asked for and nothing
/// else. Pictures and sounds are ordered first and rendered side by side, unless the cache has them.
class Assets {
 public:
  /// `recipe` is a digest of the code that renders pictures: when it changes, all are made again. Waits while another
  /// program works on the folder.
  Assets(std::filesystem::path folder, std::string recipe);
  ~Assets();

  /// Runs `work`, which makes files for the line of a list at that place. Errors in it are blamed on the line.
  void makeFor(const std::string& place, const std::function<void()>& work);
  /// Orders a file. `sources` must hold everything that `make` depends on.
  void order(const std::string& path, const std::string& sources,
             std::function<void(const std::filesystem::path& file)> make);
  /// Orders a picture. One below spine/shape/<part>/images/ comes with its copy of half size.
  void picture(const std::string& path, const std::string& sources, std::function<Rendering()> make);
  void picture(const std::string& path, const Drawing& drawing);

  /// Makes all that has been ordered, on all cores. If some files fail, it makes the others and then throws.
  void render();
  /// Returns the size of a picture that has been rendered. Throws for any other path.
  const Image& image(const std::string& path) const;
  const std::map<std::string, Image>& images() const { return images_; }
  /// Returns the digest of an ordered picture's sources. A picture that is made from it lists that among its own.
  const std::string& digest(const std::string& path) const { return digests_.at(path); }
  std::filesystem::path file(const std::string& path) const { return folder_ / path; }

  /// Writes a document at once, unless the file holds that text already.
  void write(const std::string& path, const std::string& text);

  /// Removes all that this run has not asked for.
  void sweep() const;

 private:
  struct Order {
    std::string path;
    std::string halfPath = {};
    bool isPicture = false;
    Cache::Fill fill;
    Image image = {};
  };

  /// Notes that a file belongs in the folder. Throws when it was claimed before, and tells by which line.
  void claim(const std::string& path, const std::string& digest);
  /// Renders an order into the cache unless it is there, and puts its files into the folder.
  void deliver(Order& order) const;
  /// Puts a file of the cache into the folder as a hard link or, on another disk, as a copy with the same time.
  void place(const std::filesystem::path& source, const std::string& path) const;

  std::filesystem::path folder_;
  std::string recipe_;
  int lock_ = -1;
  Cache cache_;
  Studio studio_;
  std::vector<Order> orders_;
  std::map<std::string, Image> images_;
  std::map<std::string, std::string> digests_;    // by path, for every claimed file; empty for documents
  std::map<std::string, std::string> claimants_;  // by path, the place of the line that each file is made for
  std::string place_;                             // that of the present `makeFor`; empty outside of one
};

}  // namespace bake
