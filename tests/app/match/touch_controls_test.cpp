// The on-screen controls of a match, used with the player's thumbs.
#include "game/framework/core/touch_controls.h"
#include "content/content.h"
#include "content/match/screen/screen.h"
#include "content/pieces.h"
#include "engine/scene/find.h"
#include "game/account/catalogue/pictures.h"
#include "game/account/own.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/event_handler.h"
#include "game/match/player/player_controls_controller.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/weapons/grenade.h"
#include "tests/app/match/player_in_field.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

using Controls = CrossPlatformInputManager;

// Builds the controls on a bare screen without a player, so tests see what the controls report
// rather than what a player does with it.
class TouchControlsTest : public WorldTest {
 protected:
  TouchControlsTest() {
    RegisterContent();
    // Both choices affect the fire button. With them off, it is visible at its own place when a
    // test starts.
    Choices().SetIsTournament(false);
    Choices().SetAutoAttack(false);
    SceneObject& screen = Pieces::NewScreen("UI");
    AddTouchControls(screen);
    SceneObject& match = Create("GameManager");
    match.Add<kv_GameManager>();
    auto& menu = match.Add<kv_RoomMenu>();
    menu.SetEnabled(false);
    menu.PlayerControls = screen.FindChild("Controls");
    controls = menu.PlayerControls->Get<PlayerControlsController>();
    // Sums up the turning that the controls report. Tests that need a fresh sum reset `looked`
    // themselves.
    Controls::updateTouchPad.Add([this](float x, float y) { looked += Vec2(x, y); });
    PlayFrame();
  }
  static InputSettings& Choices() { return AppController::Instance()->Model()->InputSettings(); }
  static Vec2 MiddleOf(const Ref<SceneObject>& button) { return ScreenRectOf(*button).Centre(); }

  Ref<PlayerControlsController> controls;
  Vec2 looked{0};
};

}

TEST_F(TouchControlsTest, AFingerOnAButtonCanKeepAiming) {
  // Each button is paired with the name under which the game asks for its state.
  const std::pair<Ref<SceneObject>, const char*> buttons[] = {{controls->_btnFire, "Attack"},
                                                              {controls->_btnGrenade, "AttackGrenade"},
                                                              {controls->_btnMeleeAttack, "AttackMelee"}};
  for (const auto& [button, name] : buttons) {
    looked = {};
    const Vec2 start = MiddleOf(button);
    Input::FeedTouch(0, true, start);
    PlayFrame();
    EXPECT_EQ(controls->pointerOverButton, name);
    // Dragging turns the view by a fortieth of the way: -400 / 40 = -10 across and 20 / 40 = 0.5
    // up. The button stays pressed meanwhile.
    Input::FeedTouch(0, true, start + Vec2(-400, 20));
    PlayFrame();
    EXPECT_TRUE(Controls::GetButton(name));  // until it is released, wherever the finger moves
    EXPECT_NE(controls->pointerOverButton, name);
    EXPECT_NEAR(looked.x, -10, 0.01f);
    EXPECT_NEAR(looked.y, 0.5f, 0.01f);
    Input::FeedTouch(0, false, start);
    // The button's state is checked two frames after the finger is lifted.
    PlayFrame();
    PlayFrame();
    EXPECT_FALSE(Controls::GetButton(name));
  }
}

// Interrupted by the pause menu, a death or the end of the match.
TEST_F(TouchControlsTest, AnInterruptionStopsThePlayer) {
  // A finger 50 above the middle of the stick walks forwards.
  Input::FeedTouch(0, true, Find<TouchStick>()->ScreenRect().Centre() + Vec2(0, 50));
  PlayFrame();
  EXPECT_NE(Controls::GetAxis("Vertical"), 0);
  // The finger stays down, so the axis must return to zero because the controls disappear, not
  // because of a release.
  controls->Owner().SetActive(false);
  PlayFrame();
  EXPECT_EQ(Controls::GetAxis("Vertical"), 0);
}

TEST_F(TouchControlsTest, AutomaticFireHidesTheFireButton) {
  // Both places are measured before the choices change, since the melee button moves into the fire
  // button's place when that is hidden.
  const Vec2 ownPlace = MiddleOf(controls->_btnMeleeAttack), firePlace = MiddleOf(controls->_btnFire);
  struct Case {
    bool automatic, tournament, movesUp;
  };
  // The last case shows that a tournament outweighs the choice of automatic fire: the button
  // stays, and nothing moves.
  for (const Case& one : {Case{true, false, true}, {false, false, false}, {true, true, false}}) {
    Choices().SetIsTournament(one.tournament);
    Choices().SetAutoAttack(one.automatic);
    EXPECT_EQ(controls->_btnFire->Active(), !one.movesUp);
    EXPECT_EQ(MiddleOf(controls->_btnMeleeAttack), one.movesUp ? firePlace : ownPlace);
  }
}

namespace {

// Unlike the fixture above, this one has a living player with guns.
class TouchPlayTest : public PlayerInField {
 protected:
  TouchPlayTest() : PlayerInField(Controls::Source::Touch) {
    AppController::Instance()->Model()->InputSettings().SetIsTournament(false);
  }

  // The loadout is changed between two lives, because the new avatar is equipped from it. The
  // frame in between lets the old one disappear first.
  void LiveWith(int gun) {
    Rooms::Destroy(avatar);
    PlayFrame();
    Own::Loadout()->PrimaryWeaponID = gun;
    ComeToLife();
  }
};

}

// On touch screens, rifles fire automatically by default.
TEST_F(TouchPlayTest, WeaponsThatDontFireAutomaticallyHaveAFireButton) {
  constexpr int kRifle = 1, kSniper = 19, kStaff = 21;
  const SceneObject& fire = *Find<PlayerControlsController>()->_btnFire;
  // The staff comes first and last, so the button has to disappear and to return. The last round
  // also leaves the staff in the player's hands for the shot below.
  for (const int gun : {kStaff, kRifle, kSniper, kStaff}) {
    LiveWith(gun);
    EXPECT_EQ(fire.Active(), gun != kRifle) << gun;
    EXPECT_EQ(Find<AmmoController>()->_weaponIcon->sprite, PictureOf(guns->CurrentGun()->previewIcon));
  }
  // Holding the fire button with the staff launches a kv_Grenade, which proves that the button
  // really fires.
  Input::FeedTouch(0, true, ScreenRectOf(fire).Centre());
  Play(0.5f);
  EXPECT_TRUE(Find<kv_Grenade>());
}

TEST_F(TouchPlayTest, DeadPlayersSeeNoControls) {
  const SceneObject& grenade = *Find<PlayerControlsController>()->_btnGrenade;
  const SceneObject& count = *grenade.FindChild("Left");
  EXPECT_TRUE(count.Active());
  // The events are sent directly, without killing the player. The number is hidden before the
  // death, so the spawn must bring back the button but not the number.
  kv_EventHandler::UpdateSlotEvent("Grenade", -1);  // they are unlimited in the tutorial
  kv_EventHandler::PlayerLocalDeathEvent();
  EXPECT_FALSE(grenade.Active());
  kv_EventHandler::PlayerLocalSpawnEvent("Delta");
  EXPECT_TRUE(grenade.Active());
  EXPECT_FALSE(count.Active());
}
