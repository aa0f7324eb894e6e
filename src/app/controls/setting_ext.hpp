#pragma once
// A box of settings in a file of its own. A digest tells whether somebody else has changed the file; then the box
// begins anew with its defaults.
//
//   SettingBox box = user_settings();
//   box.values["open_app_times"] = box.values["open_app_times"].get<int>() + 1;
//   if (!box.save()) return;

#include <nlohmann/json.hpp>

#include "lib/files/data.hpp"

namespace app {

class SettingBox {
 public:
  lib::Json values;  // an object
  /// Like `Data::save`, it tells the user of a failure.
  [[nodiscard]] bool save() const;

 private:
  friend SettingBox createSetting(const lib::Json&, const std::string&, const std::string&);
  SettingBox(std::string boxName, std::string integrityKey);
  std::string digest() const;

  std::string boxName_, integrityKey_;
};

/// Opens a box, adds the defaults that it lacks, and saves it.
SettingBox createSetting(const lib::Json& defaults, const std::string& boxName, const std::string& integrityKey);

/// Returns the box that counts how often the app and its home screen were opened.
SettingBox user_settings();

}  // namespace app
