#include "engine/graphics/picture.hpp"

#include <gtest/gtest.h>

#include <unistd.h>

#include <filesystem>
#include <fstream>

using namespace engine;

namespace {

struct PictureTest : testing::Test {
  const std::filesystem::path folder =
      std::filesystem::path(testing::TempDir()) / ("picture_test" + std::to_string(::getpid()));
  const std::string file = (folder / "picture.png").string();
  PictureTest() { std::filesystem::create_directories(folder); }
  ~PictureTest() override { std::filesystem::remove_all(folder); }
};

TEST_F(PictureTest, KeepsPremultipliedPixelsThroughAFile) {
  const Picture saved{2, 2, {255, 0, 0, 255, 0, 64, 0, 128, 0, 0, 0, 0, 3, 3, 3, 3}};
  ASSERT_TRUE(writePng(file, saved));
  const auto loaded = readPicture(file);
  ASSERT_TRUE(loaded);
  EXPECT_EQ(loaded->width, 2);
  EXPECT_EQ(loaded->pixels, saved.pixels);
}

TEST_F(PictureTest, ADamagedFileIsNoPicture) {
  Picture saved{64, 64, std::vector<unsigned char>(64 * 64 * 4, 255)};
  for (size_t i = 0; i < saved.pixels.size(); i += 4) saved.pixels[i] = static_cast<unsigned char>(i * 7 >> 3);
  ASSERT_TRUE(writePng(file, saved));
  std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2);
  EXPECT_FALSE(readPicture(file));
  std::ofstream(file) << "not a picture";
  EXPECT_FALSE(readPicture(file));
  EXPECT_FALSE(readPicture(folder.string()));
  EXPECT_FALSE(readPicture(folder.string() + "/missing.png"));
}

}  // namespace
