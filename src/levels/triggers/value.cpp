#include "levels/triggers/value.hpp"

#include "engine/core/calls.hpp"
#include "levels/documents/property_list.hpp"
#include "lib/text/split.hpp"

namespace levels {
namespace {

/// Throws when the value lies outside the limit. `what` is "value" or "len", for the message.
void checkLimit(double value, const std::string& property, Limit limit, const char* what) {
  const auto reject = [&](const std::string& end, double bound) {
    rejectProperty(property,
                   end + " " + what + " is " + lib::numberText(bound) + ", and now is" + lib::numberText(value));
  };
  if (value > limit.max) reject("max", limit.max);
  if (value < limit.min) reject("min", limit.min);
}

}  // namespace

void rejectProperty(const std::string& property, const std::string& complaint) {
  throw engine::Error("property " + property + " " + complaint + ", target=nil");
}

double TypeParser::number(const Value& value, const std::string& property, Limit limit) {
  std::optional<double> number;
  if (const auto* given = std::get_if<double>(&value)) number = *given;
  if (const auto* text = std::get_if<std::string>(&value)) number = qm_numberValue(*text);
  if (!number) rejectProperty(property, "is not a number");
  checkLimit(*number, property, limit, "value");
  return *number;
}

std::string TypeParser::string(const Value& value, const std::string& property, Limit limit) {
  std::optional<std::string> text;
  if (const auto* given = std::get_if<std::string>(&value)) text = *given;
  if (const auto* number = std::get_if<double>(&value)) text = lib::numberText(*number);
  if (!text) rejectProperty(property, "is not a text");
  checkLimit(double(text->size()), property, limit, "len");
  return *text;
}

std::optional<bool> TypeParser::boolean(const Value& value) {
  if (const auto* given = std::get_if<bool>(&value)) return *given;
  const auto* text = std::get_if<std::string>(&value);
  if (text && (*text == "true" || *text == "false")) return *text == "true";
  return std::nullopt;
}

}  // namespace levels
