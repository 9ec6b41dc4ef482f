// Grenades as the player throws them, with a key and with a finger.
#include <filesystem>

#include "app/services.h"
#include "content/content.h"
#include "content/match_ui/screen.h"
#include "engine/base/random.h"
#include "engine/physics/casts.h"
#include "engine/physics/rigid_body.h"
#include "engine/picture/effects.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "game/backend/account/playfab_manager.h"
#include "game/framework/core/touch_controls.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/event_handler.h"
#include "game/match/game_manager.h"
#include "game/match/room_menu.h"
#include "game/match_ui/gameplay_timer.h"
#include "game/match_ui/hud.h"
#include "game/match_ui/pause_screen.h"
#include "game/player/player_damage_manager.h"
#include "game/weapons/blast.h"
#include "game/weapons/damage_info.h"
#include "game/weapons/grenade.h"
#include "game/weapons/gun.h"
#include "game/weapons/gun_manager.h"
#include "game/weapons/trajectory_path.h"
#include "services/rooms/client.h"
#include "tests/support/blocks.h"
#include "tests/support/world_test.h"

namespace {

constexpr int kStock = 9;

using Controls = CrossPlatformInputManager;

// Open ground, with all that a player has on his screen.
void BuildField() {
  // One unit high with its centre at -0.5, so the ground's surface lies at height 0.
  AddBlock({0, -0.5f, 0}, {200, 1, 200});
  SceneObject& root = Create("GameManager");
  root.Add<kv_GameManager>();
  auto& menu = root.Add<kv_RoomMenu>();
  menu.SetEnabled(false);  // nobody leads from match to match
  SceneObject& screen = BuildMatchScreen();
  menu.GamePlayHUD = screen.GetBelow<GamePlayHUDController>(true);
  menu.PlayerControls = screen.FindChild("Controls");
  menu.PausePanel = screen.GetBelow<PauseController>(true);
  // The other pages of the match screen are switched off, since no running match does it here.
  for (SceneObject* page : screen.Children())
    page->SetActive(page->name == "Controls" || page->name == "HUD" || page->name == "FullscreenFX");
}

// Puts a living player with grenades onto the field, offline and with a services folder of his
// own. Tests feed keys or touches, let frames pass, and then look at the gun, the grenades in the
// scene and the stock.
class ThrowTest : public WorldTest {
 protected:
  explicit ThrowTest(Controls::Source source = Controls::Source::Hardware) {
    StartServices({"", folder, false});
    RegisterContent();
    Controls::SwitchTo(source);
    Rooms::SetOffline(true);
    Rooms::Create("field", {});
    PlayFabManager::Instance()->PlayFabLogin();  // makes it
    PlayFabManager::Instance()->LogIn();
    Scenes::Register("Field", BuildField);
    Scenes::Load("Field");
    Play(0.5f);
    // Needs the loaded scene, because it uses the room menu without checking that there is one.
    // Stock comes after it and plays another half second, so each test begins with the grenades
    // handed out.
    ComeToLife();
    Stock(kStock);
  }
  ~ThrowTest() override { std::filesystem::remove_all(folder); }

  // Serves the first life and each later one. The avatar and its guns are looked up anew, as those
  // of the last life are gone, and updateNeeded is raised again for the new player.
  void ComeToLife() {
    const auto& menu = *Find<kv_RoomMenu>();
    menu.PlayerControls->SetActive(true);
    menu.GamePlayHUD->Owner().SetActive(true);
    avatar = Rooms::Instantiate("Player_Team_1", {0, 0.9f, 0}, kNoTurn);
    guns = avatar->GetBelow<kv_GunManager>();
    kv_EventHandler::PlayerLocalSpawnEvent("All");
    PlayFabManager::Instance()->PlayerSettings()->updateNeeded = true;
    Play(0.5f);
  }
  void Stock(int grenades) {
    const auto profile = PlayFabManager::Instance()->PlayerSettings();
    profile->Slots.Set("Grenade", grenades);
    profile->updateNeeded = true;
    Play(0.5f);
  }
  // Reads another field than Stock writes, so tests compare it with an earlier reading and not
  // with kStock.
  int Left() const { return PlayFabManager::Instance()->PlayerSettings()->Progress.Grenades; }

