#include "app/character/character_document.hpp"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "app/character/draw_config.hpp"
#include "engine/files/files.hpp"
#include "engine/graphics/png_size.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/files/data.hpp"

namespace app {
namespace character_document {

using engine::Json;

// Bounds for single values, far beyond what a child builds. What they add up to is bounded by `CharacterBudget`.
constexpr double farthest = 1e5, largestScale = 100, smallestScale = 1e-3, mostDegrees = 1e6;
constexpr double farthestCorner = 8192;  // the cutting sheet of a very wide window reaches beyond 4400
constexpr size_t longestName = 100, mostPartials = 8, mostSurfaces = 64;

/// Ends the reading of one element.
struct Damaged : std::runtime_error {
  using runtime_error::runtime_error;
};

/// Returns the value of a key, or null if the key or the record itself is missing.
Json::const_pointer find(const Json* record, const char* key) {
  if (!record) return nullptr;
  const auto found = record->find(key);
  return found == record->end() ? nullptr : &*found;
}

double number(const Json* value, const char* what, double limit) {
  if (!value || !value->is_number() || !(std::abs(value->get<double>()) <= limit)) throw Damaged(what);
  return value->get<double>();
}

const std::string& text(const Json* value, const char* what) {
  if (!value || !value->is_string()) throw Damaged(what);
  return value->get_ref<const std::string&>();
}

const Json& list(const Json* value, const char* what) {
  if (!value || !value->is_array() || value->empty()) throw Damaged(what);
  return *value;
}

engine::Point point(const Json* record) {
  return {number(find(record, "x"), "x", farthest), number(find(record, "y"), "y", farthest)};
}

/// Whether a path consists of letters, digits, "_" and "-", with single slashes between them.
bool isPlainPath(std::string_view path) {
  const auto plain = [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '-' || c == '/'; };
  return !path.empty() && path.size() <= longestName && std::ranges::all_of(path, plain) && path.front() != '/' &&
         path.back() != '/' && path.find("//") == path.npos;
}

/// Returns the text if the value is a safe one, and otherwise an empty text.
std::string textIf(const Json* value, bool isSafe(std::string_view)) {
  return value && value->is_string() && isSafe(value->get<std::string>()) ? value->get<std::string>() : "";
}

// In the order of the enum.
constexpr std::string_view kindNames[] = {"head",      "headComponent", "eye",   "other",
                                          "headGroup", "customGroup",   "cutoff"};

PartKind kind(const Json& element) {
  const auto found = std::ranges::find(kindNames, text(find(&element, "spineType"), "spineType"));
  if (found == std::end(kindNames)) throw Damaged("spineType");
  return static_cast<PartKind>(found - kindNames);
}

/// Whether an element of the kind `child` may lie in `holder`, or without a holder in the character itself. No kind
/// leads back to itself, so a document nests three deep at most.
bool holds(std::optional<PartKind> holder, PartKind child) {
  const bool member = child == PartKind::headComponent || child == PartKind::eye || child == PartKind::customGroup;
  if (!holder) return child != PartKind::cutoff;
  if (holder == PartKind::head) return member;
  if (holder == PartKind::headGroup) return member || child == PartKind::cutoff;
  return holder == PartKind::customGroup && child == PartKind::cutoff;
}

/// An unsafe name counts as none, so the element gets the default part of its type.
std::string spine(const Json& element) {
  const std::string& name = text(find(&element, "spine"), "spine");
  return isPlainPath(name) ? name : "";
}

PartType type(const Json& record, const CharacterElement& element) {
  if (element.spineType == PartKind::head) return PartType::face;
  if (element.spineType == PartKind::eye) return PartType::eye;
  const auto type = element.spineType == PartKind::other ? partTypeOfPrefix(element.partials.front().prefix)
                                                         : partTypeNamed(text(find(&record, "spine"), "spine"));
  if (!type || type == PartType::face) throw Damaged("type");
  const bool isDrawn = traits(*type).wh.width > 0;  // hats and ears, which have no usual size, are cut from paper alone
  if (element.spineType == PartKind::headComponent && (!traits(*type).isMember || type == PartType::eye || !isDrawn))
    throw Damaged("type");
  return *type;
}

CharacterElement::Transform transform(const Json* record) {
  const auto scale = [&](const char* key) {
    const double value = number(find(record, key), key, largestScale);
    if (std::abs(value) < smallestScale) throw Damaged(key);
    return value;
  };
  return {point(record), scale("xScale"), scale("yScale"), number(find(record, "rotation"), "rotation", mostDegrees)};
}

std::vector<Partial> partials(const Json& element) {
  std::vector<Partial> partials;
  for (const Json& pair : list(find(&element, "partials"), "partials")) {
    if (!pair.is_array() || pair.size() < 2 || !pair[1].is_number()) throw Damaged("partials");
    partials.push_back({text(&pair[0], "partials"), pair[1] != 0});
    if (!isPlainName(partials.back().prefix) || partials.size() > mostPartials) throw Damaged("partials");
  }
  return partials;
}

SurfaceData surface(const Json* record) {
  return {textIf(find(record, "material"), isPlainPath), textIf(find(record, "paint"), isPlainName)};
}

SurfaceRecords surfaces(const Json* custom) {
  SurfaceRecords records;
  if (custom && custom->is_object() && custom->size() <= mostSurfaces)
    for (const auto& [name, record] : custom->items())
      if (isPlainName(name) && record.is_object()) records[name] = surface(&record);
  return records;
}

CutPieceData piece(const Json* custom) {
  CutPieceData piece{surface(custom)};
  if (!isPlainPath(text(find(custom, "material"), "material"))) piece.surface.material = DrawConfig::defaultMaterial;
  if (piece.surface.paint.find_first_of("_-") != std::string::npos) piece.surface.paint.clear();
  const Json& flat = list(find(custom, "vertices"), "vertices");
  if (flat.size() % 2 || flat.size() < 6) throw Damaged("vertices");
  for (size_t i = 0; i < flat.size(); i += 2)
    piece.vertices.push_back(
        {number(&flat[i], "vertices", farthestCorner), number(&flat[i + 1], "vertices", farthestCorner)});
  return piece;
}

/// Returns the size in bytes, or 0 if there is no such file.
double fileSize(const std::string& path) {
  std::error_code error;
  const auto size = std::filesystem::file_size(path, error);
  return error ? 0 : static_cast<double>(size);
}

class Reader {
 public:
  /// Reads the elements and paintings of a document as far as they fit into its budget.
  explicit Reader(CharacterDocument& document) : source_(document.source), budget_(document.budget) {}

