/*
 * Draws all values from the run's one generator, so each call shifts what later calls return.
 */
#include "lib/core/random.hpp"

#include <string_view>

#include "engine/run.hpp"

namespace lib {

namespace {
std::string randomText(int length, std::string_view letters) {
  std::string text(length, ' ');
  // `randomInt` includes both ends, hence the minus 1: sixteen letters give positions 0 to 15.
  for (char& letter : text) letter = letters[randomInt(0, static_cast<int>(letters.size()) - 1)];
  return text;
}
}  // namespace

double randomReal() { return std::uniform_real_distribution()(engine::run().random); }

int randomInt(int from, int to) { return std::uniform_int_distribution(from, to)(engine::run().random); }

std::string getUID(int length) {
  return randomText(length, "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789");
}

// The digits come without hyphens.
std::string uuid() { return randomText(32, "0123456789abcdef"); }

}  // namespace lib
