#include "levels/documents/property_list.hpp"

#include <algorithm>
#include <cmath>
#include <iostream>
#include <limits>
#include <ranges>
#include <regex>
#include <set>

#include "engine/core/calls.hpp"
#include "lib/text/split.hpp"

namespace levels {

/// One element of a document. A level has tens of thousands, so the children of a container lie side by side in one
/// block of memory, and a key is found by comparing it with each of a dictionary's few keys.
struct QMObject {
  /// The entries are in the document's order. Of several with one key, only the last counts.
  struct Dictionary {
    std::vector<QMObject> entries;
  };
  using Array = std::vector<QMObject>;
  /// `std::monostate` stands for an element whose value cannot be read.
  using Value = std::variant<std::monostate, bool, int64_t, double, std::string, Dictionary, Array>;

  std::string key;  // empty unless the element stands in a dictionary
  Value value;
};

namespace {

const std::vector<QMObject> noElements;

/// The tags, in the order in which they win when a line holds several.
enum class Tag { key, string, real, integer, yes, no, dict, dictEnd, emptyDict, array, arrayEnd, emptyArray, none };
constexpr std::string_view tagTexts[] = {"<key>",  "<string>", "<real>",  "<integer>", "<true/>",  "<false/>",
                                         "<dict>", "</dict>",  "<dict/>", "<array>",   "</array>", "<array/>"};

/// Arrays have no keys, so there a line counts for whatever else it holds. A misplaced "</dict>" counts least there, so
/// that it hides no end of an array.
Tag tagOfLine(std::string_view line, bool inArray) {
  const int first = inArray ? int(Tag::string) : int(Tag::key);
  int best = int(Tag::none);
  for (size_t at = line.find('<'); at != line.npos && best > first; at = line.find('<', at + 1))
    for (int tag = first; tag < best; ++tag)
      if ((!inArray || tag != int(Tag::dictEnd)) && line.substr(at).starts_with(tagTexts[tag])) best = tag;
  return best == int(Tag::none) && inArray && line.find("</dict>") != line.npos ? Tag::dictEnd : Tag(best);
}

/// Returns the text between the first ">" and the last "</" of a line.
std::optional<std::string_view> qm_valueForField(std::string_view line) {
  const size_t open = line.find('>'), close = line.rfind("</");
  if (close == line.npos || open > close) return std::nullopt;
  return line.substr(open + 1, close - open - 1);
}

QMObject::Value scalarOfLine(Tag tag, std::string_view line) {
  if (tag == Tag::yes || tag == Tag::no) return tag == Tag::yes;
  const auto text = qm_valueForField(line);
  if (!text) return {};
  if (tag == Tag::string) return std::string(*text);
  const auto number = qm_numberValue(*text);
  if (!number) return {};
  if (tag == Tag::integer && std::abs(*number) < 1e15 && *number == std::trunc(*number)) return int64_t(*number);
  return *number;
}

class PropertyListReader {
 public:
  PropertyListReader(std::string_view text, const std::string& fileName) : rest_(text), fileName_(fileName) {}

  QMObject::Dictionary root() {
    while (!rest_.empty())
      if (nextLine().find("<dict>") != std::string_view::npos) return {children(Tag::dictEnd, 1)};
    return {};
  }

 private:
  static constexpr int maxDepth = 100;

  std::string_view nextLine() {
    const auto line = rest_.substr(0, rest_.find('\n'));
    rest_.remove_prefix(std::min(rest_.size(), line.size() + 1));
    return line;
  }

  /// Reads the elements of a dictionary or an array, up to its closing tag.
  std::vector<QMObject> children(Tag closing, int depth) {
    if (depth > maxDepth) throw engine::Error(fileName_ + " is damaged: its elements are nested too deeply");
    const size_t first = pending_.size();
    std::string_view key;
    while (!rest_.empty()) {
      const auto line = nextLine();
      const Tag tag = tagOfLine(line, closing == Tag::arrayEnd);
      if (tag == closing) break;
      if (tag == Tag::none) continue;
      if (tag == Tag::key)
        key = qm_valueForField(line).value_or("");
      else if (tag == Tag::arrayEnd)
        console("ERROR: End of array cannot be in a dictionary");
      else if (tag == Tag::dictEnd)
        console("ERROR: Can't have end of dict in an array.");
      else
        pending_.push_back({std::string(key), value(tag, line, depth)});
    }
    std::vector<QMObject> read(std::move_iterator(pending_.begin() + first), std::move_iterator(pending_.end()));
    pending_.resize(first);
    return read;
  }

  QMObject::Value value(Tag tag, std::string_view line, int depth) {
    if (tag == Tag::emptyDict) return QMObject::Dictionary();
    if (tag == Tag::emptyArray) return QMObject::Array();
    if (tag == Tag::dict) return QMObject::Dictionary{children(Tag::dictEnd, depth + 1)};
    if (tag == Tag::array) return children(Tag::arrayEnd, depth + 1);
    return scalarOfLine(tag, line);
  }