  std::vector<CharacterElement> read(const Json* info) {
    auto all = elements(info, std::nullopt, 1);
    eachSurface(all, [this](SurfaceData& surface) { chargePainting(surface.paint); });
    return all;
  }

 private:
  /// `scale` is the factor by which an area grows from the holder's coordinates to the character's.
  std::vector<CharacterElement> elements(const Json* all, std::optional<PartKind> holder, double scale) {
    std::vector<CharacterElement> sound;
    if (!all || !all->is_array()) return sound;
    for (const Json& record : *all) {
      if (!budget_.takeElement()) break;
      try {
        sound.push_back(element(record, holder, scale));
      } catch (const Damaged& damage) {
        lib::app().log.debug(source_.folder + "data.json: an element is left out for its " + damage.what());
      }
    }
    return sound;
  }

  CharacterElement element(const Json& record, std::optional<PartKind> holder, double scale) {
    CharacterElement element{.spineType = kind(record), .transform = transform(find(&record, "transform"))};
    if (!holds(holder, element.spineType)) throw Damaged("place");
    const Json* custom = find(&record, "custom");
    if (element.spineType == PartKind::cutoff) {
      element.piece = piece(custom);
    } else if (element.spineType == PartKind::headGroup) {
      element.type = PartType::face;
      if (custom) element.offsets = {point(find(custom, "cutoffGroup")), point(find(custom, "othersGroup"))};
    } else {
      element.spine = spine(record);
      element.surfaces = surfaces(custom);
      if (element.spineType == PartKind::other) element.partials = partials(record);
      element.type = type(record, element);
    }
    scale *= std::abs(element.transform.xScale * element.transform.yScale);
    if (!charge(element, scale)) throw Damaged("cost");
    element.children = elements(find(&record, "children"), element.spineType, scale);
    return element;
  }

  bool charge(const CharacterElement& element, double scale) {
    if (element.spineType == PartKind::headGroup || element.spineType == PartKind::customGroup)
      return budget_.takeCutPart();
    if (element.spineType == PartKind::cutoff) {
      engine::Bounds box;
      for (const engine::Point corner : element.piece.vertices) box.add(corner);
      return budget_.takePiece({box.width(), box.height()}, scale, element.piece.vertices.size());
    }
    for (size_t shown = std::max<size_t>(element.partials.size(), 1); shown > 0; --shown)
      if (!budget_.takeDrawnPart(traits(element.type).wh, scale)) return false;
    return true;
  }

  template <class F>
  static void eachSurface(std::vector<CharacterElement>& all, const F& call) {
    for (CharacterElement& element : all) {
      call(element.piece.surface);
      for (auto& [name, surface] : element.surfaces) call(surface);
      eachSurface(element.children, call);
    }
  }

  /// Clears the name of a painting that does not fit, or whose file is no PNG. Only one of its two files is ever shown.
  void chargePainting(std::string& paint) {
    if (paint.empty()) return;
    double pixels = 0, bytes = 0;
    bool readable = true;
    for (const char* ending : {".png", "_small.png"}) {
      const std::string path = engine::run().files->path(source_.folder + paint + ending, source_.directory);
      const double size = fileSize(path);
      if (size == 0) continue;
      const auto effort = engine::readPngEffort(path);
      readable = readable && effort;
      pixels = std::max(pixels, effort.value_or(0));
      bytes = std::max(bytes, size);
    }
    if (readable && budget_.takePainting(pixels, bytes)) return;
    lib::app().log.debug(source_.folder + "data.json: the painting " + paint + " is left out");
    paint.clear();
  }

