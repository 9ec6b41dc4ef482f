/*
 * Checks the components that keep labels and signs in the current language. A component takes the
 * initial text of its label as the key, unless code sets another key and parameters, and fills in
 * the translation again whenever the language changes. The main test therefore sets up several
 * kinds of text once and then switches languages repeatedly, comparing all of them each time.
 */
#include "game/framework/texts/localization_text.h"

#include "engine/scene/find.h"
#include "engine/storage/resources.h"
#include "engine/ui/widgets.h"
#include "game/framework/texts/localization.h"
#include "tests/support/world_test.h"

namespace {

// The order of the parameters differs between the languages, and {1:00} pads to two digits: 3 and
// 7 give "Level 3 of 07" in English but "07 Stufen, davon 3" in German.
constexpr const char* kTexts = R"({
  "locales": {"en": "English", "de": "German", "ar": "Arabic"},
  "localization": {
    "English": {"localizeItems": {"level": "Level {0} of {1:00}", "play": "Play"}},
    "German": {"localizeItems": {"level": "{1:00} Stufen, davon {0}", "play": "Spielen"}},
    "Arabic": {"localizeItems": {"level": "{0} {1}", "play": "بيت"}}}})";

class LocalizationTextTest : public WorldTest {
 protected:
  LocalizationTextTest() {
    Resources::Add("Localization/GameLocalize", std::make_shared<TextResource>(kTexts));
  }
  Text& MakeText(const std::string& words) {
    Text& text = canvas.Owner().AddChild("Label").Add<Text>();
    text.text = words;
    // Added after the words are set, because they serve as the key.
    text.With<LocalizationTextUI>();
    return text;
  }
  Canvas& canvas = Create("Menu").Add<Canvas>();
};

TEST_F(LocalizationTextTest, NoTextShowsItsKeyAtFirst) {
  // No frame is played before the check, so the key can't become visible even briefly.
  EXPECT_EQ(MakeText("play").text, "Play");
}

TEST_F(LocalizationTextTest, EveryTextFollowsTheLanguage) {
  // "Rook 7" is no key and has to stay as it is in every language, as does the empty label.
  Text &byScene = MakeText("play"), &byCode = MakeText(""), &unknown = MakeText("Rook 7"),
       &empty = MakeText("");
  auto& sign = Create("Sign").Add<TextMesh>();
  sign.text = "play";
  sign.Owner().Add<LocalizationTextMesh>();
  auto* key = byCode.Get<LocalizationTextUI>();
  key->SetLocalizationKey("level");
  key->SetParameters(std::string("3"), 7);
  PlayFrame();

  byScene.alignment = Anchor::TopLeft;
  const auto see = [&](const char* language, const char* play, const char* level,
                       Anchor begin = Anchor::TopLeft) {
    Localization::Instance()->ChangeLanguage(language);
    EXPECT_EQ(byScene.alignment, begin);
    EXPECT_EQ(byCode.alignment, Anchor::Center);
    EXPECT_EQ(byScene.text, play);
    EXPECT_EQ(sign.text, play);
    EXPECT_EQ(byCode.text, level);
    EXPECT_EQ(unknown.text, "Rook 7");
    EXPECT_EQ(empty.text, "");
  };
  see("German", "Spielen", "07 Stufen, davon 3");
  // Arabic runs from right to left, so a label aligned to the left moves to the right. The centred
  // one stays.
  see("Arabic", "بيت", "3 7", Anchor::TopRight);
  // The new alignment replaces the mirrored one. It must survive the change to German and be
  // mirrored afresh for Arabic.
  byScene.alignment = Anchor::TopLeft;  // the scene changes the alignment
  see("German", "Spielen", "07 Stufen, davon 3");
  see("Arabic", "بيت", "3 7", Anchor::TopRight);
  see("English", "Play", "Level 3 of 07");

  // From here on this label is no longer mirrored.
  byScene.Get<LocalizationTextUI>()->StayLeft();
  see("Arabic", "بيت", "3 7");
  see("English", "Play", "Level 3 of 07");

  Localization::SetTestMode(true);
  // The test mode marks the labels of the interface but not the signs in the world.
  EXPECT_EQ(byScene.text, "~play");
  EXPECT_EQ(sign.text, "Play");
  // The mode is static and would otherwise remain on for later tests.
  Localization::SetTestMode(false);
}

}
