/*
 * Cleans texts by code point and checks names against a small set of characters. ReadableTexts
 * walks through a whole JSON record and passes each string to ReadableText, which drops what
 * IsReadable rejects.
 */
#include "services/shown_texts.h"

#include "engine/base/text.h"

namespace {

// The longest texts are addresses of pictures.
constexpr std::size_t kLongestText = 512, kLongestSignName = 64;

using Range = std::pair<char32_t, char32_t>;

// Both ends of a range belong to it, so a single character is written as a pair of equal values.
bool IsIn(std::span<const Range> ranges, char32_t character) {
  return std::any_of(ranges.begin(), ranges.end(), [character](const Range& range) {
    return character >= range.first && character <= range.second;
  });
}

}

bool IsReadable(char32_t character) {
  static constexpr std::array kHidden{
      Range{0x00, 0x1F},     Range{0x7F, 0x9F},     Range{0xAD, 0xAD},     Range{0x34F, 0x34F},
      Range{0x61C, 0x61C},   Range{0x115F, 0x1160}, Range{0x17B4, 0x17B5}, Range{0x180B, 0x180F},
      Range{0x200B, 0x200F}, Range{0x2028, 0x202E}, Range{0x2060, 0x206F}, Range{0x3164, 0x3164},
      Range{0xFEFF, 0xFEFF}, Range{0xFFA0, 0xFFA0}, Range{0xFFF0, 0xFFFC}, Range{0xE0000, 0xE0FFF}};
  return !IsIn(kHidden, character);
}

bool IsBlank(char32_t character) {
  static constexpr std::array kBlanks{Range{0x20, 0x20},     Range{0xA0, 0xA0},     Range{0x1680, 0x1680},
                                      Range{0x2000, 0x200A}, Range{0x202F, 0x202F}, Range{0x205F, 0x205F},
                                      Range{0x2800, 0x2800}, Range{0x3000, 0x3000}};
  return IsIn(kBlanks, character);
}

std::string ReadableText(const std::string& text, std::size_t longest) {
  std::u32string characters = ToCodePoints(text);
  // Removing comes before shortening, so hidden characters don't use up the length. Cutting code
  // points instead of bytes never splits a character.
  std::erase_if(characters, [](char32_t c) { return !IsReadable(c); });
  return FromCodePoints(std::u32string_view(characters).substr(0, longest));
}

Json ReadableTexts(Json record) {
  if (record.is_string()) return ReadableText(record.get_ref<const std::string&>(), kLongestText);
  if (record.is_array()) {
    for (Json& item : record) item = ReadableTexts(std::move(item));
  }
  // Numbers, booleans, null and the arrays finished above are returned here.
  if (!record.is_object()) return record;
  Json::object_t readable;
  for (auto& [name, member] : record.get_ref<Json::object_t&>()) {
    // A name is dropped rather than cleaned, since two cleaned names could become equal. Names
    // over 512 characters are dropped, too.
    if (ReadableText(name, kLongestText) == name)
      readable.emplace_back(name, ReadableTexts(std::move(member)));
  }
  return readable;
}

bool IsSignName(std::string_view text) {
  // The size is in bytes. isalnum needs the unsigned char, as negative values are undefined for
  // it.
  return text.size() <= kLongestSignName && std::all_of(text.begin(), text.end(), [](unsigned char c) {
           return std::isalnum(c) || std::strchr("_-./ ", c);
         });
}
