// Numbers, texts, formats and alphabets.
#include "engine/base/text.h"

#include <gmock/gmock.h>

#include "engine/base/version.h"

namespace {

using testing::ElementsAre;

enum class Team { None, Delta, Recon };

TEST(Texts, FormatNumbers) {
  // In a pattern, 0 demands a digit and # allows one, so 0.5 with "#0.##" has no trailing zero.
  // Rounding happens before the sign is chosen: -0.4 becomes "0", not "-0". 3.25 lies exactly
  // between 3.2 and 3.3 and goes to the even digit. Infinity ignores the pattern. The smallest
  // 64-bit number is included because its positive counterpart doesn't exist.
  const struct {
    std::string_view pattern;
    FormatArgument value;
    std::string_view text;
  } cases[] = {
      {"{0}", 7, "7"},
      {"{0}", 0.4f, "0.4"},
      {"{0}", 100000.0f, "100000"},
      {"{0}", 1e-7, "0.0000001"},
      {"{0:0}", 2.5f, "2"},  // halves are rounded to the even number
      {"{0:0}", 3.5f, "4"},
      {"{0:0}", -0.4f, "0"},
      {"{0:00}", 7, "07"},
      {"{0:00}", -7, "-07"},
      {"{0:000}", 59.6f, "060"},
      {"{0:0000}", 12345, "12345"},
      {"{0:0.0}", 3.25, "3.2"},
      {"{0:0.0}", 3, "3.0"},
      {"{0:D2}", 5, "05"},
      {"{0:F0}", 1234.5f, "1234"},
      {"{0:F2}", 1, "1.00"},
      {"{0:N1}", 1234.56f, "1,234.6"},
      {"{0:#0.##}", 0.5f, "0.5"},
      {"{0:#0.##}", 12.0f, "12"},
      {"{0:#0.##}", 1.239f, "1.24"},
      {"{0:###,###,###,##0}", 0, "0"},
      {"{0:###,###,###,##0}", 1234567, "1,234,567"},
      {"{0:###,###,###,##0}", -123456.7f, "-123,457"},
      {"{0:00}", std::numeric_limits<float>::infinity(), "Infinity"},
      {"{0}", std::numeric_limits<std::int64_t>::min(), "-9223372036854775808"},
  };
  for (const auto& [pattern, value, text] : cases) EXPECT_EQ(Format(pattern, value), text) << pattern;
}

TEST(Texts, FormatLeavesInvalidPlaceholdersAsWritten) {
  const DateTime date(2024, 5, 6, 19, 8, 9);
  EXPECT_EQ(Format("{0:00}:{1:00}", 3, 4), "03:04");
  EXPECT_EQ(Format("{1} {0} {1}", "a", std::string("b")), "b a b");
  EXPECT_EQ(Format("{0} {1}", true, Team::Recon), "True Recon");
  EXPECT_EQ(Format("{0:HH.mm}", date), "19.08");
  // Doubled braces become single ones: "{{" gives "{", then {0} gives 1, and each "}}" gives "}".
  EXPECT_EQ(Format("{{{0}}} }}", 1), "{1} }");
  EXPECT_EQ(Format("{2} {x} {} {-1} { {0", 1, 2), "{2} {x} {} {-1} { {0");
  // D2 is meant for whole numbers and Q is unknown, so both placeholders stay, as does the single
  // brace.
  EXPECT_EQ(Format("{0:D2} {0:Q} 100%}", 1.5f), "{0:D2} {0:Q} 100%}");
  // The index is too large for an int and must not wrap around to a valid one.
  EXPECT_EQ(Format("{99999999999}{", 1), "{99999999999}{");
  EXPECT_EQ(Format("no arguments {0}"), "no arguments {0}");
}

TEST(Texts, OnlyCompleteNumbersAreRead) {
  // Space around a number is allowed, space within it isn't.
  EXPECT_EQ(ToInt(" -12\n"), -12);
  EXPECT_EQ(ToInt("+5"), 5);
  EXPECT_EQ(ToInt64("9007199254740993"), 9'007'199'254'740'993);
  EXPECT_EQ(ToFloat("0.5"), 0.5f);
  EXPECT_EQ(ToDouble("1e3"), 1000.0);
  for (const auto text : {"", " ", "12a", "1 2", "1.5", "+-5", "99999999999"})
    EXPECT_FALSE(ToInt(text)) << text;
  // Common parsers accept "nan" and "-inf", but they are refused here, as is 1e99, which exceeds a
  // float.
  for (const auto text : {"", "0,5", "0x10", "1.5.2", "nan", "-inf", "1e99"})
    EXPECT_FALSE(ToFloat(text)) << text;
}

TEST(Texts, ChangeTheCaseOfAllAlphabets) {
  // The result can be longer than the input: one ß becomes two letters.
  EXPECT_EQ(ToUpper("große"), "GROSSE");
  EXPECT_EQ(ToUpper("straÿe жёлтый ωμέγα ő 5"), "STRAŸE ЖЁЛТЫЙ ΩΜΈΓΑ Ő 5");
  EXPECT_EQ(ToLower("ÀÉ ЖЁЛТЫЙ ΩΜΈΓΑ Ő"), "àé жёлтый ωμέγα ő");
  // Counts characters, not bytes; in UTF-8 this text has 3 * 2 + 4 = 10 bytes.
  EXPECT_EQ(CharacterCount("Жук🙂"), 4);
}

TEST(Texts, InvalidBytesAreReplaced) {
  // Broken sequences get one replacement per byte here, so the three bytes of the surrogate become
  // three characters.
  const struct {
    std::string_view broken, mended;
  } cases[] = {
      {"a\xFFz", "a\uFFFDz"},
      {"\xD0", "\uFFFD"},                                // incomplete character
      {"\xC0\xAF", "\uFFFD\uFFFD"},                      // a slash, encoded with too many bytes
      {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"},            // half of a surrogate pair
      {"\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},  // beyond the last Unicode character
      {"жук🙂", "жук🙂"},
  };
  for (const auto& [broken, mended] : cases) {
    EXPECT_EQ(ValidUtf8(broken), mended);
    // A text is valid exactly when mending leaves it unchanged.
    EXPECT_EQ(IsUtf8(broken), broken == mended);
  }
}

TEST(Texts, AreSplitJoinedAndTrimmed) {
  EXPECT_THAT(Split("a::b::", "::"), ElementsAre("a", "b", ""));
  // Even an empty text has one part, and a separator at the end is followed by an empty part.
  EXPECT_THAT(Split("", ","), ElementsAre(""));
  EXPECT_EQ(Join({"a", "", "b"}, ","), "a,,b");
  // The search runs from the left and goes on after the match, so the last "a" remains.
  EXPECT_EQ(Replace("aaa", "aa", "b"), "ba");
  EXPECT_EQ(Trim("\t a b \r\n"), "a b");
}

TEST(Texts, EnumeratorsAreConvertedToNamesAndBack) {
  EXPECT_EQ(EnumName(Team::Delta), "Delta");
  // A number without an enumerator gives an empty name, which can't be converted back.
  EXPECT_EQ(EnumName(static_cast<Team>(9)), "");
  EXPECT_EQ(EnumFrom<Team>("Recon"), Team::Recon);
  EXPECT_FALSE(EnumFrom<Team>("recon"));
  EXPECT_FALSE(EnumFrom<Team>(""));
}

TEST(Versions, AreOlderWithFewerNumbers) {
  // A missing number is less than 0, so 1.2 comes before 1.2.0. Numbers are compared by value:
  // 1.10 follows 1.2.1, though as text it would come first.
  const std::vector<std::string> ascending{"1.2", "1.2.0", "1.2.0.0", "1.2.1", "1.10", "2.0"};
  for (std::size_t i = 1; i < ascending.size(); ++i)
    EXPECT_LT(Version::From(ascending[i - 1]), Version::From(ascending[i])) << ascending[i];
  // Two to four numbers are required, none of them negative.
  for (const auto text : {"", "1", "1.", "1.x", "1.-2", "1.2.3.4.5"})
    EXPECT_FALSE(Version::From(text)) << text;
}

}
