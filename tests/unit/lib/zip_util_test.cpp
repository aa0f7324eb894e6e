#include "lib/files/zip_util.hpp"

#include <thread>

#include "app_fixture.hpp"
#include "engine/files/files.hpp"
#include "engine/time/timers.hpp"

namespace zip_util_test {

using lib::ZipUtility;

struct ZipUtilityTest : AppFixture {
  ZipUtilityTest() { EXPECT_TRUE(run.files->write("paint.png", "red")); }
  void finishJobs() {
    for (; run.timers->count() > 0; run.frame()) std::this_thread::yield();
  }
  lib::Callback<> tell(const char* what) {
    return [this, what] { told += what; };
  }
  std::string told;
};

TEST_F(ZipUtilityTest, TellsEachEndOnceInOrderAndLater) {
  ZipUtility zip;
  zip.compress({.zipFile = "a.zip", .srcFiles = {"paint.png"}}, tell("packed, "), tell("?"));
  zip.compress({.zipFile = "b.zip", .srcFiles = {"lost.png"}}, tell("?"), tell("not packed, "));
  zip.uncompress({.zipFile = "b.zip"}, tell("?"), tell("not unpacked, "));
  zip.uncompress({.zipFile = "a.zip"}, [&](const ZipUtility::Paths& files) { told += files.at(0); }, tell("?"));
  EXPECT_EQ(told, "");
  finishJobs();
  EXPECT_EQ(told, "packed, not packed, not unpacked, paint.png");
  EXPECT_EQ(run.files->read("paint.png", engine::Directory::caches), "red");
}

TEST_F(ZipUtilityTest, TellsNothingOnceItIsGone) {
  auto zip = std::make_unique<ZipUtility>();
  zip->compress({.zipFile = "a.zip", .srcFiles = {"paint.png"}}, [&] { zip.reset(); });
  zip->uncompress({.zipFile = "a.zip"}, tell("?"), tell("?"));
  finishJobs();
  EXPECT_FALSE(zip);
  EXPECT_EQ(told, "");
}

}  // namespace zip_util_test
