#include "Quillmap/documents/property_list.hpp"

#include <algorithm>
#include <cstdio>
#include <nlohmann/json.hpp>

#include "engine/core/calls.hpp"
#include "lib/text/split.hpp"

namespace quillmap {
namespace {

using engine::Json;

/// In the order in which they win when a line holds several.
enum class Tag { key, string, real, integer, yes, no, dict, dictEnd, emptyDict, array, arrayEnd, emptyArray, none };
constexpr std::string_view tagTexts[] = {"<key>",  "<string>", "<real>",  "<integer>", "<true/>",  "<false/>",
                                         "<dict>", "</dict>",  "<dict/>", "<array>",   "</array>", "<array/>"};

/// Arrays have no keys, so there a line counts for whatever else it holds.
Tag tagOfLine(std::string_view line, bool inArray) {
  const int first = inArray ? int(Tag::string) : int(Tag::key);
  int best = int(Tag::none);
  for (size_t at = line.find('<'); at != line.npos && best > first; at = line.find('<', at + 1))
    for (int tag = first; tag < best; ++tag)
      if (line.substr(at).starts_with(tagTexts[tag])) best = tag;
  return Tag(best);
}

/// The text between the first ">" and the last "</" of a line.
std::optional<std::string_view> qm_valueForField(std::string_view line) {
  const size_t open = line.find('>'), close = line.rfind("</");
  if (close == line.npos || open > close) return std::nullopt;
  return line.substr(open + 1, close - open - 1);
}

/// An element without a value becomes null.
Json scalarOfLine(Tag tag, std::string_view line) {
  if (tag == Tag::yes || tag == Tag::no) return tag == Tag::yes;
  const auto text = qm_valueForField(line);
  if (!text) return nullptr;
  if (tag == Tag::string) return *text;
  const auto number = qm_numberValue(*text);
  if (!number) return nullptr;
  const bool whole = tag == Tag::integer && std::abs(*number) < 1e15 && *number == std::trunc(*number);
  return whole ? Json(int64_t(*number)) : Json(*number);
}

class PropertyListReader {
 public:
  PropertyListReader(std::string_view text, const std::string& fileName) : rest_(text), fileName_(fileName) {}

  Json root() {
    while (!rest_.empty())
      if (nextLine().find("<dict>") != std::string_view::npos) return container(Json::object(), 1);
    return Json::object();
  }

 private:
  static constexpr int maxDepth = 100;

  std::string_view nextLine() {
    const auto line = rest_.substr(0, rest_.find('\n'));
    rest_.remove_prefix(std::min(rest_.size(), line.size() + 1));
    return line;
  }

  /// Fills an empty dictionary or array from the lines up to its closing tag.
  Json container(Json result, int depth) {
    if (depth > maxDepth) throw engine::Error(fileName_ + " is damaged: its elements are nested too deeply");
    const bool isArray = result.is_array();
    std::string_view key;
    while (!rest_.empty()) {
      const auto line = nextLine();
      const Tag tag = tagOfLine(line, isArray);
      if (tag == (isArray ? Tag::arrayEnd : Tag::dictEnd)) break;
      if (tag == Tag::none) continue;
      if (tag == Tag::key)
        key = qm_valueForField(line).value_or("");
      else if (tag == Tag::arrayEnd)
        console("ERROR: End of array cannot be in a dictionary");
      else if (tag == Tag::dictEnd)
        console("ERROR: Can't have end of dict in an array.");
      else if (isArray)
        result.push_back(element(tag, line, depth));
      else
        result.get_ref<Json::object_t&>().insert_or_assign(std::string(key), element(tag, line, depth));
    }
    return result;
  }

  Json element(Tag tag, std::string_view line, int depth) {
    if (tag == Tag::emptyDict) return Json::object();
    if (tag == Tag::emptyArray) return Json::array();
    if (tag == Tag::dict) return container(Json::object(), depth + 1);
    if (tag == Tag::array) return container(Json::array(), depth + 1);
    return scalarOfLine(tag, line);
  }