  // Until the gun is back. True: one has left the hand.
  bool ComesBack() {
    bool thrown = false;
    // CanSwich is still true before the throw has begun, so it only counts once a grenade or a
    // blast has been seen. A blast will do, in case the grenade is already gone. After 200 frames
    // without both, the answer is false.
    for (int frame = 0; frame < 200 && !(guns->CanSwich && thrown); ++frame) {
      PlayFrame();
      thrown = thrown || Find<kv_Grenade>() || Find<kv_Blast>();
    }
    return thrown && guns->CanSwich && guns->CurrentGunID() == guns->PrimaryGunId();
  }
  static GameplayTimer& Countdown() { return *Find<kv_RoomMenu>()->GamePlayHUD->GrenadeTimer; }

  // A random name keeps tests that run at the same time out of each other's folders. The
  // initialiser has run before the constructor's body hands the folder to the services.
  std::filesystem::path folder = testing::TempDir() + Random().Guid();
  Ref<SceneObject> avatar;
  Ref<kv_GunManager> guns;
};

TEST_F(ThrowTest, AKeyThrowsWhenItIsReleased) {
  const int left = Left();
  Input::FeedKey(Key::G, true);
  Input::FeedKey(Key::G, false);  // within one frame
  EXPECT_TRUE(ComesBack());
  EXPECT_EQ(Left(), left - 1);
  EXPECT_TRUE(guns->CurrentGun()->CanFire);
  EXPECT_FALSE(guns->trajectoryPath->Visible());

  Input::FeedKey(Key::G, true);
  // The arc and the countdown appear between 1.4 and 1.7 seconds of holding, so this looks shortly
  // before and the next step shortly after. The stock stays the same until the key is released.
  Play(1.4f);
  EXPECT_FALSE(guns->CanSwich);
  EXPECT_FALSE(guns->trajectoryPath->Visible());
  Play(0.3f);
  EXPECT_TRUE(guns->trajectoryPath->Visible());
  EXPECT_TRUE(Countdown().Activated());
  EXPECT_EQ(Left(), left - 1);
  Input::FeedKey(Key::G, false);
  EXPECT_TRUE(ComesBack());
  EXPECT_FALSE(Countdown().Activated());
  EXPECT_EQ(Left(), left - 2);
}

TEST_F(ThrowTest, WhoHoldsItForTooLongIsHurt) {
  Input::FeedKey(Key::G, true);
  // The key is never released. The grenade must still be whole after 5 seconds and have exploded
  // in the hand after 6.2.
  Play(5);
  EXPECT_FALSE(Find<kv_Blast>());
  const auto& health = *avatar->Get<kv_PlayerDamageManager>();
  Play(1.2f);
  EXPECT_TRUE(Find<kv_Blast>());
  EXPECT_LT(health.health, health.maxHealth);
}

class FingerThrowTest : public ThrowTest {
 protected:
  FingerThrowTest() : ThrowTest(Controls::Source::Touch) {}
};

TEST_F(FingerThrowTest, ATapThrowsUnlessTheFingerSlidesOff) {
  const auto buttons = FindAll<TouchButton>();
  const auto button = std::ranges::find(buttons, "AttackGrenade", &TouchButton::Name);
  ASSERT_NE(button, buttons.end());
  // The first finger slides 400 to the left and off the button, which must not throw; the second
  // stays. This order also shows that a cancelled throw doesn't spoil the next one.
  for (const float slide : {400.0f, 0.0f}) {
    const Vec2 place = (*button)->ScreenRect().Centre();
    Input::FeedTouch(0, true, place);
    Play(0.1f);
    Input::FeedTouch(0, true, place - Vec2(slide, 0));
    Play(0.1f);
    Input::FeedTouch(0, false, place - Vec2(slide, 0));
    EXPECT_EQ(ComesBack(), slide == 0);
  }
}

TEST_F(ThrowTest, WithoutAnyLeftTheGunStaysInHand) {
  Stock(0);
  Input::FeedKey(Key::G, true);
  Play(1);
  EXPECT_TRUE(guns->CanSwich);
  Input::FeedKey(Key::G, false);
  // Waits all 200 frames, so a throw that came late would be noticed, too.
  EXPECT_FALSE(ComesBack());
}

// Whoever dies with one in his hand, or as it leaves it, throws as ever in his next life.
TEST_F(ThrowTest, TheNextLifeThrowsWhateverTheLastOneHeld) {
  // In the first round he dies with the key still held, in the second 0.1 seconds after letting
  // go, while the gun isn't back yet.
  for (const bool isLeaving : {false, true}) {
    SCOPED_TRACE(isLeaving);
    Input::FeedKey(Key::G, true);
    Play(1.7f);
    if (isLeaving) Input::FeedKey(Key::G, false);
    Play(0.1f);
    EXPECT_FALSE(guns->CanSwich);
    kv_OnDamageInfo blow;
    blow.mDamage = 1000;
    avatar->Get<kv_PlayerDamageManager>()->GetDamage(blow);
    Play(1);
    // The body may already have been removed, which leaves the reference null; that counts as
    // dead.
    EXPECT_TRUE(avatar == nullptr || avatar->Get<kv_PlayerDamageManager>()->IsDead());
    EXPECT_FALSE(Countdown().Activated());
    // Needed in the first round, where the key is still down: without it, the next press wouldn't
    // be a new one. In the second round it is already up.
    Input::FeedKey(Key::G, false);
    Play(5);  // he is led to the next one
    ComeToLife();
    EXPECT_TRUE(guns->CanSwich);
    const int left = Left();
    Input::FeedKey(Key::G, true);
    Input::FeedKey(Key::G, false);
    EXPECT_TRUE(ComesBack());
    EXPECT_EQ(Left(), left - 1);
    Play(3);
  }
}

// Readied in the open, let go with the face to a wall that is thinner than the way from the eyes to the hand.
TEST_F(ThrowTest, NoneGetsThroughAWall) {
  constexpr float kWall = 0.7f;
  // With its centre at 0.75 and a thickness of 0.1, the wall reaches from 0.7 to 0.8, so its near
  // side is at kWall.
  AddBlock({0, 2, kWall + 0.05f}, {20, 4, 0.1f});
  // Turned away from the wall while the grenade is readied, and towards it only just before the
  // release.
  avatar->SetRotation(Euler(0, 180, 0));
  Input::FeedKey(Key::G, true);
  Play(1.7f);
  EXPECT_FALSE(guns->CanSwich);
  avatar->SetRotation(kNoTurn);
  Play(0.1f);
  Input::FeedKey(Key::G, false);
  bool thrown = false;
  // Doesn't stop at the first sight of the grenade, so its place is checked in each frame in which
  // it exists.
  for (int frame = 0; frame < 200; ++frame) {
    PlayFrame();
    if (const auto* grenade = Find<kv_Grenade>()) {
      thrown = true;
      EXPECT_LT(grenade->Owner().Position().z, kWall);
    }
  }
  EXPECT_TRUE(thrown);
}

// It lands where the arc comes down, and stays near there.
TEST_F(ThrowTest, ItFliesAsItsArcShows) {
  Input::FeedKey(Key::G, true);
  Play(1.7f);
  const Line& arc = *guns->trajectoryPath->Get<Line>();
  Vec3 goal{0};
  // Follows the arc piece by piece with a ray as long as each piece, and takes the first hit. Zero
  // means that nothing has been hit yet. This happens before the release, while the arc is still
  // shown.
  for (int i = 1; i < arc.PointCount() && goal == Vec3(0); ++i) {
    const Vec3 way = arc.Point(i) - arc.Point(i - 1);
    if (const auto ground = Physics::Ray(arc.Point(i - 1), way, Length(way))) goal = ground->point;
  }
  ASSERT_NE(goal, Vec3(0));
  Input::FeedKey(Key::G, false);
  Ref<SceneObject> grenade;
  Vec3 landed{0}, place{0};
  for (int frame = 0; frame < 250 && !Find<kv_Blast>(); ++frame) {
    PlayFrame();
    if (!grenade && Find<kv_Grenade>()) grenade = &Find<kv_Grenade>()->Owner();
    // Skips the frames before the throw and those after the grenade is gone, so place keeps its
    // last position.
    if (!grenade) continue;
    place = grenade->Position();
    // Only the first frame within 0.15 above the goal's height counts as the landing; later ones
    // show how far it rolls or bounces on.
    if (landed == Vec3(0) && place.y < goal.y + 0.15f) landed = place;
  }
  EXPECT_LT(Distance(landed, goal), 1.5f);
  EXPECT_LT(Distance(place, landed), 3);
}

}
