#pragma once
// Random values from the run's generator, so that the same seed gives the same run. They are not fit for secrets.

#include <string>

namespace lib {

/// Returns a number that is at least 0 and less than 1.
double randomReal();
/// Returns a whole number between the two, both included. `from` must not exceed `to`.
int randomInt(int from, int to);

/// Returns `length` random letters and digits, for a unique name.
std::string getUID(int length);
/// Returns 32 random hexadecimal digits.
std::string uuid();

}  // namespace lib
