/*
 * Checks the order in which the letters of a mixed text are drawn from left to right.
 */
#include "engine/ui/visual_order.h"

#include <gtest/gtest.h>

#include "engine/base/text.h"

namespace {

TEST(VisualOrder, ArabicIsReversedButNumbersAndLatinWordsArent) {
  struct Case {
    const char *what, *read, *seen;
  };
  // The line is reversed as a whole, then numbers and Latin or Cyrillic words are turned back.
  // Brackets are mirrored, so that they still enclose the same text.
  const Case cases[] = {
      {"a word", "\uFE91\uFEF4\uFE96", "\uFE96\uFEF4\uFE91"},
      {"Latin words and a number", "\uFE8F Go now 3.5 GB!", "!Go now 3.5 GB \uFE8F"},
      {"a share", "\uFE8F 12/30 \uFE95", "\uFE95 12/30 \uFE8F"},
      {"other letters", "\uFE8F \u041C\u0438\u0440", "\u041C\u0438\u0440 \uFE8F"},
      {"brackets", "(\uFE8F) \u00ABGo\u00BB", "\u00ABGo\u00BB (\uFE8F)"},
      {"nothing", "", ""},
  };
  for (const Case& one : cases) {
    std::u32string seen;
    for (const PlacedLetter& placed : InVisualOrder(ToCodePoints(one.read))) seen += placed.letter;
    EXPECT_EQ(FromCodePoints(seen), one.seen) << one.what;
  }
}

}
