#include "engine/files/archive.hpp"

#include <gmock/gmock.h>
#include <zip.h>

#include "files_fixture.hpp"

namespace {

using engine::Directory;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Optional;

using ArchiveTest = FilesFixture;

TEST_F(ArchiveTest, PacksUnderBareNamesAndUnpacks) {
  ASSERT_TRUE(files.makeDirP("data/x"));
  const std::string picture(300'000, '\x7f');
  ASSERT_TRUE(files.write("data/x/b.png", picture) && files.write("data/x/a.json", "{}") &&
              files.write("data/x/empty.txt", ""));
  ASSERT_TRUE(compress(files, {"data/x/b.png", "data/x/a.json", "data/x/empty.txt"}, Directory::documents, "x.zip",
                       Directory::temporary));
  EXPECT_THAT(uncompress(files, "x.zip", Directory::temporary, Directory::caches).names,
              ElementsAre("b.png", "a.json", "empty.txt"));
  EXPECT_THAT(files.read("b.png", Directory::caches), Optional(picture));
  EXPECT_THAT(files.read("empty.txt", Directory::caches), Optional(std::string()));
  EXPECT_FALSE(compress(files, {"data/x/missing"}, Directory::documents, "y.zip", Directory::temporary));
  EXPECT_FALSE(files.exists("y.zip", Directory::temporary));
}

TEST_F(ArchiveTest, RefusesAnArchiveWithAnythingButBareNames) {
  for (const char* name :
       {"../x", "/x", "a/../../x", "a\\..\\x", "c:x", "a//x", "./x", "a/", "a/x", "..", "good@tmp"}) {
    const std::string path = files.path("bad.zip", Directory::temporary);
    zip_t* bad = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (const char* entry : {"good", name}) zip_file_add(bad, entry, zip_source_buffer(bad, "1", 1, 0), 0);
    ASSERT_EQ(zip_close(bad), 0);
    EXPECT_EQ(uncompress(files, "bad.zip", Directory::temporary, Directory::caches).failure,
              engine::Unpacked::Failure::damaged)
        << name;
    EXPECT_THAT(files.list("", Directory::caches), IsEmpty());
  }
}

TEST_F(ArchiveTest, RefusesANameThatComesTwice) {
  ASSERT_TRUE(files.write("first", "1") && files.write("other", "2"));
  ASSERT_TRUE(compress(files, {"first", "other"}, Directory::documents, "x.zip", Directory::documents));
  std::string bytes = *files.read("x.zip");
  for (size_t at; (at = bytes.find("other")) != bytes.npos;) bytes.replace(at, 5, "first");
  ASSERT_TRUE(files.write("x.zip", bytes));
  EXPECT_EQ(uncompress(files, "x.zip", Directory::documents, Directory::caches).failure,
            engine::Unpacked::Failure::damaged);
  EXPECT_THAT(files.list("", Directory::caches), IsEmpty());
}

TEST_F(ArchiveTest, RefusesMoreThanAWorkCanHold) {
  const std::string zeros(33 << 20, '\0');
  ASSERT_TRUE(files.write("a", zeros, Directory::temporary) && files.write("b", zeros, Directory::temporary));
  ASSERT_TRUE(compress(files, {"a", "b"}, Directory::temporary, "x.zip", Directory::temporary));
  EXPECT_EQ(uncompress(files, "x.zip", Directory::temporary, Directory::caches).failure,
            engine::Unpacked::Failure::damaged);
  EXPECT_THAT(files.list("", Directory::caches), IsEmpty());
}

TEST_F(ArchiveTest, KeepsNothingOfADamagedArchive) {
  ASSERT_TRUE(files.write("a", std::string(1000, 'a')) && files.write("b.png", std::string(1000, 'b')));
  ASSERT_TRUE(compress(files, {"a", "b.png"}, Directory::documents, "x.zip", Directory::documents));
  std::string bytes = *files.read("x.zip");
  const size_t inB = bytes.find("bbb");
  ASSERT_NE(inB, bytes.npos);
  bytes[inB] = 'x';
  ASSERT_TRUE(files.write("x.zip", bytes));
  EXPECT_EQ(uncompress(files, "x.zip", Directory::documents, Directory::caches).failure,
            engine::Unpacked::Failure::damaged);
  EXPECT_THAT(files.list("", Directory::caches), IsEmpty());
  EXPECT_EQ(uncompress(files, "none.zip", Directory::documents, Directory::caches).failure,
            engine::Unpacked::Failure::damaged);
}

TEST(Digest, IsMd5) {
  EXPECT_EQ(engine::md5(""), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(engine::md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
}

}  // namespace
