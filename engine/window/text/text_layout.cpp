#include "engine/window/text/text_layout.h"

#include "engine/base/text.h"
#include "engine/ui/arabic_shaper.h"
#include "engine/ui/visual_order.h"

namespace {

constexpr float kLineHeight = 1.2f;  // relative to the text's size
constexpr float kBaseline = 0.96f;   // from the top of the line, so that capital letters are in the middle
constexpr float kSmallest = 0.5f;    // share of its size to which a text can shrink
constexpr float kTiny = 0.02f;  // the same without markup, as for names, which players can make very long
constexpr float kShrinkStep = 0.93f;
constexpr float kTolerance = 1.005f;  // so that a text fits into an area of exactly its measured size

struct Line {
  std::size_t first = 0, end = 0;
  float width = 0, height = 0;
  bool rightToLeft = false;
};

// The character from which a glyph was made.
struct Source {
  char32_t letter = 0;
  bool bold = false;
};

class Layouter {
 public:
  Layouter(const Font* font, float widest, float share) : font_(font), widest_(widest), share_(share) {}

  void Add(const TextRun& run) {
    const float size = run.size * share_;
    lineHeight_ = std::max(lineHeight_, size * kLineHeight);
    for (const char32_t character : ToCodePoints(run.text)) {
      if (character == U'\n') {
        EndParagraph();
        lineHeight_ = size * kLineHeight;
      } else {
        AddLetter(character, run, size);
      }
    }
    laid.endSize = size;
  }

  void Finish(Anchor alignment, Vec2 area) {
    EndParagraph();
    const Vec2 shares = ShareOf(alignment);
    float top = (area.y - laid.size.y) * (1 - shares.y);
    for (const Line& line : lines_) {
      if (line.rightToLeft) TurnRound(line);
      const Vec2 start{(area.x - line.width) * shares.x, top + line.height * kBaseline / kLineHeight};
      for (std::size_t i = line.first; i < line.end; ++i) laid.glyphs[i].pen += start;
      laid.end = start + Vec2(line.rightToLeft ? 0 : line.width, 0);
      top += line.height;
    }
  }

  std::size_t LineCount() const { return lines_.size(); }
  bool BreaksWord() const { return breaksWord_; }
  LaidText laid;

 private:
  void AddLetter(char32_t character, const TextRun& run, float size) {
    const FontGlyph glyph = FindGlyph(font_, run.bold, character);
    const float kerning =
        before_.face == glyph.face ? glyph.face->Kerning(before_.glyph, glyph.glyph) * size : 0;
    const float width = glyph.face->Advance(glyph.glyph) * size;
    pen_ += kerning;
    if (character == U' ') breakWidth_ = pen_;
    if (character != U' ' && pen_ + width > widest_) BreakLine();
    laid.glyphs.push_back({glyph, size, run.italic, run.color, {pen_, 0}});
    sources_.push_back({character, run.bold});
    pen_ += width;
    before_ = glyph;
    if (character != U' ') wordWidth_ += kerning + width;
    if (character == U'-') breakWidth_ = pen_;
    if (character == U' ' || character == U'-') {
      afterBreak_ = laid.glyphs.size();
      EndWord();
    }
  }

  // Ignores words that would be too long even at the smallest size, so that the others stay legible.
  void EndWord() {
    breaksWord_ |= wordWidth_ > widest_ && wordWidth_ * kSmallest <= widest_ * share_;
    wordWidth_ = 0;
  }

  // Breaks after the last space or hyphen, or before this letter if the line is a single word.
  void BreakLine() {
    if (laid.glyphs.size() == LineStart()) return;
    const bool atBlank = afterBreak_ > LineStart();
    const std::size_t next = atBlank ? afterBreak_ : laid.glyphs.size();
    const float start = next < laid.glyphs.size() ? laid.glyphs[next].pen.x : pen_;
    const float rest = pen_ - start, height = lineHeight_;
    EndLine(next, atBlank ? breakWidth_ : pen_);
    for (std::size_t i = next; i < laid.glyphs.size(); ++i) laid.glyphs[i].pen.x -= start;
    pen_ = rest, lineHeight_ = height;
  }

