/*
 * Compares whole strings before and after ShapeArabic, which replaces letters by the forms they
 * take beside their neighbours.
 */
#include "engine/ui/arabic_shaper.h"

#include <gtest/gtest.h>

namespace {

TEST(ArabicShaper, JoinsLetters) {
  struct Case {
    const char *what, *text, *shaped;
  };
  // Beh (0628) shows the rule: it is FE91 before a letter it joins, but FE8F when it stands alone.
  // After Alef it stands alone, because Alef joins only to the letter before it.
  const Case cases[] = {
      {"initial, medial, final", "\u0628\u064A\u062A", "\uFE91\uFEF4\uFE96"},
      {"a letter that joins only to the right", "\u0628\u0627\u0628", "\uFE91\uFE8E\uFE8F"},
      {"the last letter of the alphabet", "\u064A", "\uFEF1"},
      {"Lam and Alef are one sign", "\u0644\u0627", "\uFEFB"},
      {"joined to the letter before", "\u0628\u0644\u0627", "\uFE91\uFEFC"},
      {"from one key", "\u0633\uFEFB\u0645", "\uFEB3\uFEFC\uFEE1"},
      {"Urdu", "\u0688\u06C1 \u0679\u06BE\u06D2", "\uFB88\uFEE9 \uFB68\uFBAD\uFEF0"},
      {"joined already", "\uFE91\uFEFC \uFEFB\u060C", "\uFE91\uFEFC \uFEFB\u060C"},
      {"marks go, digits are Western", "\u0628\u064E \u0661\u0662", "\uFE8F 12"},
      {"all else stays", "<b>\u0628</b> {0}\nGo", "<b>\uFE8F</b> {0}\nGo"},
      {"nothing", "", ""},
  };
  for (const Case& one : cases) EXPECT_EQ(ShapeArabic(one.text), one.shaped) << one.what;
}

}
