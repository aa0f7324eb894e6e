// What the build makes of art/: the documents of the screens and the papers.
#include <gtest/gtest.h>
#include <turbojpeg.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <memory>
#include <nlohmann/json.hpp>
#include <set>
#include <vector>

namespace pictures_test {

using nlohmann::json;
namespace fs = std::filesystem;

json document(const fs::path& file) { return json::parse(std::ifstream(file)); }

/// The loader keeps only the first of two elements with one name, and stops at a picture that is not registered.
void checkElements(const std::string& layout, const json& elements, const json& images) {
  std::set<std::string> names;
  for (const json& element : elements) {
    const std::string name = element["key"], settings = ";" + element["name"].get<std::string>() + ";";
    EXPECT_TRUE(names.insert(name).second) << layout << " has two elements " << name;
    if (element.value("isGroup", false)) {
      checkElements(layout, element["children"], images);
      continue;
    }
    if (settings.find(";placeholder=") != std::string::npos || settings.find(";rect=") != std::string::npos) continue;
    std::string folder = layout;
    if (const size_t ref = settings.find(";ref="); ref != std::string::npos)
      folder = settings.substr(ref + 5, settings.find(".psd", ref) - ref - 5);
    const std::string ending = settings.find(";ext=jpg;") != std::string::npos ? ".jpg" : ".png";
    const std::string picture = "assets/psd/" + folder + "/images/" + element["type"].get<std::string>() + ending;
    EXPECT_TRUE(images.contains(picture)) << layout << " shows " << picture;
  }
}

TEST(Pictures, EveryLayoutFindsItsPicturesAndNamesItsElementsOnce) {
  const json images = document("assets/image_info.json");
  int layouts = 0;
  for (const auto& folder : fs::directory_iterator("assets/psd"))
    if (const fs::path file = folder.path() / "layout.json"; fs::exists(file)) {
      checkElements(folder.path().filename(), document(file)["layout"], images);
      layouts++;
    }
  EXPECT_GT(layouts, 0);
}

struct Pixels {
  int width = 0, height = 0;
  std::vector<unsigned char> grey;
  int at(int x, int y) const { return grey[size_t(y) * width + x]; }
};

Pixels greyPicture(const fs::path& file) {
  std::ifstream in(file, std::ios::binary);
  const std::vector<unsigned char> bytes{std::istreambuf_iterator<char>(in), {}};
  const std::unique_ptr<void, decltype(&tjDestroy)> reader(tjInitDecompress(), tjDestroy);
  Pixels out;
  int sampling = 0, colours = 0;
  if (tjDecompressHeader3(reader.get(), bytes.data(), bytes.size(), &out.width, &out.height, &sampling, &colours)) return {};
  out.grey.resize(size_t(out.width) * out.height);
  tjDecompress2(reader.get(), bytes.data(), bytes.size(), out.grey.data(), out.width, 0, out.height, TJPF_GRAY, 0);
  return out;
}

/// How much a column (or row) differs from the one after it, the last from the first.
double step(const Pixels& paper, int line, bool columns) {
  const int length = columns ? paper.height : paper.width, next = (line + 1) % (columns ? paper.width : paper.height);
  double sum = 0;
  for (int i = 0; i < length; i++)
    sum += std::abs(columns ? paper.at(line, i) - paper.at(next, i) : paper.at(i, line) - paper.at(i, next));
  return sum / length;
}

TEST(Pictures, PapersGoOnWithoutASeam) {
  int papers = 0;
  for (const auto& file : fs::directory_iterator("assets/images/textures/large")) {
    const Pixels paper = greyPicture(file.path());
    ASSERT_GT(paper.width, 0) << file.path();
    for (const bool columns : {false, true}) {
      const int lines = columns ? paper.width : paper.height;
      double largest = 0;
      for (int i = 0; i + 1 < lines; i++) largest = std::max(largest, step(paper, i, columns));
      EXPECT_LE(step(paper, lines - 1, columns), 1.05 * largest + .2) << file.path();
    }
    papers++;
  }
  EXPECT_EQ(papers, 82);
}

}  // namespace pictures_test