  const CharacterSource& source_;
  CharacterBudget& budget_;
};

// Writing.

Json toJson(engine::Point point) { return {{"x", point.x}, {"y", point.y}}; }

Json toJson(const SurfaceData& surface) {
  Json record = Json::object();
  if (!surface.material.empty()) record["material"] = surface.material;
  if (!surface.paint.empty()) record["paint"] = surface.paint;
  return record;
}

Json transformOf(const CharacterElement& element) {
  const auto &own = element.transform, &world = element.world;
  return {{"x", own.position.x},         {"y", own.position.y},
          {"xScale", own.xScale},        {"yScale", own.yScale},
          {"rotation", own.rotation},    {"worldX", world.position.x},
          {"worldY", world.position.y},  {"worldScaleX", world.xScale},
          {"worldScaleY", world.yScale}, {"worldRotation", world.rotation}};
}

/// Returns an element's "custom", or null if it has nothing to store there.
Json customOf(const CharacterElement& element) {
  Json custom;
  if (element.spineType == PartKind::headGroup) {
    custom["cutoffGroup"] = toJson(element.offsets.cutoffGroup);
    custom["othersGroup"] = toJson(element.offsets.othersGroup);
  } else if (element.spineType == PartKind::cutoff) {
    custom = toJson(element.piece.surface);
    for (const engine::Point corner : element.piece.vertices) {
      custom["vertices"].push_back(corner.x);
      custom["vertices"].push_back(corner.y);
    }
  } else {
    for (const auto& [name, surface] : element.surfaces) custom[name] = toJson(surface);
  }
  return custom;
}

Json toJson(const CharacterElement& element) {
  const PartKind kind = element.spineType;
  Json record = {{"spineType", kindNames[static_cast<int>(kind)]}, {"transform", transformOf(element)}};
  if (kind != PartKind::cutoff) record["spine"] = kind == PartKind::headGroup ? "headGroup/custom" : element.spine;
  for (const auto& [prefix, drawn] : element.partials)
    record["partials"].push_back(Json::array({prefix, drawn ? 1 : 0}));
  if (Json custom = customOf(element); !custom.is_null()) record["custom"] = std::move(custom);
  if (kind == PartKind::head || kind == PartKind::headGroup || kind == PartKind::customGroup)
    record["children"] = Json::array();
  for (const CharacterElement& child : element.children) {
    record["children"].push_back(toJson(child));
    if (kind == PartKind::headGroup && child.spineType != PartKind::cutoff)
      record["children"].back()["isHeadComponent"] = true;
  }
  return record;
}

void addPaintNames(const std::vector<CharacterElement>& elements, std::vector<std::string>& names) {
  for (const CharacterElement& element : elements) {
    names.push_back(element.piece.surface.paint);
    for (const auto& [name, surface] : element.surfaces) names.push_back(surface.paint);
    addPaintNames(element.children, names);
  }
}

}  // namespace character_document

bool isPlainName(std::string_view name) { return character_document::isPlainPath(name) && name.find('/') == name.npos; }

std::optional<engine::Json> CharacterDocument::loadJson(const std::string& file, engine::Directory directory) {
  if (character_document::fileSize(engine::run().files->path(file, directory)) > CharacterBudget::documentBytes)
    return std::nullopt;
  return lib::Data::loadJson(file, directory);
}

std::optional<CharacterDocument> CharacterDocument::load(const CharacterSource& source) {
  const auto json = loadJson(source.folder + "data.json", source.directory);
  return json ? read(*json, source) : std::nullopt;
}

std::optional<CharacterDocument> CharacterDocument::read(const engine::Json& json, const CharacterSource& source) {
  using character_document::find;
  const engine::Json* info = find(&json, "info");
  const engine::Json* roleScale = find(&json, "roleScale");
  const engine::Json* free = find(&json, "isFreeMode");
  if (!info || !info->is_array()) return std::nullopt;
  CharacterDocument document{.source = source, .isFreeMode = free && *free == true};
  if (roleScale && roleScale->is_number() && *roleScale >= 0.1 && *roleScale <= 10) document.roleScale = *roleScale;
  document.info = character_document::Reader(document).read(info);
  return document;
}

engine::Json CharacterDocument::toJson() const {
  engine::Json elements = engine::Json::array();
  for (const CharacterElement& element : info) elements.push_back(character_document::toJson(element));
  return {{"version", 1}, {"roleScale", roleScale}, {"info", std::move(elements)}};
}

std::vector<std::string> CharacterDocument::paintNames() const {
  std::vector<std::string> names;
  character_document::addPaintNames(info, names);
  std::erase(names, "");
  return names;
}

}  // namespace app
