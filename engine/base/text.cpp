/*
 * Decodes, encodes and converts UTF-8 text and parses numbers. TakeCodePoint and AppendCodePoint
 * are the two halves on which the Unicode functions build: case mapping, counting and repair
 * decode through the first, and changed texts are written back through the second. Invalid bytes
 * don't stop a conversion but turn into the replacement character, while number parsing gives an
 * empty result instead.
 */
#include "engine/base/text.h"

#include <clocale>
#include <cwctype>

namespace {

constexpr char32_t kReplacement = 0xFFFD;
constexpr std::string_view kBlanks = " \t\r\n\f\v";

// Removes the first character from the text and returns it. If it is invalid, removes one byte and returns
// empty.
std::optional<char32_t> TakeCodePoint(std::string_view& text) {
  // The text must not be empty.
  const auto first = static_cast<unsigned char>(text[0]);
  // Bytes 0x80 to 0xC1 can't begin a character: they are continuation bytes or would begin an
  // encoding that is too long.
  const std::size_t length = first < 0x80 ? 1 : first < 0xC2 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
  char32_t code = length == 1 ? first : first & (0x7Fu >> length);
  bool whole = length > 0 && first < 0xF5 && text.size() >= length;
  for (std::size_t i = 1; whole && i < length; ++i) {
    const auto next = static_cast<unsigned char>(text[i]);
    whole = (next & 0xC0) == 0x80;
    code = code << 6 | (next & 0x3F);
  }
  // An encoding that is longer than necessary is invalid.
  constexpr std::array<char32_t, 5> kLeast{0, 0, 0x80, 0x800, 0x10000};
  whole = whole && code >= kLeast[length] && code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF);
  // Skips only one byte after an error, so a valid character right behind a broken one is still
  // found.
  text.remove_prefix(whole ? length : 1);
  return whole ? std::optional(code) : std::nullopt;
}

void AppendCodePoint(std::string& text, char32_t code) {
  const auto append = [&text](char32_t byte) { text += static_cast<char>(byte); };
  if (code > 0x10FFFF || (code >= 0xD800 && code <= 0xDFFF)) code = kReplacement;
  if (code < 0x80) {
    append(code);
  } else if (code < 0x800) {
    // For example, U+00E9 becomes 0xC3 0xA9: the upper bits are 3, the lower six 0x29.
    append(0xC0 | code >> 6), append(0x80 | (code & 0x3F));
  } else if (code < 0x10000) {
    append(0xE0 | code >> 12), append(0x80 | (code >> 6 & 0x3F)), append(0x80 | (code & 0x3F));
  } else {
    append(0xF0 | code >> 18), append(0x80 | (code >> 12 & 0x3F));
    append(0x80 | (code >> 6 & 0x3F)), append(0x80 | (code & 0x3F));
  }
}

// Works for the letters of all alphabets, regardless of the process's locale.
std::string MapCase(std::string_view text, wint_t (*map)(wint_t, locale_t)) {
  // Created once and kept. If the system lacks this locale, the letters stay as they are.
  static const locale_t allAlphabets = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  std::u32string codes = ToCodePoints(text);
  for (char32_t& code : codes) {
    if (allAlphabets) code = static_cast<char32_t>(map(static_cast<wint_t>(code), allAlphabets));
  }
  return FromCodePoints(codes);
}

template <class T>
std::optional<T> ToNumber(std::string_view text) {
  const auto start = text.find_first_not_of(kBlanks);
  if (start == text.npos) return {};
  text = text.substr(start, text.find_last_not_of(kBlanks) + 1 - start);
  // from_chars accepts no plus sign. "+-5" keeps its plus and so stays invalid.
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  T number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // Rejects numbers that are out of range and texts with a rest, such as "12px".
  if (error != std::errc() || end != text.data() + text.size()) return {};
  if constexpr (std::is_floating_point_v<T>) {
    // from_chars also reads "inf" and "nan".
    if (!std::isfinite(number)) return {};
  }
  return number;
}

}

std::optional<int> ToInt(std::string_view text) {
  return ToNumber<int>(text);
}
std::optional<std::int64_t> ToInt64(std::string_view text) {
  return ToNumber<std::int64_t>(text);
}
std::optional<float> ToFloat(std::string_view text) {
  return ToNumber<float>(text);
}
std::optional<double> ToDouble(std::string_view text) {
  return ToNumber<double>(text);
}

std::string Trim(std::string_view text) {
  const auto start = text.find_first_not_of(kBlanks);
  if (start == text.npos) return {};
  return std::string(text.substr(start, text.find_last_not_of(kBlanks) + 1 - start));
}

std::vector<std::string> Split(std::string_view text, std::string_view separator) {
  std::vector<std::string> pieces;
  // An empty separator would be found at 0 forever.
  if (separator.empty()) return {std::string(text)};
  // For "a,,b" and a comma, this takes "a" and an empty piece; "b" is left for the end. An empty
  // text gives one empty piece.
  for (auto end = text.find(separator); end != text.npos; end = text.find(separator)) {
    pieces.emplace_back(text.substr(0, end));
    text.remove_prefix(end + separator.size());
  }
  pieces.emplace_back(text);
  return pieces;
}

std::string Join(const std::vector<std::string>& pieces, std::string_view separator) {
  std::string text;
  for (const std::string& piece : pieces) {
    // Compares addresses, not contents, so a later piece equal to the first still gets its
    // separator.
    if (&piece != &pieces.front()) text += separator;
    text += piece;
  }
  return text;
}

std::string Replace(std::string_view text, std::string_view what, std::string_view by) {
  // Matches are taken from the left and don't overlap, and inserted text isn't searched again:
  // "aaa" with "aa" replaced by "b" gives "ba".
  return what.empty() ? std::string(text) : Join(Split(text, what), by);
}

std::string ToUpper(std::string_view text) {
  // The mapping turns one code point into one, so this letter needs its own step.
  return Replace(MapCase(text, &towupper_l), "ß", "SS");  // as in German
}
std::string ToLower(std::string_view text) {
  return MapCase(text, &towlower_l);
}

int CharacterCount(std::string_view text) {
  int count = 0;
  // An invalid byte counts as one character, as in ToCodePoints.
  for (; !text.empty(); ++count) TakeCodePoint(text);
  return count;
}

std::u32string ToCodePoints(std::string_view text) {
  std::u32string codes;
  codes.reserve(text.size());
  while (!text.empty()) codes += TakeCodePoint(text).value_or(kReplacement);
  return codes;
}

std::string FromCodePoints(std::u32string_view codePoints) {
  std::string text;
  text.reserve(codePoints.size());
  for (const char32_t code : codePoints) AppendCodePoint(text, code);
  return text;
}

bool IsUtf8(std::string_view text) {
  // Most texts are plain ASCII, which this detects without decoding each character.
  unsigned char bits = 0;
  for (const char c : text) bits |= static_cast<unsigned char>(c);
  while (bits >= 0x80 && !text.empty()) {
    // Tests whether there is a code point, not its value, so U+0000 is valid.
    if (!TakeCodePoint(text)) return false;
  }
  return true;
}

std::string ValidUtf8(std::string_view text) {
  return IsUtf8(text) ? std::string(text) : FromCodePoints(ToCodePoints(text));
}