  std::string_view rest_;
  const std::string& fileName_;
  /// The elements of all open containers. They wait here so that each container is allocated once, at its final size.
  std::vector<QMObject> pending_;
};

/// Returns null when there is no element, or when its value is of another kind.
template <class T>
const T* valueOfElement(const QMObject* element) {
  return element ? std::get_if<T>(&element->value) : nullptr;
}

std::string_view textOfElement(const QMObject* element) {
  const auto* text = valueOfElement<std::string>(element);
  return text ? *text : std::string_view();
}

double numberOfElement(const QMObject* element) {
  if (const auto* whole = valueOfElement<int64_t>(element)) return double(*whole);
  if (const auto* real = valueOfElement<double>(element)) return *real;
  return qm_numberValue(textOfElement(element)).value_or(0);
}

/// Returns nothing for a container, and for an element without a value.
std::optional<QMDictionary::Scalar> scalarOfElement(const QMObject& element) {
  if (const auto* flag = std::get_if<bool>(&element.value)) return *flag;
  if (const auto* whole = std::get_if<int64_t>(&element.value)) return double(*whole);
  if (const auto* real = std::get_if<double>(&element.value)) return *real;
  if (const auto* text = std::get_if<std::string>(&element.value)) return *text;
  return std::nullopt;
}

/// Returns null when the dictionary has no such key.
const QMObject* entryForKey(const std::vector<QMObject>& entries, std::string_view key) {
  for (const QMObject& entry : entries | std::views::reverse)
    if (entry.key == key) return &entry;
  return nullptr;
}

/// Returns the text between the first opening and the last closing brace.
std::string_view insideBraces(std::string_view text) {
  const size_t open = text.find('{'), close = text.rfind('}');
  return close == text.npos || open > close ? "" : text.substr(open + 1, close - open - 1);
}

std::string sizeText(engine::Size size) {
  return "size = { width: " + lib::numberText(size.width) + " height: " + lib::numberText(size.height) + " }";
}

std::string printElement(const QMObject&);

std::string printEntries(const std::vector<QMObject>& entries) {
  std::string text;
  for (const QMObject& entry : entries)
    if (&entry == entryForKey(entries, entry.key)) text += "<key>" + entry.key + "</key>\n" + printElement(entry);
  return text;
}

std::string printElement(const QMObject& element) {
  const QMObject::Value& value = element.value;
  if (const auto* dictionary = std::get_if<QMObject::Dictionary>(&value))
    return "<dict>\n" + printEntries(dictionary->entries) + "</dict>\n";
  if (const auto* array = std::get_if<QMObject::Array>(&value)) {
    std::string text = "<array>\n";
    for (const QMObject& inner : *array) text += printElement(inner);
    return text + "</array>\n";
  }
  if (const auto* flag = std::get_if<bool>(&value)) return *flag ? "<true/>\n" : "<false/>\n";
  if (const auto* whole = std::get_if<int64_t>(&value)) return "<integer>" + std::to_string(*whole) + "</integer>\n";
  if (const auto* real = std::get_if<double>(&value)) return "<real>" + lib::numberText(*real) + "</real>\n";
  if (const auto* text = std::get_if<std::string>(&value)) return "<string>" + *text + "</string>\n";
  return "<unknown></unknown>\n";
}

}  // namespace

void console(const std::string& line) { std::cout << line << '\n'; }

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
  return "{" + lib::numberText(point.x) + ", " + lib::numberText(point.y) + "}";
}

void qm_printSize(engine::Size size) { console("{ " + sizeText(size) + "}"); }

void qm_printRect(const Rect& rect) {
  console("{ origin { x: " + lib::numberText(rect.origin.x) + " y: " + lib::numberText(rect.origin.y) + " } " +
          sizeText(rect.size) + "}");
}

std::vector<std::string> qm_splitString(const std::string& text, const std::string& separator) {
  const std::regex pattern(separator);
  std::vector<std::string> pieces(std::sregex_token_iterator(text.begin(), text.end(), pattern, -1), {});
  if (!pieces.empty() && pieces.front().empty()) pieces.erase(pieces.begin());
  return pieces;
}

// Dictionaries.

QMDictionary::QMDictionary() : QMDictionary(nullptr, noElements) {}

QMDictionary::QMDictionary(Elements entries) : entries_(std::make_shared<const Elements>(std::move(entries))) {}

QMDictionary QMDictionary::read(std::string_view text, const std::string& fileName) {
  return QMDictionary(PropertyListReader(text, fileName).root().entries);
}

const QMObject* QMDictionary::find(std::string_view key, const char* kind) const {
  const QMObject* entry = entryForKey(*entries_, key);
  if (!entry) console(std::string(kind) + " for key " + std::string(key) + " is not available");
  return entry;
}

