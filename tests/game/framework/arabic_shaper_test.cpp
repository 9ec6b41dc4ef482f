/*
 * Checks that ShapeArabic turns text from reading order into joined letter forms in the order they
 * are drawn, from left to right.
 */
#include "game/framework/services/arabic_shaper.h"

#include <gtest/gtest.h>

namespace {

TEST(ArabicShaper, JoinsAndOrders) {
  struct Case {
    const char *what, *text, *shaped;
  };
  // The first letter read ends up last: U+0628 U+064A U+062A becomes final U+FE96, medial U+FEF4,
  // initial U+FE91. Latin words and placeholders are moved as wholes, without being reversed
  // inside.
  const Case cases[] = {
      {"initial, medial, final", "\u0628\u064A\u062A", "\uFE96\uFEF4\uFE91"},
      {"a letter that joins only to the right", "\u0628\u0627\u0628", "\uFE8F\uFE8E\uFE91"},
      {"the last letter of the alphabet", "\u064A", "\uFEF1"},
      {"Lam and Alef are one sign", "\u0644\u0627", "\uFEFB"},
      {"joined to the letter before", "\u0628\u0644\u0627", "\uFEFC\uFE91"},
      {"marks go, digits are Western", "\u0628\u064E \u0661\u0662", "12 \uFE8F"},
      {"Latin words keep their order", "\u0628 Go now", "Go now \uFE8F"},
      {"placeholders stay whole", "\u0628 {0}/{1}", "{1}/{0} \uFE8F"},
      {"brackets turn", "(\u0628)", "(\uFE8F)"},
      {"marks still open before they close", "<b>\u0628</b> \u062A", "\uFE95 <b>\uFE8F</b>"},
      {"line by line", "\u0628\n\u062A", "\uFE8F\n\uFE95"},
      {"nothing", "", ""},
  };
  for (const Case& one : cases) EXPECT_EQ(ShapeArabic(one.text), one.shaped) << one.what;
}

}
