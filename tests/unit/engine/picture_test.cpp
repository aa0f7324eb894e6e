#include "engine/graphics/picture.hpp"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "files_fixture.hpp"
#include "photos.hpp"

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

TEST_F(PictureTest, ALargePhotoIsMadeSmallerWhileItIsRead) {
  Picture saved{101, 67, std::vector<unsigned char>(101 * 67 * 4, 255)};
  for (int y = 0; y < saved.height; ++y)
    for (int x = 0; x < saved.width; ++x) saved.pixels[(y * saved.width + x) * 4] = static_cast<unsigned char>(2 * x);
  ASSERT_TRUE(writePng(file, saved));
  const auto photo = readPhoto(file, 40);
  ASSERT_TRUE(photo);
  EXPECT_EQ(std::pair(photo->width, photo->height), std::pair(26, 17));
  for (int x = 0; x < 25; ++x) EXPECT_NEAR(photo->pixels[(16 * 26 + x) * 4], 8 * x + 3, 1);
  EXPECT_EQ(photo->pixels[25 * 4], 200);
}

TEST_F(PictureTest, ALargePhotoInManyPassesIsRefusedAsItWouldTakeMinutes) {
  writeJpeg(file, fourColours(64, 64), 1, TJFLAG_PROGRESSIVE);
  std::string photo = *files.read("picture.png");
  const size_t end = photo.size() - 2, lastPass = photo.rfind("\xff\xda");
  for (int i = 0; i < 20; ++i) photo.insert(end, photo.substr(lastPass, end - lastPass));
  ASSERT_TRUE(files.write("picture.png", photo));
  EXPECT_TRUE(readPhoto(file, 100));
  photo.replace(photo.find("\xff\xc2") + 5, 4, "\x1f\x40\x1f\x40");  // 8,000 by 8,000 pixels
  ASSERT_TRUE(files.write("picture.png", photo));
  EXPECT_FALSE(readPhoto(file, 100));
}

TEST_F(PictureTest, AnEndlessRowIsNoPicture) {
  for (const int width : {65'535, 65'536}) {
    ASSERT_TRUE(writePng(file, {width, 1, std::vector<unsigned char>(4 * width)}));
    const bool isReadable = width == 65'535;
    EXPECT_EQ(readPicture(file).has_value(), isReadable);
    EXPECT_EQ(readPhoto(file, 1000).has_value(), isReadable);
    EXPECT_EQ(readPictureSize(file).has_value(), isReadable);
  }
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
