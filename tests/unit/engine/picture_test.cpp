#include "engine/graphics/picture.hpp"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "files_fixture.hpp"

using namespace engine;

namespace {

struct PictureTest : FilesFixture {
  const std::string file = files.path("picture.png");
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
  EXPECT_FALSE(readPicture(files.path("")));
  EXPECT_FALSE(readPicture(files.path("missing.png")));
}

}  // namespace
