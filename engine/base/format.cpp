// Numbers as text, and texts with placeholders.
#include "engine/base/text.h"

namespace {

using Value = FormatArgument::Value;

// Rounds to nearest, halves to even. Omits the minus sign if only zeros are left.
template <class T>
std::string Fixed(T value, int decimals) {
  // Integers don't go through a double, which would change large 64-bit values.
  if constexpr (std::is_integral_v<T>) {
    std::string text = std::to_string(value);
    return decimals > 0 ? text + "." + std::string(static_cast<std::size_t>(decimals), '0') : text;
  } else {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
    // Enough for the largest double: 309 digits, a sign, a point and up to kMostDigits decimals
    // make 410 characters.
    std::array<char, 512> buffer{};
    const auto end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), static_cast<double>(value),
                                   std::chars_format::fixed, decimals);
    std::string text(buffer.data(), end.ptr);
    // With two decimals, -0.001 is first "-0.00" and then "0.00".
    return text[0] == '-' && text.find_first_of("123456789") == text.npos ? text.substr(1) : text;
  }
}

// Writes as many digits as it takes to read the same value back, without an exponent. T must not
// be widened: 0.1f gives "0.1", but as a double it would need many more digits.
template <class T>
std::string Shortest(T value) {
  if (!std::isfinite(value)) return Fixed(value, 0);
  std::array<char, 1100> buffer{};  // more than any double needs
  const auto end =
      std::to_chars(buffer.data(), buffer.data() + buffer.size(), value, std::chars_format::fixed);
  return {buffer.data(), end.ptr};
}

// How to write a number, from a format such as "#0.##", "000" or "###,##0", or a short one: "D2", "F0", "N1".
struct Layout {
  int wholeDigits = 0;                  // minimum; filled up with zeros
  int leastDecimals = 0, decimals = 0;  // zeros after the first `leastDecimals` are dropped
  bool groups = false;                  // separates thousands by commas
};

// Both parsers of formats keep to this limit. Fixed relies on it for the size of its buffer.
constexpr int kMostDigits = 99;

// Reads a letter with an optional number of digits. The format must not be empty. Returns nothing
// for unknown letters and bad numbers.
std::optional<Layout> ShortForm(std::string_view format, bool wholeNumber) {
  constexpr int kUsualDecimals = 2;
  const std::optional<int> digits = format.size() > 1 ? ToInt(format.substr(1)) : std::nullopt;
  if ((format.size() > 1 && !digits) || digits.value_or(0) < 0 || digits.value_or(0) > kMostDigits) return {};
  const int decimals = digits.value_or(kUsualDecimals);
  switch (format[0]) {
    case 'D':
    case 'd':
      if (!wholeNumber) return {};
      // The digits are a minimum and don't include the sign: "D3" writes -5 as "-005".
      return Layout{digits.value_or(1), 0, 0, false};
    case 'F':
    case 'f':
      return Layout{1, decimals, decimals, false};
    case 'N':
    case 'n':
      return Layout{1, decimals, decimals, true};
    default:
      return {};
  }
}

// Reads a format made of digit places. "#0.0##" needs one whole digit and one decimal and allows
// three, so 2.5 is rounded to "2.500" and then shortened to "2.5".
std::optional<Layout> ByDigits(std::string_view format) {
  if (format.find_first_not_of("0#,.") != format.npos || format.size() > kMostDigits) return {};
  const auto point = std::min(format.find('.'), format.size());
  const std::string_view whole = format.substr(0, point);
  const std::string_view decimals = point < format.size() ? format.substr(point + 1) : std::string_view();
  if (decimals.find_first_of(",.") != decimals.npos) return {};
  if (whole.starts_with(',') || whole.ends_with(',')) return {};

  Layout layout;
  const auto firstZero = whole.find('0');
  if (firstZero != whole.npos) {
    // From the first '0' on, each place counts as required, even a '#'. Commas aren't places:
    // "0,000" needs four digits.
    const std::string_view digits = whole.substr(firstZero);
    layout.wholeDigits = static_cast<int>(
        digits.size() - static_cast<std::size_t>(std::count(digits.begin(), digits.end(), ',')));
  }
  // Where the commas stand makes no difference, as Lay always groups by three.
  layout.groups = whole.find(',') != whole.npos;
  layout.decimals = static_cast<int>(decimals.size());
  // Without a '0', npos + 1 wraps around to 0.
  layout.leastDecimals = static_cast<int>(decimals.find_last_of('0') + 1);  // 0 if there is none
  return layout;
}

