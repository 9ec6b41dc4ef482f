// The card that shows who has killed the player.
#include "app/services.h"
#include "content/content.h"
#include "content/match/screen/death.h"
#include "content/pieces.h"
#include "engine/storage/files.h"
#include "engine/storage/picture.h"
#include "game/account/social/facebook_controller.h"
#include "game/match/player/spectator.h"
#include "game/widgets/gameplay_timer.h"
#include "services/addresses.h"
#include "tests/support/world_test.h"

namespace {

// Builds the card without a match, fills it through Show and reads the result from its view. The
// tests follow the countdown, the handling of odd names and signs, and the exchange of kill sign
// and profile picture. Pictures arrive through a global event that carries their address, at a
// time the card can't foresee.
class DeathCardTest : public WorldTest {
 protected:
  DeathCardTest() {
    StartServices({{}, Files::PlayerFolder() / "services", false});
    RegisterContent();
    SceneObject& hud = Pieces::NewScreen("UI");
    hud.SetActive(false);  // inactive until it is complete
    screen = &AddDeath(hud, AddGreyVeil(hud));
    hud.SetActive(true);
    PlayFrame();
  }
  void Show(const std::string& killer, const std::string& sign, const std::string& address) {
    // The 4 is shown as the weapon's level, the 5 as the killer's level "05", and 00FF00 becomes
    // the tint of the kill sign.
    screen->Show(killer, "image_weapon_ks_riffle_01", 2, 4, 7.9f, 0, 5, sign, "00FF00", address);
  }
  const SpectatorView& View() const { return screen->View(); }

  Ref<SpectatorController> screen;
};

TEST_F(DeathCardTest, ShowsTheKillerAndCountsDown) {
  // The name contains a markup tag, which must appear as plain text instead of enlarging the
  // letters.
  Show("<size=200>X", "image_killsign_03", "");
  EXPECT_EQ(screen->timer->currentValueText->text, "06") << "the first frame shows the number, too";
  Play(0.1f);
  EXPECT_FALSE(View().KillerName->rich);
  EXPECT_EQ(View().KillerLevel->text + "/" + View().WeaponLevel->text, "05/4");
  EXPECT_EQ(View().KillerIcon->sprite->Name(), "image_killsign_03");
  EXPECT_EQ(View().KillerIcon->tint, Color::Green);
  EXPECT_EQ(screen->timer->currentValueText->text, "06");
  // More than the 7.9 seconds have passed by now. The timer must stop at zero and stay visible.
  Play(8);
  EXPECT_EQ(screen->timer->currentValueText->text, "00");
  EXPECT_TRUE(screen->timer->Owner().Active());
  Show("Bob", "../../../secret", "");
  // An invalid sign is ignored: the previous one stays.
  EXPECT_EQ(View().KillerIcon->sprite->Name(), "image_killsign_03");
  screen->Hide();
  EXPECT_FALSE(View().KillerName->Owner().Active());
}

TEST_F(DeathCardTest, AProfilePictureReplacesOnlyItsOwnersKillSign) {
  // Bob's address begins with the whole of Ann's, so a comparison of only the beginning would
  // confuse them.
  const std::string ann = std::string(Addresses::kSocialPictures) + "ann", bob = ann + "bob";
  const auto picture = std::make_shared<Texture>(2, 2);
  Show("Ann", "image_killsign_03", ann);
  // A picture that belongs to somebody else arrives while Ann's card is open, and her kill sign
  // must stay.
  FacebookController::OnProfilePictureLoaded.Raise(bob, picture);
  EXPECT_TRUE(View().KillerIcon->Owner().Active());
  FacebookController::OnProfilePictureLoaded.Raise(ann, picture);
  EXPECT_EQ(View().fbImage->sprite->texture, picture);
  EXPECT_TRUE(View().fbMask->Active());
  EXPECT_FALSE(View().KillerIcon->Owner().Active());
  // The card is reused without having been hidden, so the last killer's picture must give way to
  // the sign again.
  Show("Bob", "image_killsign_03", "");
  EXPECT_FALSE(View().fbMask->Active());
  EXPECT_TRUE(View().KillerIcon->Owner().Active());
}

}
