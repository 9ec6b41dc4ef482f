// The player's settings: the model, its stored values and the mixer.
#include "engine/storage/settings.h"

#include "engine/sound/mixer.h"
#include "game/framework/core/app_controller.h"
#include "tests/support/world_test.h"

namespace {

class SettingsTest : public WorldTest {
 protected:
  static float Level(const char* name) {
    return Resources::Load<Mixer>("Sounds/Mixers/MasterMixer")->Level(name).value();
  }
};

TEST_F(SettingsTest, TheFirstStartStoresTheDefaults) {
  AppController::Instance();
  PlayFrame();
  // The fallback passed here is 1, so reading 0 shows that the key was really stored.
  EXPECT_EQ(Settings::GetInt("resetSensitive", 1), 0);
  EXPECT_EQ(Settings::GetFloat("sensitiveX"), 30);
  EXPECT_EQ(Settings::GetInt("autoAim"), 1);
  EXPECT_EQ(Settings::GetFloat("soundsVolume"), 1);
}

TEST_F(SettingsTest, ChangesApplyImmediatelyAndAreSaved) {
  AppModel& model = *AppController::Instance()->Model();
  model.InputSettings().SetSensivityX(55);
  model.InputSettings().SetAutoAim(false);
  model.AudioSettings().SetMusicVolume(0.5f);
  // No frame is played after the setter, so the setter itself has to pass the volume on to the
  // mixer.
  EXPECT_EQ(Level("musicVolume"), -40);

  // Nothing is saved explicitly above, so a second model can only know these values if the setters
  // wrote them to the storage.
  AppModel next;
  EXPECT_EQ(next.InputSettings().SensivityX(), 55);
  EXPECT_EQ(next.AudioSettings().MusicVolume(), 0.5f);
  // Tournaments never allow automatic fire, no matter what the player has chosen.
  EXPECT_FALSE(next.InputSettings().AutoAttack());
  // Tournament mode masks the choice without overwriting it: AutoAttack reads false before this
  // call and true after it, while AutoAim stays false because it was switched off above.
  next.InputSettings().SetIsTournament(false);
  EXPECT_TRUE(next.InputSettings().AutoAttack());
  EXPECT_FALSE(next.InputSettings().AutoAim());
}

TEST_F(SettingsTest, AimAssistsAreOffByDefaultForPlayersWithAMouse) {
  InputSettings::ProposeAssists(false);
  AppModel first;
  first.InputSettings().SetIsTournament(false);
  EXPECT_FALSE(first.InputSettings().AutoAim());
  EXPECT_FALSE(first.InputSettings().AutoAttack());
  first.InputSettings().SetAutoAim(true);

  // The same proposal comes again at the next start. It must not undo a choice, so AutoAim stays
  // on, while AutoAttack was never chosen and still follows the proposal.
  InputSettings::ProposeAssists(false);
  AppModel next;
  next.InputSettings().SetIsTournament(false);
  EXPECT_TRUE(next.InputSettings().AutoAim());
  EXPECT_FALSE(next.InputSettings().AutoAttack());
}

// Laptops with a touch screen may be used either way.
TEST_F(SettingsTest, AimAssistsFollowTheControlsUntilThePlayerChooses) {
  const auto start = [](bool onTouchScreen) {
    InputSettings::ProposeAssists(onTouchScreen);
    auto model = std::make_unique<AppModel>();
    model->Apply();  // every start stores the settings
    model->InputSettings().SetIsTournament(false);
    return model;
  };
  // The direction alternates because each start also stores its values. If a stored proposal were
  // taken for a choice, the second round would still read true.
  for (const bool onTouchScreen : {true, false, true, false})
    EXPECT_EQ(start(onTouchScreen)->InputSettings().AutoAttack(), onTouchScreen);

  start(true)->InputSettings().SetAutoAim(false);
  EXPECT_FALSE(start(false)->InputSettings().AutoAttack()) << "the player has only chosen the other assist";
  start(false)->InputSettings().SetAutoAttack(true);
  EXPECT_TRUE(start(false)->InputSettings().AutoAttack());
  // The reset drops the choice of AutoAttack made above, so the next start without a touch screen
  // reads false again.
  start(true)->InputSettings().ResetAssists(true);  // the button "Defaults"
  EXPECT_FALSE(start(false)->InputSettings().AutoAttack());
}

TEST_F(SettingsTest, SensitivitiesStoredInAnOldScaleAreReset) {
  // Written straight to the storage, past the model. The other axis keeps a 55 that is set through
  // the model, so the number alone is not the reason for the reset.
  Settings::SetFloat("sensitiveY", 55);
  EXPECT_EQ(AppModel().InputSettings().SensivityY(), 30);
  EXPECT_EQ(Settings::GetFloat("sensitiveY"), 30);
}

}
