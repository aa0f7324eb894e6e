#pragma once
// For tests that read and write files: an empty documents folder in a home of its own, which goes with the test.

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <string>

#include "engine/files/files.hpp"

struct FilesFixture : testing::Test {
  ~FilesFixture() override { std::filesystem::remove_all(home); }

  std::filesystem::path home = std::filesystem::temp_directory_path() / ("files_test" + std::to_string(::getpid()));
  engine::Files files{home / "documents"};
};
