#pragma once

#include <cctype>
#include <cstdio>
#include <string>

namespace server {

/// Returns an ASCII letter or digit as it is, and any other byte in the form "%2F".
inline std::string percentEncode(unsigned char byte) {
  char text[4];
  std::snprintf(text, sizeof text, byte < 128 && std::isalnum(byte) ? "%c" : "%%%02X", byte);
  return text;
}

}  // namespace server
