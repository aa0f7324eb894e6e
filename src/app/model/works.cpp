#include "app/model/works.hpp"

#include "lib/collections/data_manager.hpp"

namespace app {

std::vector<CharacterSource> savedWorks() {
  std::vector<CharacterSource> works;
  for (const lib::Json& entry : lib::Data::load("saved.data", lib::Json::array()))
    if (entry.contains("name") && entry["name"].is_string())
      works.push_back({"data/" + entry["name"].get<std::string>() + "/"});
  return works;
}

}  // namespace app
