#include "engine/json/json.hpp"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

namespace {

using engine::parseJson;
using engine::printJson;

TEST(Json, KeepsWhatItReads) {
  for (const char* text : {"1", "\"id\"", "[]", "{}", "{\"a\":[],\"b\":null,\"c\":[1,2.5,-3]}", "0.1234567890123456",
                           "\"3.0 \\\"4.0\\\\\"", "1e+300", "true", "12345678901234"})
    EXPECT_EQ(printJson(parseJson(text).value()), text);
}

TEST(Json, WritesWholeNumbersWithoutAPoint) {
  EXPECT_EQ(printJson({{"x", 3.0}, {"y", {100.0, -0.5, 10.05, 1e20}}}), "{\"x\":3,\"y\":[100,-0.5,10.05,1e+20]}");
  EXPECT_EQ(printJson(7.0), "7");
}

TEST(Json, AnswersNothingForWhatIsNoJson) {
  for (const char* text : {"", " ", "{", "nothing", "[1,]", "\"\xff\"", "1e999", "{} {}"})
    EXPECT_FALSE(parseJson(text)) << text;
  EXPECT_FALSE(parseJson(std::string(1'000'000, '[')));
  EXPECT_FALSE(parseJson(std::string(100'000, '[') + std::string(100'000, ']')));
}

TEST(Json, PrintsBrokenTextAsValidJson) { EXPECT_TRUE(parseJson(printJson("a\xff"))); }

}  // namespace
