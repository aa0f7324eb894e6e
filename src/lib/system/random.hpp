#pragma once
// Chance, out of the run's one generator.

#include <string>

namespace lib {

/// From 0 up to, but not, 1.
double randomReal();
/// A whole number; both ends can come.
int randomInt(int from, int to);

/// So many letters and digits: a name that no other has.
std::string getUID(int length);
/// 32 hexadecimal digits.
std::string uuid();

}  // namespace lib
