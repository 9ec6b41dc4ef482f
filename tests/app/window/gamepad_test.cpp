// A whole match played with nothing but a gamepad.
#include "app/rooms.h"
#include "app/services.h"
#include "content/content.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "engine/storage/settings.h"
#include "engine/ui/slider.h"
#include "game/account/playfab_manager.h"
#include "game/framework/core/input_settings.h"
#include "game/match/hud/hud.h"
#include "game/match/hud/pause_screen.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_movement.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/weapons/gun.h"
#include "game/match/weapons/gun_manager.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/results/lootbox.h"
#include "game/menu/results/match_results.h"
#include "game/menu/shell/shell_popups.h"
#include "game/widgets/options_controls.h"
#include "tests/app/window/with_gamepad.h"

namespace {

// Starts services, rooms and content as the game needs them, with the rooms built on what
// StartServices returns. The tests then begin at the first scene and reach everything through the
// gamepad's buttons and sticks.
class GamepadTest : public WithGamepad<WorldTest> {
 protected:
  GamepadTest() {
    StartRooms({}, StartServices({{}, Files::PlayerFolder() / "services", false}));
    RegisterContent();
    InputSettings::ProposeAssists(false);
  }

  // Looked up at each call, because the player's object changes with each life. It is null between
  // lives, so Gun may only be called after a wait for Avatar has succeeded.
  static Ref<SceneObject> Avatar() { return Find<kv_GameManager>()->OurPlayer; }
  static kv_Gun& Gun() { return *Avatar()->GetBelow<kv_GunManager>()->CurrentGun(); }
};

TEST_F(GamepadTest, CanPlayAMatchAndStartTheNextOne) {
  Settings::SetInt("TutorialComplete", 1);
  Scenes::Load(0);
  for (const char* name : {"btnAgree", "btnContinue", "btnSignIn", "btnGoOn"}) Choose(name);
  // Short enough to wait for the end of the round, but it has to leave time for two lives and the
  // visit to the settings.
  Find<MainSceneConnection>()->SetRoundTime(50);
  Choose("btnBattle");
  // The expectation sits inside the condition, so it is checked each time PlayUntil asks and not
  // just once at the end.
  ASSERT_TRUE(PlayUntil([] {
    // The display mustn't be seen before it is filled.
    EXPECT_TRUE(!Find<GamePlayHUDController>() || Shows("FadeBlack"));
    return Shows("LB");  // the display shows the gamepad's buttons
  }));
  EXPECT_FALSE(Shows("Shift"));
  Choose("deploy");
  ASSERT_TRUE(PlayUntil(Avatar, 5));
  Play(0.5f);
  ASSERT_TRUE(Input::PointerIsHeld());
  // Kept for later: firing must lower the rounds, and the gun may change only with the next life.
  const int former = Gun().GunID, rounds = Gun().bulletsLeft;
  const Vec3 start = Avatar()->Position();
  Push(SDL_CONTROLLER_AXIS_LEFTY, -1);
  // Held while the stick is still pushed, so the results must show without stopping the player.
  Hold(SDL_CONTROLLER_BUTTON_BACK);
  Play(1);
  EXPECT_GT(Distance(Avatar()->Position(), start), 1);
  EXPECT_TRUE(Shows("PopupResults"));
  Hold(SDL_CONTROLLER_BUTTON_BACK, false);
  Push(SDL_CONTROLLER_AXIS_LEFTY, 1);  // backwards, because guns don't fire right in front of a wall
  Play(0.8f);
  Push(SDL_CONTROLLER_AXIS_LEFTY, 0);
  Push(SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 1);
  Play(0.5f);
  Push(SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 0);
  EXPECT_LT(Gun().bulletsLeft, rounds);
  // The same button is pressed twice: the first press crouches, the second stands up again.
  for (const PlayerState state : {PlayerState::Crouch, PlayerState::Stand}) {
    Press(SDL_CONTROLLER_BUTTON_DPAD_DOWN);
    EXPECT_EQ(Avatar()->Get<kv_PlayerMovement>()->m_PlayerState, state);
  }

  Press(SDL_CONTROLLER_BUTTON_START);
  Choose("btnSettings");
  const Slider& speed = *Find<OptionsControlsController>()->View().sensitiveXSlider;
  ASSERT_TRUE(GoTo(speed.Owner()));
  const float before = speed.Value();
  Press(SDL_CONTROLLER_BUTTON_DPAD_RIGHT);
  Press(SDL_CONTROLLER_BUTTON_A);
  EXPECT_GT(speed.Value(), before);
  Press(SDL_CONTROLLER_BUTTON_B);
  EXPECT_FALSE(Shows("Settings"));
  // Chosen in the middle of a life, this takes effect only in the next one. After the return to
  // the match the gun is still the former, and after the next deployment it is another.
  Choose("SUNDRAL");
  Play(0.5f);
  Choose("btnApply");
  Choose("resume");
  Play(0.5f);
  EXPECT_TRUE(Input::PointerIsHeld());
  EXPECT_EQ(Gun().GunID, former);

  Push(SDL_CONTROLLER_AXIS_RIGHTY, 1);  // looks down, so that the grenade explodes next to the player
  Play(1);
  Push(SDL_CONTROLLER_AXIS_RIGHTY, 0);
  // Lowered so that a single grenade beside the player is enough to end this life.
  Avatar()->Get<kv_PlayerDamageManager>()->health = 40;
  Press(SDL_CONTROLLER_BUTTON_LEFTSHOULDER);
  // Being able to deploy again is the sign that he has died.
  ASSERT_TRUE(PlayUntil([] { return CanPress("deploy"); }));
  Press(SDL_CONTROLLER_BUTTON_A);  // the button is already selected
  ASSERT_TRUE(PlayUntil(Avatar, 5));
  Play(0.5f);
  EXPECT_NE(Gun().GunID, former);

  // Waits up to 80 seconds, more than the 50 of the whole round.
  ASSERT_TRUE(PlayUntil([] { return Find<MatchResultsController>() != nullptr; }, 80));
  Play(4);
  Choose("PageOn");
  Play(1);
  Choose("PageBack");
  Play(1);
  // Ends when there is no further page, and after six at the latest, so that a button that never
  // disappears can't keep the test running forever.
  for (int page = 0; page < 6 && Shows("PageOn"); ++page) {
    Choose("PageOn");
    Play(3);
  }
  for (const auto* box : FindAll<LootboxController>()) {
    // Boxes that are already open are passed over; each of the others must be reachable with the
    // gamepad.
    if (!box->Closed()) continue;
    ASSERT_TRUE(GoTo(box->Owner()));
    Press(SDL_CONTROLLER_BUTTON_A);
    Play(2);
  }
  Choose("NextMatch");
  // A room menu alone could still belong to the old match, so the results must be gone as well.
  ASSERT_TRUE(PlayUntil([] { return !Find<MatchResultsController>() && Find<kv_RoomMenu>(); }, 60));
}

TEST_F(GamepadTest, CanOpenAndCloseEachPageOfTheMenu) {
  Settings::SetInt("TutorialComplete", 1);
  Scenes::Load(0);
  for (const char* name : {"btnAgree", "btnContinue", "btnSignIn", "btnGoOn"}) Choose(name);
  // Each pair is the button to choose and the page that must then show.
  const std::string ways[][2]{{"btnEquipment", "Equipment"},
                              {"btnStore", "Store"},
                              {"btnFriends", "Friends"},
                              {"btnLeagues", "Leagues"},
                              {"btnOwnGame", "OwnGame"},
                              {"btnPlayerInfo", "Profile"},
                              {"btnDailyBonus", "PopupDailyBonusView"},
                              {"btnWhatIsNew", "PopupWhatIsNew"},
                              {"btnRegion", "PopupChangeRegionView"}};
  for (const auto& [button, page] : ways) {
    Choose(button);
    // Expected rather than asserted, so a page that fails is named and the rest are still tried.
    EXPECT_TRUE(PlayUntil([&] { return Shows(page.c_str()); }, 3)) << page;
    Play(0.5f);
    Press(SDL_CONTROLLER_BUTTON_B);
    // The page has to vanish and the home page has to be back, otherwise the next button couldn't
    // be reached.
    EXPECT_TRUE(PlayUntil([&] { return !Shows(page.c_str()) && Shows("Home"); }, 3)) << page;
  }
}

}