// Fits a number that is already rounded to the layout. Must not get more decimals than the layout
// allows, because it drops only zeros.
std::string Lay(std::string text, const Layout& layout) {
  if (text.find_first_not_of("-.0123456789") != text.npos) return text;  // infinity or NaN
  const std::string sign = text[0] == '-' ? "-" : "";
  const auto point = std::min(text.find('.'), text.size());
  std::string whole = text.substr(sign.size(), point - sign.size());
  std::string decimals = point < text.size() ? text.substr(point + 1) : "";

  while (std::ssize(decimals) > layout.leastDecimals && decimals.ends_with('0')) decimals.pop_back();
  // A lone zero counts as no digits, so that wholeDigits decides whether to show it: 0.5 is ".5"
  // with "#.##" and "0.5" with "0.##". With "#.##", 0 leaves an empty text.
  if (whole == "0") whole.clear();
  while (std::ssize(whole) < layout.wholeDigits) whole.insert(0, "0");
  if (layout.groups) {
    // Comes after filling up, so added zeros are grouped as well: 5 with "0,000" becomes "0,005".
    // Going from right to left keeps the remaining places valid, and stopping before 0 avoids a
    // comma in front.
    for (auto place = std::ssize(whole) - 3; place > 0; place -= 3)
      whole.insert(static_cast<std::size_t>(place), ",");
  }
  return sign + whole + (decimals.empty() ? "" : "." + decimals);
}

// Empty if the value can't have this format.
std::optional<std::string> ValueText(const Value& value, std::string_view format) {
  return std::visit(
      [format]<class T>(const T& v) -> std::optional<std::string> {
        if constexpr (std::is_same_v<T, std::string_view>) {
          // Texts and bools ignore their format rather than failing.
          return std::string(v);
        } else if constexpr (std::is_same_v<T, bool>) {
          return ToText(v);
        } else if constexpr (std::is_same_v<T, DateTime>) {
          return v.ToText(format.empty() ? "yyyy-MM-dd HH:mm:ss" : format);
        } else {
          if (format.empty()) return ToText(v);
          // The two kinds of format can't be confused: ByDigits rejects letters, and ShortForm
          // needs one at the start.
          std::optional<Layout> layout = ByDigits(format);
          if (!layout) layout = ShortForm(format, std::is_integral_v<T>);
          if (!layout) return {};
          // Rounds first, then drops zeros: with "0.##", 1.999 becomes "2.00" and then "2".
          return Lay(Fixed(v, layout->decimals), *layout);
        }
      },
      value);
}

// Replaces a placeholder, given without its braces: "0" or "0:00". Empty if it isn't valid.
std::optional<std::string> PlaceholderText(std::string_view inside,
                                           std::span<const FormatArgument> arguments) {
  // Only the first colon separates, so "0:HH:mm" passes the format "HH:mm" on.
  const auto colon = std::min(inside.find(':'), inside.size());
  const std::string_view number = inside.substr(0, colon);
  // Allows digits only. This also rules out a negative index, which the check against the number
  // of arguments wouldn't catch.
  if (number.empty() || number.find_first_not_of("0123456789") != number.npos) return {};
  const std::optional<int> index = ToInt(number);
  if (!index || *index >= std::ssize(arguments)) return {};
  const std::string_view format = colon < inside.size() ? inside.substr(colon + 1) : std::string_view();
  return ValueText(arguments[*index].Get(), format);
}

}

std::string ToText(float value) {
  return Shortest(value);
}
std::string ToText(double value) {
  return Shortest(value);
}
std::string ToText(bool value) {
  return value ? "True" : "False";
}

// Goes through the pattern once and never scans inserted text again, so braces within an argument
// stay as they are. Invalid placeholders remain visible in the result instead of causing an error.
std::string FormatAll(std::string_view pattern, std::span<const FormatArgument> arguments) {
  std::string result;
  while (!pattern.empty()) {
    const auto plain = std::min(pattern.find_first_of("{}"), pattern.size());
    result += pattern.substr(0, plain);
    pattern.remove_prefix(plain);
    if (pattern.empty()) break;

    // Doubled braces stand for single ones and are checked before placeholders: "{{0}}" gives
    // "{0}", not the argument.
    if (pattern.starts_with("{{") || pattern.starts_with("}}")) {
      result += pattern[0];
      pattern.remove_prefix(2);
      continue;
    }
    // Stops at either brace, so an unclosed one can't swallow the next placeholder: in "{a{0}",
    // "{a" is kept and "{0}" is replaced.
    const auto end = pattern.find_first_of("{}", 1);
    if (pattern[0] == '{' && end != pattern.npos && pattern[end] == '}') {
      if (const auto text = PlaceholderText(pattern.substr(1, end - 1), arguments)) {
        result += *text;
        pattern.remove_prefix(end + 1);
        continue;
      }
    }
    result += pattern[0];  // not a valid placeholder: keep it as written
    // Skips just the brace, so that the text after it is still searched for placeholders.
    pattern.remove_prefix(1);
  }
  return result;
}
