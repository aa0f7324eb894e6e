#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <random>

#include "engine/display/object.hpp"
#include "engine/files/files.hpp"
#include "engine/run.hpp"
#include "full_disk.hpp"
#include "lib/app.hpp"
#include "lib/files/crypto.hpp"
#include "lib/files/data.hpp"

namespace {

using lib::Data;
using lib::Directory;
using lib::Json;

struct DataTest : testing::Test {
  engine::Run run{{.windowless = true, .width = 96, .height = 128}};
  lib::App app;
  engine::Files& files = *run.files;
  std::mt19937 random{3};
};

TEST_F(DataTest, KeepsAnyValue) {
  EXPECT_EQ(Data::load("course_build_record", 0), 0);
  EXPECT_EQ(files.read("course_build_record"), "0");
  EXPECT_TRUE(Data::save("course_build_record", 1));
  EXPECT_EQ(Data::load("course_build_record", 0), 1);
  EXPECT_TRUE(Data::save("id", "abc", Directory::caches));
  EXPECT_FALSE(files.exists("id"));
  EXPECT_EQ(Data::load("none"), Json::object());
  EXPECT_FALSE(files.exists("none"));
}

TEST_F(DataTest, LeavesADamagedRecordAlone) {
  ASSERT_TRUE(files.write("saved.data", "[{\"name\":"));
  EXPECT_EQ(Data::load("saved.data", Json::array()), Json::array());
  EXPECT_EQ(Data::loadJson("saved.data"), std::nullopt);
  EXPECT_EQ(files.read("saved.data"), "[{\"name\":");
}

TEST_F(DataTest, RefusesWhatWouldNotComeBack) {
  ASSERT_TRUE(Data::save("x", 5));
  for (const Json& value : {Json(), Json(false), Json({{"x", NAN}}), Json("\xff")})
    EXPECT_FALSE(Data::save("x", value));
  EXPECT_EQ(Data::load("x"), 5);
  EXPECT_THAT(files.list(""), testing::ElementsAre("x"));
  EXPECT_EQ(run.stage->find("alert: !! Not enough storage."), nullptr);
}

TEST_F(DataTest, ALeftoverOrABlockedPathNeverPassesForASave) {
  ASSERT_TRUE(Data::save("x", 5));
  ASSERT_TRUE(files.write("x@tmp", "[1, 2, 3, 4]"));
  EXPECT_TRUE(Data::save("x", 6));
  ASSERT_TRUE(files.makeDirP("x@tmp"));  // now it can't be opened
  EXPECT_FALSE(Data::save("x", 7));
  EXPECT_EQ(Data::load("x"), 6);
  ASSERT_TRUE(files.makeDirP("y/z"));  // and here the last step fails
  EXPECT_FALSE(Data::save("y", 1));
}

TEST_F(DataTest, AFileIsSignedWithTheSecretPrefix) {
  app.config.network.digestPrefix = "a";
  ASSERT_TRUE(files.write("work.zip", "bc"));
  EXPECT_EQ(lib::calculateMD5("work.zip"), "900150983cd24fb0d6963f7d28e17f72");  // the digest of "abc"
  EXPECT_EQ(lib::calculateMD5("none.zip"), std::nullopt);
}

/// Returns an array of varying length that is filled with the number, so that a torn write would show.
Json numbered(int number) { return Json(std::vector<int>(1 + number * 7919 % 4000, number)); }

TEST_F(DataTest, AFullDiskKeepsTheOldRecordAndIsTold) {
  ASSERT_TRUE(Data::save("work", numbered(1)));
  const Json next = numbered(3);
  const size_t size = engine::printJson(next).size();
  for (int i = 0; i < 200; ++i) {
    {
      const FullDisk disk(random() % size);
      ASSERT_FALSE(Data::save("work", next));
    }
    ASSERT_EQ(Data::load("work"), numbered(1));
  }
  EXPECT_THAT(files.list(""), testing::ElementsAre("work"));
  EXPECT_NE(run.stage->find("alert: !! Not enough storage."), nullptr);
}

TEST_F(DataTest, SurvivesBeingKilledWhileSaving) {
  ASSERT_TRUE(Data::save("work", numbered(0)));
  int number = 0, torn = 0;
  for (int round = 0; round < 300 || (!torn && round < 3000); ++round) {
    int acknowledged[2];
    ASSERT_EQ(pipe(acknowledged), 0);
    const pid_t child = fork();
    if (child == 0) {
      for (int next = number + 1;; ++next)
        if (!Data::save("work", numbered(next)) || write(acknowledged[1], &next, sizeof next) != sizeof next) _exit(1);
    }
    close(acknowledged[1]);
    int last = number;
    ASSERT_EQ(read(acknowledged[0], &last, sizeof last), ssize_t{sizeof last});  // from here on it saves all the time
    usleep(random() % 8000);
    kill(child, SIGKILL);
    int status = 0;
    waitpid(child, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status));
    while (read(acknowledged[0], &last, sizeof last) == sizeof last) {
    }
    close(acknowledged[0]);

    torn += files.exists("work@tmp");
    const Json record = Data::load("work");
    number = record.at(0);
    ASSERT_EQ(record, numbered(number));
    ASSERT_TRUE(number == last || number == last + 1) << number << " after " << last;
  }
  EXPECT_GT(torn, 0) << "no kill came in the middle of a write";
}

}  // namespace
