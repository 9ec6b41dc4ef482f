/*
 * Checks how the game picks a language, looks up texts and adapts text in the world to the
 * language. Each test supplies the texts as a JSON resource before the localization object is
 * first used, because that object reads them when it is created. Language choices are kept in the
 * settings, so destroying the object and asking for it again acts like the next start of the game.
 * The device's locale counts only while no choice is stored.
 */
#include "game/framework/texts/localization.h"

#include "engine/picture/renderers.h"
#include "engine/storage/settings.h"
#include "services/device/device.h"
#include "services/device/java.h"
#include "services/panels/panel.h"
#include "tests/support/world_test.h"

namespace {

// Only German has rules: alignment 0 becomes 2, and the font "Narrow" is replaced by "Wide", whose
// path is given under "fonts". The other languages show that texts without rules keep their look.
constexpr const char* kTexts = R"({
  "fonts": {"Wide": "Fonts/Wide"},
  "locales": {"en": "English", "de": "German", "pt-br": "Brazilian", "ar": "Arabic"},
  "localization": {
    "English": {"localizeItems": {"play": "Play"}},
    "German": {"localizeItems": {"play": "Spielen"},
               "rules": {"alignments": {"0": 2}, "fonts": {"Narrow": "Wide"}}},
    "Brazilian": {"localizeItems": {"play": "Jogar"}},
    "Arabic": {"localizeItems": {"play": "بيت"}}}})";

class LocalizationTest : public WorldTest {
 protected:
  LocalizationTest() { Provide(kTexts); }
  static void Provide(const std::string& texts) {
    Resources::Add("Localization/GameLocalize", std::make_shared<TextResource>(texts));
  }
  static Localization& Texts() { return *Localization::Instance(); }
  static std::string LanguageOf(const std::string& language, const std::string& country) {
    DeviceFacts facts;
    facts.language = language;
    facts.country = country;
    Device::SetFacts(facts);
    return NextRun().Language();
  }
  static Localization& NextRun() {
    // Destroyed at once and not at the end of the frame, so that the next call can't find the old
    // object and has to create a new one.
    if (Localization::IsAlive()) DestroyNow(&Texts().Owner());
    return Texts();
  }
};

TEST_F(LocalizationTest, TheDevicesLocaleChoosesTheFirstLanguage) {
  struct Case {
    const char *language, *country, *chosen;
  };
  // Austria gets German, as the language alone is enough. Brazilian is listed with its country, so
  // Portugal doesn't match it and falls back to English. The last case also leaves English stored
  // for the check after the loop.
  for (const Case& one : {Case{"en", "US", "English"},
                          {"de", "AT", "German"},
                          {"pt", "BR", "Brazilian"},
                          {"pt", "PT", "English"},
                          {"ar", "EG", "Arabic"},
                          {"", "", "English"}}) {
    // Each run stores the language it found, which would decide all later cases.
    Settings::Delete("currentLanguage");
    EXPECT_EQ(LanguageOf(one.language, one.country), one.chosen) << one.language << " " << one.country;
  }
  // The stored choice takes precedence over the device's language.
  EXPECT_EQ(LanguageOf("de", "DE"), "English");
}

TEST_F(LocalizationTest, EnglishIsUsedIfTheLanguageIsUnknown) {
  // The stored text is no known locale, as in damaged settings.
  Settings::SetText("currentLanguage", "?!\n");
  EXPECT_EQ(NextRun().Language(), "English");
  Settings::Delete("currentLanguage");
  // The question for the device's locale fails. The error is reported, but the game still starts
  // in English and stores that as the locale "en", not as the language's name.
  Java::Answer("java.util.Locale", "getDefault",
               [](const JavaObject&, const JavaValues&) -> JavaValue { throw JavaError("no locale"); });
  ExpectError("no locale");
  EXPECT_EQ(NextRun().Language(), "English");
  EXPECT_EQ(Settings::GetText("currentLanguage"), "en");
}

TEST_F(LocalizationTest, AChosenLanguageIsAnnouncedAndSaved) {
  int changes = 0;
  Texts().OnChangeLanguageEvent.Add([&] { ++changes; });
  Texts().ChangeLanguage("English");
  // Choosing the language that is already in use announces nothing.
  EXPECT_EQ(changes, 0);
  Texts().ChangeLanguage("German");
  Texts().ChangeLanguage("Klingon");  // unknown: the language stays, but all texts are updated
  EXPECT_EQ(changes, 2);
  // The new run still speaks German, so the unknown language wasn't stored.
  EXPECT_EQ(NextRun().GetValueByKey("play"), "Spielen");
}

TEST_F(LocalizationTest, ThereCanBeThousandsOfTexts) {
  Json texts = Json::parse(kTexts);
  Json& english = texts["localization"]["English"]["localizeItems"];
  for (int i = 0; i < 3000; ++i) english["text_" + std::to_string(i)] = "Text";
  Provide(texts.dump());
  EXPECT_EQ(Texts().GetValueByKey("text_2999"), "Text");
}

// Some texts are used in mails, notifications and other programs, which join Arabic letters themselves.
TEST_F(LocalizationTest, TextsReturnUnjoinedArabicLetters) {
  Texts().ChangeLanguage("Arabic");
  EXPECT_EQ(Texts().GetValueByKey("play"), "بيت");
  // For an unknown key the key itself is returned, and the given default is not used.
  EXPECT_EQ(Texts().GetValueByKey("unknown", "default"), "unknown");
  // The third argument reads from another language without switching to it.
  EXPECT_EQ(Texts().GetValueByKey("play", "", "English"), "Play");
}

TEST_F(LocalizationTest, TextsInTheWorldUseTheLanguagesFont) {
  const auto font = [](const char* name) {
    auto made = std::make_shared<Font>();
    made->SetPath(std::string("Fonts/") + name);
    // The material gets the font's path, so the names compared below tell which font a material
    // belongs to.
    made->material = std::make_shared<Material>();
    made->material->SetPath(made->Path());
    return made;
  };
  // Only the replacement is among the resources, since it has to be loaded by its path. "Narrow"
  // exists just on the sign.
  Resources::Add("Fonts/Wide", font("Wide"));
  auto& renderer = Create("Sign").Add<MeshRenderer>();
  auto& sign = renderer.Owner().Add<TextMesh>();
  sign.font = font("Narrow");
  renderer.SetMaterial(sign.font->material);
  Texts().LocalizeTextMesh(&sign, "play", "");
  // English has no rules, so the sign keeps its font.
  EXPECT_EQ(sign.font->Name(), "Narrow");

  Texts().ChangeLanguage("German");
  Texts().LocalizeTextMesh(&sign, "play", "");
  EXPECT_EQ(sign.text, "Spielen");
  EXPECT_EQ(sign.font->Name(), "Wide");
  // The material has to change together with the font, because it draws the font's letters.
  EXPECT_EQ(renderer.SharedMaterial()->Name(), "Wide");
  EXPECT_EQ(sign.alignment, TextMesh::Alignment::Right);
}

TEST_F(LocalizationTest, WithoutTheTextsAnErrorIsLoggedAndKeysAreShown) {
  Provide("{damaged");
  EXPECT_EQ(Texts().GetValueByKey("play"), "play");
  EXPECT_EQ(Panel::Top()->Content().text, "The game files have been corrupted or not fully downloaded.");
}

}
