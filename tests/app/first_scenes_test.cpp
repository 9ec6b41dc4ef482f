// The game's own first scenes and texts.
#include "content/content.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/settings.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/popup_manager.h"
#include "game/framework/services/localization.h"
#include "game/match/game_manager.h"
#include "game/menu/shell/shell_popups.h"
#include "services/backend/client.h"
#include "tests/support/shop.h"

namespace {

class FirstScenesTest : public BackendTest {
 protected:
  // Puts a client that talks to the test's own server in place of the shared one before any scene
  // loads.
  FirstScenesTest() { BackendClient::SetShared(std::make_unique<BackendClient>(server)); }
  // Starts at scene 0 as a fresh launch does, checks that the splash is up after one frame, and
  // gives it 4.2 seconds to move on.
  static const std::string& SceneAfterSplash() {
    Scenes::Load(0);
    PlayFrame();
    EXPECT_EQ(Scenes::Active().name, "SplashScenes");
    Play(4.2f);
    return Scenes::Active().name;
  }
};

TEST_F(FirstScenesTest, TheTutorialComesBeforeTheMenu) {
  RegisterContent();
  EXPECT_EQ(SceneAfterSplash(), "Tutorial");
  EXPECT_TRUE(AppController::Instance()->GameManager()->IsTutor);
  // The setting alone decides: the same start led to the tutorial while it was unset.
  Settings::SetInt("TutorialComplete", 1);
  EXPECT_EQ(SceneAfterSplash(), "MainScene");
  EXPECT_TRUE(PopupManager::Instance()->GetRegisteredPopup<PopupPending>());
  Play(1);
}

TEST_F(FirstScenesTest, TheCameraSeesAGunInSomebodysHands) {
  RegisterContent();
  for (const char* scene : {"Tutorial", "MainScene"}) {
    Scenes::Load(scene);
    PlayFrame();
    const Vec3 magazine = FindByName("magazine")->Position();
    // Both hands must be within 0.3 of the magazine, which fails if the gun or the arms are left
    // out of their pose.
    for (const char* hand : {"RightHand", "LeftHand"})
      EXPECT_LT(Distance(FindByName(hand)->Position(), magazine), 0.3f) << scene << " " << hand;
    EXPECT_TRUE(Camera::Main()->CurrentView().Touches(magazine, 0)) << scene;
  }
}

TEST_F(FirstScenesTest, EveryLanguageHasEveryText) {
  const auto file = Resources::Load<TextResource>("Localization/GameLocalize");
  const auto texts = ReadJson<LocalizeLanguages>(file->text, "the texts");
  // Counts opening braces: "{0} of {1}" gives 2 in every language. Which numbers they hold, and in
  // what order, isn't compared.
  const auto placeholders = [](const std::string& text) { return std::count(text.begin(), text.end(), '{'); };
  for (const auto& [locale, language] : texts->locales) {
    const auto& translated = texts->localization.Find(language)->localizeItems;
    // English is the measure. A key that only another language has isn't looked at, while one that
    // is present but empty counts as lacking.
    for (const auto& [key, text] : texts->localization.Find("English")->localizeItems) {
      EXPECT_FALSE(translated.Get(key).empty()) << language << " lacks " << key;
      EXPECT_EQ(placeholders(translated.Get(key)), placeholders(text)) << language << ": " << key;
    }
  }
}

}