bool QMDictionary::has(std::string_view key) const { return entryForKey(*entries_, key); }
bool QMDictionary::isEmpty() const { return entries_->empty(); }

std::vector<std::string> QMDictionary::allKeys() const {
  std::set<std::string> keys;
  for (const QMObject& entry : *entries_) keys.insert(entry.key);
  return {keys.begin(), keys.end()};
}

std::string QMDictionary::stringForKey(std::string_view key) const {
  const QMObject* entry = find(key, "String");
  if (const auto* whole = valueOfElement<int64_t>(entry)) return std::to_string(*whole);
  if (const auto* real = valueOfElement<double>(entry)) return lib::numberText(*real);
  return std::string(textOfElement(entry));
}

double QMDictionary::floatForKey(std::string_view key) const { return numberOfElement(find(key, "Float")); }

int QMDictionary::intForKey(std::string_view key) const {
  using Limits = std::numeric_limits<int>;
  return int(std::clamp<double>(numberOfElement(find(key, "Int")), Limits::min(), Limits::max()));
}

bool QMDictionary::boolForKey(std::string_view key) const {
  const auto* flag = valueOfElement<bool>(find(key, "Bool"));
  return flag && *flag;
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
  const QMObject* entry = find(key, "Array");
  if (const auto* array = valueOfElement<QMObject::Array>(entry)) return QMArray(entries_, *array);
  if (entry) console("Object for key " + std::string(key) + " is not an array");
  return QMArray(nullptr, noElements);
}

std::optional<QMDictionary> QMDictionary::dictForKey(std::string_view key) const {
  const auto* dictionary = valueOfElement<QMObject::Dictionary>(entryForKey(*entries_, key));
  if (!dictionary) return std::nullopt;
  return QMDictionary(entries_, dictionary->entries);
}

QMDictionary::Scalars QMDictionary::tableWithKeysAndObjects() const {
  Scalars table;
  for (const QMObject& entry : *entries_) {
    table.erase(entry.key);
    if (auto scalar = scalarOfElement(entry)) table[entry.key] = std::move(*scalar);
  }
  return table;
}

QMDictionary QMDictionary::withEntry(QMObject entry) const {
  Elements copy = *entries_;
  copy.push_back(std::move(entry));
  return QMDictionary(std::move(copy));
}

QMDictionary QMDictionary::with(const std::string& key, const std::string& text) const {
  return withEntry({key, text});
}

QMDictionary QMDictionary::with(const std::string& key, const QMDictionary& dictionary) const {
  return withEntry({key, QMObject::Dictionary{*dictionary.entries_}});
}

QMDictionary QMDictionary::with(const std::string& key, const std::vector<QMDictionary>& array) const {
  QMObject::Array elements;
  for (const auto& dictionary : array) elements.push_back({"", QMObject::Dictionary{*dictionary.entries_}});
  return withEntry({key, std::move(elements)});
}

std::string QMDictionary::print() const { return printEntries(*entries_); }

// Arrays.

int QMArray::count() const { return int(elements_->size()); }

const QMObject* QMArray::find(int index) const {
  return index >= 0 && index < count() ? &(*elements_)[index] : nullptr;
}

std::optional<QMDictionary> QMArray::dictAtIndex(int index) const {
  const auto* dictionary = valueOfElement<QMObject::Dictionary>(find(index));
  if (!dictionary) return std::nullopt;
  return QMDictionary(elements_, dictionary->entries);
}

std::optional<QMArray> QMArray::arrayAtIndex(int index) const {
  const auto* array = valueOfElement<QMObject::Array>(find(index));
  if (!array) return std::nullopt;
  return QMArray(elements_, *array);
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
  for (const QMObject& element : *elements_) found.push_back(qm_pointFromString(textOfElement(&element)));
  return found;
}

QMArray::QMArray(Elements elements) : elements_(std::make_shared<const Elements>(std::move(elements))) {}

std::vector<QMDictionary::Scalar> QMArray::tableWithObjects() const {
  std::vector<QMDictionary::Scalar> table;
  for (const QMObject& element : *elements_)
    if (auto scalar = scalarOfElement(element)) table.push_back(std::move(*scalar));
  return table;
}

QMArray QMArray::reMoveObjectAtIdx(int index) const {
  Elements copy = *elements_;
  static_cast<void>(copy.at(index));  // throws if there is none
  copy.erase(copy.begin() + index);
  return QMArray(std::move(copy));
}

QMArray QMArray::setObjectAtIdx(const QMDictionary& object, int index) const {
  Elements copy = *elements_;
  copy.at(index).value = QMObject::Dictionary{*object.entries_};
  return QMArray(std::move(copy));
}

std::string QMArray::print() const {
  std::string text;
  for (const QMObject& element : *elements_) text += printElement(element);
  return text;
}

}  // namespace levels