  std::string_view rest_;
  const std::string& fileName_;
};

std::string_view textOfElement(const Json* value) {
  return value && value->is_string() ? value->get_ref<const std::string&>() : std::string_view();
}

double numberOfElement(const Json* value) {
  return value && value->is_number() ? value->get<double>() : qm_numberValue(textOfElement(value)).value_or(0);
}

/// The text between the first opening and the last closing brace.
std::string_view insideBraces(std::string_view text) {
  const size_t open = text.find('{'), close = text.rfind('}');
  return close == text.npos || open > close ? "" : text.substr(open + 1, close - open - 1);
}

std::string numberText(double number) {
  char text[32];
  std::snprintf(text, sizeof text, "%.14g", number);
  return text;
}

std::string sizeText(engine::Size size) {
  return "size = { width: " + numberText(size.width) + " height: " + numberText(size.height) + " }";
}

std::string printElement(const Json& value);

std::string printContents(const Json& container) {
  std::string text;
  for (const auto& [key, value] : container.items())
    text += (container.is_object() ? "<key>" + key + "</key>\n" : "") + printElement(value);
  return text;
}

std::string printElement(const Json& value) {
  if (value.is_object()) return "<dict>\n" + printContents(value) + "</dict>\n";
  if (value.is_array()) return "<array>\n" + printContents(value) + "</array>\n";
  if (value.is_boolean()) return value.get<bool>() ? "<true/>\n" : "<false/>\n";
  if (value.is_number_integer()) return "<integer>" + value.dump() + "</integer>\n";
  if (value.is_number()) return "<real>" + value.dump() + "</real>\n";
  if (value.is_string()) return "<string>" + value.get<std::string>() + "</string>\n";
  return "<unknown></unknown>\n";
}

}  // namespace

void console(const std::string& line) { std::puts(line.c_str()); }

std::optional<double> qm_numberValue(std::string_view text) {
  constexpr std::string_view spaces = " \t\r\n";
  text.remove_prefix(std::min(text.size(), text.find_first_not_of(spaces)));
  text = text.substr(0, text.find_last_not_of(spaces) + 1);
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  return lib::toNumber(text);
}

engine::Point qm_pointFromString(std::string_view text) {
  const auto inside = insideBraces(text);
  const size_t comma = inside.rfind(", ");
  if (comma == inside.npos) return {};
  return {qm_numberValue(inside.substr(0, comma)).value_or(0), qm_numberValue(inside.substr(comma + 2)).value_or(0)};
}

Rect qm_rectFromString(std::string_view text) {
  const auto inside = insideBraces(text);
  const size_t middle = inside.find("}, {");
  if (middle == inside.npos) return {};
  const auto size = qm_pointFromString(inside.substr(middle + 1));
  return {qm_pointFromString(inside.substr(0, middle + 1)), {size.x, size.y}};
}

std::string qm_pointToString(engine::Point point) {
  return "{" + numberText(point.x) + ", " + numberText(point.y) + "}";
}

void qm_printSize(engine::Size size) { console("{ " + sizeText(size) + "}"); }

void qm_printRect(const Rect& rect) {
  console("{ origin { x: " + numberText(rect.origin.x) + " y: " + numberText(rect.origin.y) + " } " +
          sizeText(rect.size) + "}");
}

// Dictionaries.

QMDictionary::QMDictionary() {
  static const auto empty = std::make_shared<const Json>(Json::object());
  json_ = empty;
}

QMDictionary QMDictionary::read(std::string_view text, const std::string& fileName) {
  return QMDictionary(std::make_shared<Json>(PropertyListReader(text, fileName).root()));
}

const Json* QMDictionary::find(std::string_view key, const char* kind) const {
  if (const auto found = json_->find(key); found != json_->end()) return &*found;
  console(std::string(kind) + " for key " + std::string(key) + " is not available");
  return nullptr;
}

bool QMDictionary::has(std::string_view key) const { return json_->contains(key); }
bool QMDictionary::isEmpty() const { return json_->empty(); }

std::vector<std::string> QMDictionary::allKeys() const {
  std::vector<std::string> keys;
  for (const auto& entry : json_->items()) keys.push_back(entry.key());
  return keys;
}

std::string QMDictionary::stringForKey(std::string_view key) const {
  const Json* value = find(key, "String");
  return value && value->is_number() ? value->dump() : std::string(textOfElement(value));
}

double QMDictionary::floatForKey(std::string_view key) const { return numberOfElement(find(key, "Float")); }

int QMDictionary::intForKey(std::string_view key) const {
  using Limits = std::numeric_limits<int>;
  return int(std::clamp<double>(numberOfElement(find(key, "Int")), Limits::min(), Limits::max()));
}

bool QMDictionary::boolForKey(std::string_view key) const {
  const Json* value = find(key, "Bool");
  return value && value->is_boolean() && value->get<bool>();
}

engine::Point QMDictionary::pointForKey(std::string_view key) const {
  return qm_pointFromString(textOfElement(find(key, "Point")));
}

engine::Size QMDictionary::sizeForKey(std::string_view key) const {
  const auto size = qm_pointFromString(textOfElement(find(key, "Size")));
  return {size.x, size.y};
}

Rect QMDictionary::rectForKey(std::string_view key) const {
  return qm_rectFromString(textOfElement(find(key, "Rect")));
}

engine::Color QMDictionary::colorForKey(std::string_view key) const {
  const Rect rect = rectForKey(key);
  const auto share = [](double value) { return float(std::clamp(value, 0.0, 1.0)); };
  return {share(rect.origin.x), share(rect.origin.y), share(rect.size.width)};
}

QMArray QMDictionary::arrayForKey(std::string_view key) const {
  const Json* value = find(key, "Array");
  if (value && value->is_array()) return QMArray({json_, value});
  if (value) console("Object for key " + std::string(key) + " is not an array");
  return QMArray();
}

std::optional<QMDictionary> QMDictionary::dictForKey(std::string_view key) const {
  const auto found = json_->find(key);
  if (found == json_->end() || !found->is_object()) return std::nullopt;
  return QMDictionary({json_, &*found});
}

QMDictionary::Scalars QMDictionary::tableWithKeysAndObjects() const {
  Scalars table;
  for (const auto& [key, value] : json_->items()) {
    if (value.is_boolean()) table[key] = value.get<bool>();
    if (value.is_number()) table[key] = value.get<double>();
    if (value.is_string()) table[key] = value.get<std::string>();
  }
  return table;
}

QMDictionary QMDictionary::withJson(const std::string& key, Json value) const {
  const auto copy = std::make_shared<Json>(*json_);
  (*copy)[key] = std::move(value);
  return QMDictionary(copy);
}

QMDictionary QMDictionary::with(const std::string& key, const std::string& text) const { return withJson(key, text); }

QMDictionary QMDictionary::with(const std::string& key, const QMDictionary& dictionary) const {
  return withJson(key, *dictionary.json_);
}

QMDictionary QMDictionary::with(const std::string& key, const std::vector<QMDictionary>& array) const {
  Json elements = Json::array();
  for (const auto& dictionary : array) elements.push_back(*dictionary.json_);
  return withJson(key, std::move(elements));
}

std::string QMDictionary::print() const { return printContents(*json_); }

// Arrays.

int QMArray::count() const { return json_ ? int(json_->size()) : 0; }

std::optional<QMDictionary> QMArray::dictAtIndex(int index) const {
  if (index < 0 || index >= count() || !(*json_)[index].is_object()) return std::nullopt;
  return QMDictionary({json_, &(*json_)[index]});
}

std::optional<QMArray> QMArray::arrayAtIndex(int index) const {
  if (index < 0 || index >= count() || !(*json_)[index].is_array()) return std::nullopt;
  return QMArray({json_, &(*json_)[index]});
}

std::vector<QMDictionary> QMArray::dictionaries(const char* complaint) const {
  std::vector<QMDictionary> found;
  for (int i = 0; i < count(); ++i) {
    if (auto dictionary = dictAtIndex(i))
      found.push_back(std::move(*dictionary));
    else if (complaint)
      console(complaint);
  }
  return found;
}

std::vector<engine::Point> QMArray::points() const {
  std::vector<engine::Point> found;
  for (int i = 0; i < count(); ++i) found.push_back(qm_pointFromString(textOfElement(&(*json_)[i])));
  return found;
}

}  // namespace quillmap
