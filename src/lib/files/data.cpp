#include "lib/files/data.hpp"

#include "engine/device/alert.hpp"
#include "engine/files/files.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"

namespace lib {
namespace {

bool isRecordValue(const Json& value) { return !value.is_null() && value != false; }

}  // namespace

bool Data::save(const std::string& name, const Json& value, Directory directory) {
  const std::string text = engine::printJson(value);
  const bool survivesPrinting = engine::parseJson(text) == value;
  if (!isRecordValue(value) || !survivesPrinting) return false;
  const auto written = engine::run().files->write(name, text, directory);
  if (written) return true;
  app().log.error("Cannot save " + name + ": " + written.error);
  alertNoStorage();
  return false;
}

void Data::alertNoStorage() { engine::alert("!!", "Not enough storage.", {"Ok"}); }

Json Data::load(const std::string& name, const Json& init, Directory directory) {
  if (engine::run().files->exists(name, directory)) {
    const Json value = loadJson(name, directory).value_or(Json());
    if (init.is_structured() ? value.type() == init.type() : isRecordValue(value)) return value;
    app().log.debug("Waring (data_manager): fail to load " + name + "!!!");
  } else if (init.is_null()) {
    app().log.debug("Waring (data_manager): " + name + " has no init data!!!");
  } else {
    std::ignore = save(name, init, directory);  // `save` has told the user of a failure
  }
  return init.is_null() ? Json::object() : init;
}

std::optional<Json> Data::loadJson(const std::string& name, Directory directory) {
  const auto text = engine::run().files->read(name, directory);
  return text ? engine::parseJson(*text) : std::nullopt;
}

}  // namespace lib
