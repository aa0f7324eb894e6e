#pragma once
// Parses the settings that an artist writes into the name of a layout's element or a skeleton's slot. They are pieces
// separated by ";", of which all but the first are usually key=value: "fringe;material=12".

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace lib {

class Settings {
 public:
  explicit Settings(std::string_view text = {});

  /// Returns the whole text.
  const std::string& data() const { return data_; }
  /// Returns the first piece, or an empty text if there is none.
  const std::string& name() const { return name_; }
  /// Returns nothing if the key is missing or has an empty value. Of a repeated key, the last one counts.
  std::optional<std::string> value(std::string_view key) const;
  bool isOn(std::string_view key) const { return value(key) == "1"; }
  /// Returns `otherwise` if the value is missing or is not a number.
  double number(std::string_view key, double otherwise = 0) const;
  /// Returns the items of a list such as "left,right". Without a comma, "_" separates them.
  std::vector<std::string> list(std::string_view key) const;

 private:
  std::string data_, name_;
  std::map<std::string, std::string, std::less<>> values_;
};

}  // namespace lib
