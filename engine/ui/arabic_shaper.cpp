#include "engine/ui/arabic_shaper.h"

#include "engine/base/text.h"

namespace {

using Letters = std::u32string;

// The forms of a letter have consecutive codes: isolated, final and, for letters that join on both sides,
// initial and medial.
struct Forms {
  char32_t isolated;
  bool joinsBothSides;
};

const std::unordered_map<char32_t, Forms>& AllForms() {
  static const std::unordered_map<char32_t, Forms> forms = [] {
    std::unordered_map<char32_t, Forms> all{
        {0x0679, {0xFB66, true}},
        {0x067E, {0xFB56, true}},
        {0x0686, {0xFB7A, true}},
        {0x0688, {0xFB88, false}},
        {0x0691, {0xFB8C, false}},
        {0x0698, {0xFB8A, false}},
        {0x06A4, {0xFB6A, true}},
        {0x06A9, {0xFB8E, true}},
        {0x06AF, {0xFB92, true}},
        {0x06BA, {0xFB9E, false}},
        {0x06BE, {0xFBAA, true}},
        {0x06CC, {0xFBFC, true}},
        // Few fonts have these two Urdu letters, so the most similar Arabic ones replace them.
        {0x06C1, {0xFEE9, true}},
        {0x06D2, {0xFEEF, false}}};
    // Some keyboards have Lam and Alef on one key, as a single letter.
    for (const char32_t lamAlef : {U'\uFEF5', U'\uFEF7', U'\uFEF9', U'\uFEFB'})
      all[lamAlef] = {lamAlef, false};
    // The forms of the standard letters are consecutive, in alphabetical order.
    char32_t form = 0xFE81;
    for (char32_t letter = 0x0622; letter <= 0x064A; ++letter) {
      if (letter >= 0x063B && letter <= 0x0640) continue;
      static constexpr std::u32string_view kRightOnly =
          U"\u0622\u0623\u0624\u0625\u0627\u0629\u062F\u0630\u0631\u0632\u0648\u0649";
      const bool both = kRightOnly.find(letter) == std::u32string_view::npos;
      all[letter] = {form, both};
      form += both ? 4 : 2;
    }
    return all;
  }();
  return forms;
}

constexpr char32_t kTatweel = 0x0640, kHamza = 0x0621, kLam = 0x0644;

bool IsDiacritic(char32_t c) {
  return (c >= 0x064B && c <= 0x065F) || c == 0x0670;
}
bool JoinsNext(char32_t c) {
  const auto found = AllForms().find(c);
  return c == kTatweel || (found != AllForms().end() && found->second.joinsBothSides);
}
bool JoinsPrevious(char32_t c) {
  return c == kTatweel || AllForms().contains(c);
}

// Lam and Alef are joined into a single character.
char32_t LamAlef(char32_t alef) {
  switch (alef) {
    case 0x0622:
      return 0xFEF5;
    case 0x0623:
      return 0xFEF7;
    case 0x0625:
      return 0xFEF9;
    case 0x0627:
      return 0xFEFB;
    default:
      return 0;
  }
}

char32_t WesternDigit(char32_t c) {
  if (c >= 0x0660 && c <= 0x0669) return c - 0x0660 + U'0';
  if (c >= 0x06F0 && c <= 0x06F9) return c - 0x06F0 + U'0';
  return c;
}

Letters Join(const Letters& text) {
  Letters joined;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char32_t c = text[i];
    const bool afterJoining = i > 0 && JoinsNext(text[i - 1]);
    if (c == kLam && i + 1 < text.size() && LamAlef(text[i + 1])) {
      joined += LamAlef(text[i + 1]) + (afterJoining ? 1 : 0);
      ++i;
      continue;
    }
    const auto forms = AllForms().find(c);
    if (forms == AllForms().end()) {
      joined += c == kHamza ? char32_t{0xFE80} : c;
      continue;
    }
    const bool beforeJoining =
        forms->second.joinsBothSides && i + 1 < text.size() && JoinsPrevious(text[i + 1]);
    joined += forms->second.isolated + (afterJoining ? 1 : 0) + (beforeJoining ? 2 : 0);
  }
  return joined;
}

// In UTF-8, Arabic letters start with one of four bytes.
bool HasArabic(std::string_view text) {
  return std::ranges::any_of(text, [](unsigned char byte) { return byte >= 0xD8 && byte <= 0xDB; });
}

}

std::string ShapeArabic(std::string text) {
  if (!HasArabic(text)) return text;
  Letters letters = ToCodePoints(text);
  std::erase_if(letters, IsDiacritic);
  std::transform(letters.begin(), letters.end(), letters.begin(), WesternDigit);
  return FromCodePoints(Join(letters));
}