  // A single Arabic letter makes the whole paragraph right-to-left, no matter how its lines were broken.
  void EndParagraph() {
    EndWord();
    EndLine(laid.glyphs.size(), pen_);
    const std::size_t first = lines_[paragraph_].first;
    const bool rightToLeft =
        std::any_of(sources_.begin() + static_cast<std::ptrdiff_t>(first), sources_.end(),
                    [](const Source& source) { return IsRightToLeft(source.letter); });
    for (; paragraph_ < lines_.size(); ++paragraph_) lines_[paragraph_].rightToLeft = rightToLeft;
  }

  void TurnRound(const Line& line) {
    std::u32string letters;
    for (std::size_t i = line.first; i < line.end; ++i) letters += sources_[i].letter;
    const std::vector<LaidGlyph> before(laid.glyphs.begin() + static_cast<std::ptrdiff_t>(line.first),
                                        laid.glyphs.begin() + static_cast<std::ptrdiff_t>(line.end));
    const auto startOf = [&](std::size_t index) {  // spaces at the end of a line take up no room
      return index < before.size() ? std::min(before[index].pen.x, line.width) : line.width;
    };
    float pen = 0;
    std::size_t next = line.first;
    for (const auto& [index, letter] : InVisualOrder(letters)) {
      LaidGlyph& glyph = laid.glyphs[next++];
      glyph = before[index];
      glyph.pen.x = pen;
      pen += startOf(index + 1) - startOf(index);
      if (letter != letters[index]) glyph.glyph = FindGlyph(font_, sources_[line.first + index].bold, letter);
    }
  }

  void EndLine(std::size_t end, float width) {
    lines_.push_back({LineStart(), end, width, lineHeight_});
    laid.size = {std::max(laid.size.x, width), laid.size.y + lineHeight_};
    pen_ = 0, afterBreak_ = 0, before_ = {};
  }
  std::size_t LineStart() const { return lines_.empty() ? 0 : lines_.back().end; }

  const Font* font_;
  float widest_, share_;  // share_: the text's current share of its original size
  std::vector<Line> lines_;
  std::vector<Source> sources_;  // one for each glyph
  std::size_t paragraph_ = 0;    // the first line of the current paragraph
  float pen_ = 0, lineHeight_ = 0;
  FontGlyph before_;
  std::size_t afterBreak_ = 0;  // where the line can be broken, and its width in that case
  float breakWidth_ = 0, wordWidth_ = 0;
  bool breaksWord_ = false;  // a word was broken that would fit at a smaller size
};

// This is only done here, because texts are also copied and sent to other programs, which need the original
// letters.
std::vector<TextRun> Joined(std::vector<TextRun> runs) {
  for (TextRun& run : runs) run.text = ShapeArabic(std::move(run.text));
  return runs;
}

Layouter LaidRuns(const std::vector<TextRun>& runs, const Font* font, float widest, float share) {
  Layouter layouter(font, widest, share);
  for (const TextRun& run : runs) layouter.Add(run);
  return layouter;
}

// Returns the share of its original size to try next if the text is too large for its area. A single line may
// be higher than the area. Names can be broken anywhere, because they are often a single long word.
float Shrunk(const Layouter& layouter, const TextLook& look, float share) {
  const Vec2 size = layouter.laid.size, area = look.area * kTolerance;
  const bool isTooHigh = size.y > area.y && layouter.LineCount() > 1;
  if (look.wraps && (isTooHigh || (look.rich && layouter.BreaksWord()))) return share * kShrinkStep;
  return size.x > area.x ? share * std::min(look.area.x / size.x, kShrinkStep) : share;
}

}

LaidText LayOut(const TextLook& look) {
  const std::vector<TextRun> runs =
      Joined(look.rich ? ReadRichText(look.text, look.color, look.size)
                       : std::vector<TextRun>{{std::string(look.text), look.color, look.size}});
  const bool shrinks = look.shrinks && look.area.x > 0 && look.area.y > 0;
  const float smallest = look.rich ? kSmallest : kTiny;
  const float widest = look.wraps && look.area.x > 0 ? look.area.x * kTolerance : kInfinity;
  for (float share = 1;;) {
    Layouter layouter = LaidRuns(runs, look.font, widest, share);
    layouter.Finish(look.alignment, look.area);
    const float next = shrinks ? std::max(Shrunk(layouter, look, share), smallest) : share;
    if (next == share) return std::move(layouter.laid);
    share = next;
  }
}

Vec2 MeasureText(const Text& text, float widest) {
  Layouter layouter = LaidRuns(Joined(text.Runs()), text.font.get(), widest, 1);
  layouter.Finish(Anchor::TopLeft, {0, 0});
  return layouter.laid.size;
}
