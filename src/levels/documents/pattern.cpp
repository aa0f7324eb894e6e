#include "levels/documents/pattern.hpp"

#include <algorithm>
#include <bitset>
#include <locale>
#include <string>
#include <vector>

#include "engine/core/calls.hpp"

namespace levels {
namespace {

using CharacterSet = std::bitset<256>;

/// Returns the characters that "%" followed by the given letter stands for.
CharacterSet escapedSet(unsigned char letter) {
  using Class = std::ctype_base;
  constexpr std::string_view letters = "adluswpcx";
  constexpr Class::mask classes[] = {Class::alpha, Class::digit, Class::lower, Class::upper, Class::space,
                                     Class::alnum, Class::punct, Class::cntrl, Class::xdigit};
  const auto& ascii = std::use_facet<std::ctype<char>>(std::locale::classic());
  const size_t index = letters.find(ascii.tolower(char(letter)));
  CharacterSet set;
  if (index == letters.npos) return set.set(letter);
  for (size_t c = 0; c < set.size(); ++c) set[c] = ascii.is(classes[index], char(c));
  return ascii.is(Class::upper, char(letter)) ? ~set : set;
}

class PatternReader {
 public:
  explicit PatternReader(std::string_view pattern) : whole_(pattern), rest_(pattern) {}

  std::string_view rest() const { return rest_; }
  /// Takes the next character if it is the given one.
  bool skip(char c) {
    if (!rest_.starts_with(c)) return false;
    take();
    return true;
  }

  /// Reads an item that matches one character.
  CharacterSet item() {
    if (skip('.')) return ~CharacterSet();
    if (skip('%')) return escapedSet(take());
    if (!skip('[')) return CharacterSet().set(take());
    const bool complement = skip('^');
    CharacterSet set;
    do set |= setMember();
    while (!skip(']'));
    return complement ? ~set : set;
  }

 private:
  unsigned char take() {
    if (rest_.empty()) throw engine::Error("malformed pattern " + std::string(whole_));
    const char c = rest_.front();
    rest_.remove_prefix(1);
    return c;
  }

  CharacterSet setMember() {
    if (skip('%')) return escapedSet(take());
    const int first = take();
    const int last = !rest_.starts_with("-]") && skip('-') ? take() : first;
    CharacterSet set;
    for (int c = first; c <= last; ++c) set.set(c);
    return set;
  }

  std::string_view whole_, rest_;
};

}  // namespace

bool containsMatch(std::string_view text, std::string_view pattern) {
  PatternReader reader(pattern);
  // Marks each position of the text at which the items read so far can end. Following all of them at once needs no
  // backtracking.
  std::vector<bool> reached(text.size() + 1, !reader.skip('^'));
  reached[0] = true;
  while (!reader.rest().empty()) {
    if (reader.rest() == "$") return reached.back();
    const CharacterSet set = reader.item();
    const bool any = reader.skip('*') || reader.skip('-');
    const bool repeats = any || reader.skip('+');
    const bool optional = any || (!repeats && reader.skip('?'));
    std::vector<bool> next = optional ? reached : std::vector<bool>(reached.size());
    for (size_t i = 0; i < text.size(); ++i)
      if ((reached[i] || (repeats && next[i])) && set[static_cast<unsigned char>(text[i])]) next[i + 1] = true;
    reached = std::move(next);
  }
  return std::find(reached.begin(), reached.end(), true) != reached.end();
}

}  // namespace levels
