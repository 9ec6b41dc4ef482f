// Texts are UTF-8. Numbers use a decimal point and commas, regardless of the locale.
#pragma once

#include "engine/base/date_time.h"
#include "engine/base/names.h"

class FormatArgument;
std::string FormatAll(std::string_view pattern, std::span<const FormatArgument> arguments);

// Replaces placeholders, such as those in "{0:00}:{1:00}", with the arguments. Formats: "0", "00", "0.0",
// "#0.##", "###,###,###,##0", "D2", "F0", "N1", and the patterns of DateTime::ToText for dates. A doubled
// brace gives a single one. Invalid placeholders stay as written.
template <class... Args>
std::string Format(std::string_view pattern, const Args&... args) {
  const std::array<FormatArgument, sizeof...(Args)> arguments{FormatArgument(args)...};
  return FormatAll(pattern, arguments);
}

// The shortest text that converts back to the same number, without an exponent.
std::string ToText(float value);
std::string ToText(double value);
std::string ToText(bool value);  // "True", "False"
template <std::integral T>
std::string ToText(T value) {
  return std::to_string(value);
}

// Empty unless the whole text is a finite number. Spaces around it are ignored.
std::optional<int> ToInt(std::string_view text);
std::optional<std::int64_t> ToInt64(std::string_view text);
std::optional<float> ToFloat(std::string_view text);
std::optional<double> ToDouble(std::string_view text);

std::string Trim(std::string_view text);
std::vector<std::string> Split(std::string_view text, std::string_view separator);  // includes empty pieces
std::string Join(const std::vector<std::string>& pieces, std::string_view separator);
std::string Replace(std::string_view text, std::string_view what, std::string_view by);  // every occurrence
std::string ToUpper(std::string_view text);                                              // for all alphabets
std::string ToLower(std::string_view text);
int CharacterCount(std::string_view text);           // code points, not bytes
std::u32string ToCodePoints(std::string_view text);  // invalid bytes become U+FFFD
std::string FromCodePoints(std::u32string_view codePoints);
bool IsUtf8(std::string_view text);
std::string ValidUtf8(std::string_view text);  // replaces invalid bytes

// An argument of Format: a number, text, flag, date or enum. Enums are written by name.
class FormatArgument {
 public:
  FormatArgument(std::string_view text) : value_(text) {}
  FormatArgument(const std::string& text) : value_(std::string_view(text)) {}
  FormatArgument(const char* text) : value_(std::string_view(text)) {}
  FormatArgument(bool flag) : value_(flag) {}
  FormatArgument(float number) : value_(number) {}
  FormatArgument(double number) : value_(number) {}
  FormatArgument(const DateTime& date) : value_(date) {}
  template <std::integral T>
  FormatArgument(T number) : value_(static_cast<std::int64_t>(number)) {}
  template <class E>
    requires std::is_enum_v<E>
  FormatArgument(E value) {
    if (const auto name = EnumName(value); !name.empty()) {
      value_ = name;
    } else {
      value_ = static_cast<std::int64_t>(value);
    }
  }
  using Value = std::variant<std::int64_t, float, double, bool, std::string_view, DateTime>;
  const Value& Get() const { return value_; }

 private:
  Value value_;
};
