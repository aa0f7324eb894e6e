#pragma once
// Settings that an artist writes into the name of a slot, or into the "config" of a skeleton: "fringe;material=12".

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace app {

class CustomData {
 public:
  explicit CustomData(std::string_view text = {});

  /// The first piece.
  const std::string& name() const { return name_; }
  std::optional<std::string> value(std::string_view key) const;
  /// `otherwise` when it is missing or no number.
  double number(std::string_view key, double otherwise) const;

 private:
  std::string name_;
  std::map<std::string, std::string, std::less<>> values_;
};

}  // namespace app
