#pragma once

#include "drawing.hpp"

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <vector>

namespace bake {

/// Size of a picture in pixels, and the place of its drawing's origin in it.
struct Image {
  int width = 0, height = 0;
  double x = 0, y = 0;
};

/// The folder assets/. After a run it holds what the run asked for; what an earlier run made besides is gone.
/// Rendered pictures are kept in a cache, named by a digest of all that decides how they look.
class Assets {
public:
  /// `recipe` stands for the program that renders: when it changes, every picture is made again.
  Assets(std::filesystem::path folder, std::filesystem::path cache, std::string recipe);

  /// Asks for a picture. `sources` must hold everything that `make` depends on. A path below spine/shape/<part>/images/
  /// also gives its copy of half size. Paths are relative to assets/.
  void picture(const std::string& path, const std::string& sources, std::function<Made()> make);
  void picture(const std::string& path, const Drawing& drawing);

  /// Makes the pictures asked for so far. Throws after the last one when some failed.
  void render();
  const Image& image(const std::string& path) const;
  const std::map<std::string, Image>& images() const { return pictures; }
  /// Names the looks of a picture that was asked for: to be used in the sources of another.
  const std::string& digest(const std::string& path) const { return wanted.at(path); }
  std::filesystem::path file(const std::string& path) const { return folder / path; }

  void write(const std::string& path, const std::string& text);

  /// Removes what no longer belongs there and remembers the rest.
  void finish();

private:
  struct Order {
    std::string path, digest;
    std::function<Made()> make;
  };
  struct File {
    std::string digest;
    Image image;
  };

  bool upToDate(const Order& order) const;
  Image fetch(const Order& order);
  void place(const std::string& path, const std::filesystem::path& source);
  void remember();

  std::filesystem::path folder, cache;
  std::string recipe;
  std::vector<Order> orders;
  std::map<std::string, Image> pictures;
  std::map<std::string, std::string> wanted;  ///< path to digest; documents have none
  std::map<std::string, File> present;        ///< what this and earlier runs made
  Studio studio;
};

/// The whole content of a file. Throws when it cannot be read.
std::string read(const std::filesystem::path& file);

}  // namespace bake
