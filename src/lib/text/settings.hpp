#pragma once
// Settings that an artist writes into a name, of a layout's element or of a skeleton's slot: "fringe;material=12".

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace lib {

class Settings {
 public:
  explicit Settings(std::string_view text = {});

  /// The first piece.
  const std::string& name() const { return name_; }
  std::optional<std::string> value(std::string_view key) const;
  bool isOn(std::string_view key) const { return value(key) == "1"; }
  /// `otherwise` when it is missing or no number.
  double number(std::string_view key, double otherwise = 0) const;

 private:
  std::string name_;
  std::map<std::string, std::string, std::less<>> values_;
};

}  // namespace lib
