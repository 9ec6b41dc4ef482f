#include "engine/window/text/text_layout.h"

#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "tests/support/test_folder.h"
#include "tests/support/world_test.h"

namespace {

class TextLayoutTest : public WorldTest {
 protected:
  // Returns the position of the first letter of this colour.
  static Vec2 PenOf(const LaidText& laid, const Color& color) {
    const auto found = std::find_if(laid.glyphs.begin(), laid.glyphs.end(),
                                    [&](const LaidGlyph& glyph) { return glyph.color == color; });
    EXPECT_NE(found, laid.glyphs.end());
    return found == laid.glyphs.end() ? Vec2(0) : found->pen;
  }
};

// Arabic is read from right to left, but the lines are in the usual order. Names and coloured words stay in
// their places.
TEST_F(TextLayoutTest, ArabicParagraphsAreBrokenBeforeTheyAreReversed) {
  const std::string text = Format(
      "<color=red>\uFE91\uFEF4\uFE96</color> {0} \uFE91\uFEF4\uFE96 <color=blue>\uFE91\uFEF4\uFE96</color>",
      "<color=lime>Go</color> <color=yellow>now</color>");
  const Color red{1, 0, 0}, green{0, 1, 0}, blue{0, 0, 1}, yellow{1, 1, 0};
  TextLook look;
  look.text = text, look.alignment = Anchor::TopRight, look.wraps = true, look.shrinks = false;
  look.area = {0, 0};  // everything on one line, to measure its width
  look.area = {LayOut(look).size.x * 0.8f, 500};
  const LaidText laid = LayOut(look);
  EXPECT_GT(PenOf(laid, red).x, PenOf(laid, green).x);
  EXPECT_EQ(PenOf(laid, red).y, PenOf(laid, green).y);
  EXPECT_LT(PenOf(laid, green).x, PenOf(laid, yellow).x) << "Latin words must run from left to right";
  EXPECT_GT(PenOf(laid, blue).y, PenOf(laid, red).y) << "the end of the text must be on the last line";
  for (const LaidGlyph& glyph : laid.glyphs) {
    EXPECT_GE(glyph.pen.x, 0);
    EXPECT_LE(glyph.pen.x, look.area.x);
  }
}

// Letters are joined while players type their name, and in other players' lists. Text that is already joined
// looks the same.
TEST_F(TextLayoutTest, ArabicLettersAreJoinedInAllTexts) {
  Text& name = Create("Name").Add<Text>();
  std::vector<std::vector<std::uint32_t>> seen;
  for (const char* letters : {"\u0633\u0644\u0627\u0645 \u0661", "\uFEB3\uFEFC\uFEE1 1"}) {
    for (const bool rich : {true, false}) {
      name.text = letters, name.rich = rich;
      TextLook look;
      look.text = name.text, look.rich = rich;
      const LaidText laid = LayOut(look);
      EXPECT_EQ(MeasureText(name, kInfinity), laid.size);
      auto& glyphs = seen.emplace_back();
      for (const LaidGlyph& glyph : laid.glyphs) glyphs.push_back(glyph.glyph.glyph);
    }
  }
  EXPECT_EQ(seen.front().size(), 5u) << "Lam and Alef must be joined to one glyph";
  for (const auto& glyphs : seen) EXPECT_EQ(glyphs, seen.front());
}

TEST_F(TextLayoutTest, LongWordsAreShrunkInsteadOfBroken) {
  TextLook look;
  look.text = "Zitadellenharnisch", look.wraps = true, look.area = {220, 200};
  const LaidText laid = LayOut(look);
  EXPECT_EQ(laid.glyphs.front().pen.y, laid.glyphs.back().pen.y);
  EXPECT_LT(laid.glyphs.front().size, look.size);
}

// Answers from the backend have few spaces. The console shows them between other lines.
TEST_F(TextLayoutTest, AWordThatNeverFitsDoesntShrinkTheOthers) {
  const std::string text = "Answer\n" + std::string(200, 'x') + "\nOK";
  TextLook look;
  look.text = text, look.wraps = true, look.area = {600, 1000};
  EXPECT_EQ(LayOut(look).glyphs.front().size, look.size);
  // A word that fits when it is smaller still isn't broken.
  const std::string both = "Zitadellenharnisch " + std::string(200, 'x');
  look.text = both, look.area = {220, 5000};
  const LaidText laid = LayOut(look);
  EXPECT_EQ(laid.glyphs[0].pen.y, laid.glyphs[17].pen.y);
}

// Long names mustn't cover the numbers of other players.
TEST_F(TextLayoutTest, NamesOfAnyLengthFitTheirArea) {
  const std::string name(128, 'W');
  TextLook look;
  look.text = name, look.rich = false, look.area = {300, 40};
  EXPECT_LE(LayOut(look).size.x, 302);
}

TEST_F(TextLayoutTest, ALongOneWordNameIsBrokenIntoTwoLines) {
  TextLook look;
  look.text = "WWWWLongNameHere1420", look.size = 34, look.area = {270, 76}, look.rich = false,
  look.wraps = true;
  const LaidText laid = LayOut(look);
  EXPECT_GT(laid.glyphs.front().size, 30);
  EXPECT_LT(laid.glyphs.front().pen.y, laid.glyphs.back().pen.y);
}

// If a letter were invisible, players could add it to another player's name and pretend to be them.
TEST_F(TextLayoutTest, LettersAreFoundInAnyFont) {
  TextLook look;
  const auto isSeen = [&look](const char* letter) {
    look.text = letter;
    const FontGlyph glyph = LayOut(look).glyphs.front().glyph;
    return !glyph.face->Draw(glyph.glyph, 20, false, 0).cover.empty();
  };
  for (const char* letter : {"\u9F8D", "\u03C2", "\u0301"}) EXPECT_TRUE(isSeen(letter)) << letter;
  for (const char* sign : {"\u200D", "\uFE0F", "\u00A0", "\u3000"})
    EXPECT_FALSE(isSeen(sign)) << JsonText(sign);
}

TEST_F(TextLayoutTest, WithoutTheGamesFontsTheMostSimilarOneIsUsed) {
  const TestFolder folder;
  Files::Write(
      folder / "fonts.conf",
      "<fontconfig><include>/etc/fonts/fonts.conf</include><selectfont>"
      "<rejectfont><glob>/*.*</glob></rejectfont><acceptfont><glob>/*/DejaVuSans.ttf</glob></acceptfont>"
      "</selectfont></fontconfig>");
  setenv("FONTCONFIG_FILE", (folder / "fonts.conf").c_str(), true);
  TextLook look;
  look.text = "Rookfall <b>\u0416\u00DF</b> \uFE91\uFEF4\uFE96 <b>\uFE91</b>";
  const LaidText laid = LayOut(look);
  for (const LaidGlyph& glyph : laid.glyphs) {
    EXPECT_NE(glyph.glyph.glyph, 0u);
    EXPECT_EQ(glyph.glyph.face, laid.glyphs.front().glyph.face);
  }
}

}
