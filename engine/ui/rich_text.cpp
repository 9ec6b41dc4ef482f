/*
 * Splits a text with markup into runs that each have one style. Reader works from front to back:
 * ReadMark consumes a tag at the front, and Append adds the text before the next bracket in the
 * current style. Begin puts the previous style on a stack and Close takes it back, so tags must be
 * properly nested. A tag that is unknown, malformed or never closed stays in the text.
 */
#include "engine/ui/rich_text.h"

#include "engine/base/text.h"

namespace {

constexpr std::string_view kHarmless = "\u2060";  // an invisible character: after it, "<" doesn't start a tag

constexpr std::pair<std::string_view, std::uint32_t> kColors[] = {
    {"aqua", 0x00FFFF}, {"black", 0x000000},   {"blue", 0x0000FF},   {"brown", 0xA52A2A},
    {"cyan", 0x00FFFF}, {"green", 0x008000},   {"grey", 0x808080},   {"gray", 0x808080},
    {"lime", 0x00FF00}, {"magenta", 0xFF00FF}, {"orange", 0xFFA500}, {"purple", 0x800080},
    {"red", 0xFF0000},  {"white", 0xFFFFFF},   {"yellow", 0xFFFF00},
};

Color FromNumber(std::uint32_t rgb, std::uint32_t alpha) {
  const auto part = [](std::uint32_t value) { return static_cast<float>(value & 0xFF) / 255; };
  return {part(rgb >> 16), part(rgb >> 8), part(rgb), part(alpha)};
}

std::optional<Color> ReadColor(std::string_view name) {
  if (name.starts_with('#') && (name.size() == 7 || name.size() == 9)) {
    std::uint32_t number = 0;
    const char* end = name.data() + name.size();
    // All digits must be valid: "#12GG00" stops at the first G and is refused.
    if (std::from_chars(name.data() + 1, end, number, 16).ptr != end) return {};
    // Eight digits end with the alpha. "#FF880080" gives the color FF8800 and the alpha 0x80,
    // about 0.5, because FromNumber uses only the lowest byte of its second argument.
    return name.size() == 7 ? FromNumber(number, 0xFF) : FromNumber(number >> 8, number);
  }
  // The case matters: "Red" isn't found, so its tag is shown as written.
  for (const auto& [known, rgb] : kColors) {
    if (known == name) return FromNumber(rgb, 0xFF);
  }
  return {};
}

class Reader {
 public:
  explicit Reader(TextRun start) : style_(std::move(start)) {}

  std::vector<TextRun> Read(std::string_view text) {
    while (!text.empty()) {
      if (text.front() == '<') {
        if (const std::size_t length = ReadMark(text)) {
          text.remove_prefix(length);
          continue;
        }
      }
      // Starts at 1, because a bracket at the front was just found not to be a tag. From 0, the
      // piece would be empty and the loop would never end.
      const std::size_t end = std::min(text.find('<', 1), text.size());
      Append(text.substr(0, end));
      text.remove_prefix(end);
    }
    return std::move(runs_);
  }

 private:
  struct Open {
    std::string name;
    TextRun before;
  };

  // Returns the length of the tag at the start of the text, or 0 if there is none.
  std::size_t ReadMark(std::string_view text) {
    const std::size_t end = text.find('>');
    if (end == text.npos) return 0;
    std::string_view mark = text.substr(1, end - 1);
    const bool known = mark.starts_with('/') ? Close(mark.substr(1)) : Begin(mark, text.substr(end + 1));
    return known ? end + 1 : 0;
  }

  bool Begin(std::string_view mark, std::string_view rest) {
    const std::size_t equals = mark.find('=');
    const std::string name(mark.substr(0, equals));
    std::string_view value = equals == mark.npos ? std::string_view() : mark.substr(equals + 1);
    // The check of the size keeps a lone quotation mark from counting as both ends.
    if (value.size() > 1 && value.front() == '"' && value.back() == '"')
      value = value.substr(1, value.size() - 2);
    TextRun style = style_;
    // Apply changes a copy, so a refused tag leaves the current style as it was.
    if (!Apply(name, value, style) || rest.find("</" + name + ">") == rest.npos) return false;
    open_.push_back({name, std::exchange(style_, style)});
    return true;
  }

  static bool Apply(const std::string& name, std::string_view value, TextRun& style) {
    if (name == "b" && value.empty()) return style.bold = true;
    if (name == "i" && value.empty()) return style.italic = true;
    if (name == "color") {
      const auto color = ReadColor(value);
      // Multiplies the alphas, so a half transparent text stays half transparent in its colored
      // parts.
      if (color) style.color = color->WithAlpha(color->a * style.color.a);
      return color.has_value();
    }
    if (name == "size") {
      const auto size = ToFloat(value);
      if (size && *size > 0) style.size = *size;
      return size && *size > 0;
    }
    return false;
  }

  bool Close(std::string_view name) {
    // Only the innermost open tag can be closed. If b and i overlap, the closing b comes while i
    // is still open and is shown as text.
    if (open_.empty() || open_.back().name != name) return false;
    style_ = std::move(open_.back().before);
    open_.pop_back();
    return true;
  }

  void Append(std::string_view piece) {
    std::string plain = Replace(piece, kHarmless, "");
    // Pieces are also cut at brackets that aren't tags; joining them keeps such a text in one run.
    if (!runs_.empty() && SameStyle(runs_.back())) {
      runs_.back().text += plain;
    } else {
      runs_.push_back(style_);
      runs_.back().text = std::move(plain);
    }
  }
  bool SameStyle(const TextRun& run) const {
    return run.color == style_.color && run.size == style_.size && run.bold == style_.bold &&
           run.italic == style_.italic;
  }

  TextRun style_;
  std::vector<Open> open_;
  std::vector<TextRun> runs_;
};

}

std::vector<TextRun> ReadRichText(std::string_view text, Color color, float size) {
  return Reader({"", color, size}).Read(text);
}

std::string Literal(std::string_view text) {
  // The invisible character becomes part of the tag's name, so neither Begin nor Close knows it.
  // Append removes it again, so the result is meant for ReadRichText.
  return Replace(text, "<", "<" + std::string(kHarmless));
}
