// The game's real first scenes and texts.
#include "content/content.h"
#include "content/texts.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/settings.h"
#include "engine/time/time.h"
#include "game/account/connection_popups.h"
#include "game/framework/core/popup_manager.h"
#include "game/framework/texts/localization.h"
#include "game/menu/hub/loading.h"
#include "services/backend/client.h"
#include "tests/support/shop.h"

namespace {

// Plays the game's opening scenes frame by frame and compares the text tables of its languages.
// The fixture puts a BackendClient for the test's own server in place before any scene loads, so
// whatever the scenes ask of the shared client goes there.
class FirstScenesTest : public BackendTest {
 protected:
  FirstScenesTest() { BackendClient::SetShared(std::make_unique<BackendClient>(server)); }
};

// The scene callback writes down each scene's name, so the final comparison also catches an extra
// or repeated scene. The limit of 5 turns a menu that never comes into a failure instead of an
// endless loop.
TEST_F(FirstScenesTest, TheFirstScreenLeadsToTheMenu) {
  RegisterContent();
  Settings::SetInt("TutorialComplete", 1);
  std::string way;
  Scenes::OnChanged.Add([&](const SceneInfo&, const SceneInfo& next) { way += next.name + " "; });
  Scenes::Load(0);
  while (!way.ends_with("MainScene ") && Time::Now() < 5) PlayFrame();
  EXPECT_EQ(way, "SplashScenes MainScene ");
  EXPECT_TRUE(Find<Loading>()) << "the loading screen must cover the menu from the first frame";
  PlayFrame();
  EXPECT_TRUE(PopupManager::Instance()->GetRegisteredPopup<PopupPending>());
}

TEST_F(FirstScenesTest, EveryLanguageHasEveryText) {
  const auto texts = ReadTexts().get<LocalizeLanguages>();
  // Counting the opening braces finds a translation that dropped a placeholder: "{0} wins" has
  // one, "wins" has none.
  const auto placeholders = [](const std::string& text) { return std::count(text.begin(), text.end(), '{'); };
  for (const auto& [locale, language] : texts.locales) {
    const auto& translated = texts.localization.Find(language)->localizeItems;
    // English is the reference, so a key that exists only in another language goes unnoticed.
    for (const auto& [key, text] : texts.localization.Find("English")->localizeItems) {
      EXPECT_FALSE(translated.Get(key).empty()) << language << " lacks " << key;
      EXPECT_EQ(placeholders(translated.Get(key)), placeholders(text)) << language << ": " << key;
    }
  }
}

}
