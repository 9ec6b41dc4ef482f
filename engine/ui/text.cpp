/*
 * Works out how much room a text needs. PreferredSize() asks the current measuring function, by
 * default a rough one that adds up character widths line by line, and keeps the answer until one
 * of the compared inputs changes.
 */
#include "engine/ui/text.h"

#include "engine/base/text.h"

namespace {

constexpr float kCharacterWidth = 0.5f, kLineHeight = 1.2f;  // relative to the text's size

Vec2 RoughMeasure(const Text& text, float widest) {
  Vec2 size{0};
  float line = 0, height = text.size * kLineHeight;
  const auto endLine = [&] {
    size = {std::max(size.x, line), size.y + height};
    line = 0, height = text.size * kLineHeight;
  };
  for (const TextRun& run : text.Runs()) {
    for (const char32_t character : ToCodePoints(run.text)) {
      const float width = run.size * kCharacterWidth;
      // Breaks even within a word, but not before a line's first character. At size 32 and 40
      // units, two characters of 16 fit, and the third starts a new line.
      if (character == U'\n' || (line > 0 && line + width > widest)) endLine();
      if (character == U'\n') continue;
      line += width;
      height = std::max(height, run.size * kLineHeight);
    }
  }
  endLine();
  return size;
}

Text::Measure measure = RoughMeasure;
// Starts above the 0 in a new Measured, so that a text's first call always measures.
int measureNumber = 1;

}

void Text::SetMeasure(Measure measure) {
  ::measure = measure ? std::move(measure) : RoughMeasure;
  ++measureNumber;
}

Vec2 Text::PreferredSize() const {
  const float widest = wraps ? Rect().width : kInfinity;
  const bool known = measured_.text == text && measured_.font == font && measured_.size == size &&
                     measured_.widest == widest && measured_.rich == rich &&
                     measured_.measure == measureNumber;
  if (!known) {
    preferred_ = measure(*this, widest);
    measured_ = {text, font, size, widest, rich, measureNumber};
  }
  return preferred_;
}

std::vector<TextRun> Text::Runs() const {
  if (rich) return ReadRichText(text, color, size);
  return {{text, color, size}};
}
