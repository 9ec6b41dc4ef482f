// Throwing grenades with a key, a gamepad or a finger.
#include <SDL.h>

#include "engine/physics/casts.h"
#include "engine/picture/camera.h"
#include "engine/picture/effects.h"
#include "engine/window/window.h"
#include "game/account/own.h"
#include "game/framework/core/touch_controls.h"
#include "game/match/damage_info.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/slots.h"
#include "game/match/weapons/blast.h"
#include "game/match/weapons/grenade.h"
#include "game/match/weapons/trajectory_path.h"
#include "game/widgets/gameplay_timer.h"
#include "tests/app/match/player_in_field.h"
#include "tests/support/virtual_display.h"
#include "tests/support/virtual_gamepad.h"

namespace {

constexpr int kStock = 9;

enum class Device { Keyboard, Gamepad, Finger };

// Tests speak of Hold, LetGo and Tap; Feed turns these into input of the chosen device, so that
// the same test body can run with each of them.
class ThrowTest : public PlayerInField {
 protected:
  // The base class is built before the member `device`, so the control source is chosen from the
  // parameter. Keyboard and gamepad share the Hardware source.
  explicit ThrowTest(Device device = Device::Keyboard)
      : PlayerInField(device == Device::Finger ? Controls::Source::Touch : Controls::Source::Hardware),
        device(device) {
    if (device == Device::Gamepad) {
      // Button events of the gamepad are fetched by the window in Feed, so this device needs a
      // display and an open window as well.
      display = std::make_unique<VirtualDisplay>();
      window = Window::Open({64, 36});
      gamepad = std::make_unique<VirtualGamepad>();
    }
    Stock(kStock);
  }

  // Writes the number to the profile's slots and flags the profile as changed. Left() reads
  // Progress instead, so half a second is played before a test goes on to count.
  void Stock(int grenades) {
    const auto profile = Own::Profile();
    profile->Slots.Set("Grenade", grenades);
    profile->updateNeeded = true;
    Play(0.5f);
  }
  int Left() const { return Own::Profile()->Progress.Grenades; }

  void Hold() { Feed(true); }
  void LetGo() { Feed(false); }
  void Tap() {
    Hold();
    if (device == Device::Finger) Play(0.1f);  // keys may be pressed and released within one frame
    LetGo();
  }
  // Needs a button of this name on the screen, as the result of the search is dereferenced without
  // a check. That means a living player with touch controls.
  static Vec2 ButtonsPlace() {
    const auto buttons = FindAll<TouchButton>();
    return (*std::ranges::find(buttons, "AttackGrenade", &TouchButton::Name))->ScreenRect().Centre();
  }

  // Waits until the player holds the gun again. Returns whether a grenade was thrown.
  bool ComesBack() {
    bool thrown = false;
    // Stops as soon as a throw was seen and the gun can be switched again. Without a throw, the
    // full 200 frames pass, so expecting false also proves that nothing flies later in that time.
    for (int frame = 0; frame < 200 && !(guns->CanSwich && thrown); ++frame) {
      PlayFrame();
      // Once true, it stays true, because the grenade vanishes when it explodes. A blast counts
      // too, in case the grenade itself was missed.
      thrown = thrown || Find<kv_Grenade>() || Find<kv_Blast>();
    }
    // False can mean either that nothing was thrown or that the gun didn't return. Tests that care
    // about the difference check CanSwich themselves.
    return thrown && guns->CanSwich && guns->CurrentGunID() == guns->PrimaryGunId();
  }
  static GameplayTimer& Countdown() { return *Find<kv_RoomMenu>()->GamePlayHUD->GrenadeTimer; }

 private:
  void Feed(bool down) {
    if (device == Device::Keyboard) Input::FeedKey(Key::G, down);
    if (device == Device::Finger) {
      // The place is kept for the release, which then happens exactly where the finger went down.
      if (down) finger = ButtonsPlace();  // dead players have no buttons, but may still let go
      Input::FeedTouch(0, down, finger);
    }
    if (device != Device::Gamepad) return;
    SDL_Event event{.type = down ? SDL_CONTROLLERBUTTONDOWN : SDL_CONTROLLERBUTTONUP};
    event.cbutton.which = gamepad->Id();
    event.cbutton.button = SDL_CONTROLLER_BUTTON_LEFTSHOULDER;
    event.cbutton.state = down ? SDL_PRESSED : SDL_RELEASED;
    SDL_PushEvent(&event);
    // Takes the event from SDL's queue at once, so that the next frame played already knows of it.
    window->TakeEvents();
  }

  const Device device;
  Vec2 finger{0};
  // Members are destroyed in reverse order: first the gamepad, then the window, and last the
  // display on which it was opened.
  std::unique_ptr<VirtualDisplay> display;
  std::unique_ptr<Window> window;
  std::unique_ptr<VirtualGamepad> gamepad;
};

// Tests of this class run once per device, while those written directly for ThrowTest use the
// keyboard.
class EachDevice : public ThrowTest, public testing::WithParamInterface<Device> {
 protected:
  EachDevice() : ThrowTest(GetParam()) {}
};
INSTANTIATE_TEST_SUITE_P(Throws, EachDevice,
                         testing::Values(Device::Keyboard, Device::Gamepad, Device::Finger),
                         [](const auto& info) { return std::string(EnumName(info.param)); });

// Throws twice: first with a short tap, which shows no curve, then after holding long enough to
// aim.
TEST_P(EachDevice, AGrenadeFliesWhenTheButtonIsReleased) {
  const int left = Left();
  Tap();
  EXPECT_TRUE(ComesBack());
  EXPECT_EQ(Left(), left - 1);
  EXPECT_TRUE(guns->CurrentGun()->CanFire);
  EXPECT_FALSE(guns->trajectoryPath->Visible());

  Hold();
  // The curve and the countdown belong to a long hold: after 1.4 seconds the curve is still
  // hidden, after 1.7 it is visible.
  Play(1.4f);
  EXPECT_FALSE(guns->CanSwich);
  EXPECT_FALSE(guns->trajectoryPath->Visible());
  Play(0.3f);
  EXPECT_TRUE(guns->trajectoryPath->Visible());
  EXPECT_TRUE(Countdown().Activated());
  // Holding alone costs nothing; the second grenade is subtracted once it is thrown.
  EXPECT_EQ(Left(), left - 1);
  LetGo();
  EXPECT_TRUE(ComesBack());
  EXPECT_FALSE(Countdown().Activated());
  EXPECT_EQ(Left(), left - 2);
}

TEST_P(EachDevice, HoldingAGrenadeForTooLongHurtsThePlayer) {
  const int left = Left();
  Hold();
  // Nothing has exploded after 5 seconds, but it has after 6.2. The button isn't released in this
  // test, and the grenade is still used up.
  Play(5);
  EXPECT_FALSE(Find<kv_Blast>());
  const auto& health = *avatar->Get<kv_PlayerDamageManager>();
  Play(1.2f);
  EXPECT_TRUE(Find<kv_Blast>());
  EXPECT_LT(health.health, health.maxHealth);
  EXPECT_EQ(Left(), left - 1);
}

class FingerThrowTest : public ThrowTest {
 protected:
  FingerThrowTest() : ThrowTest(Device::Finger) {}
};

TEST_F(FingerThrowTest, NothingIsThrownIfTheFingerSlidesOffTheButton) {
  const Vec2 aside = ButtonsPlace() - Vec2(400, 0);
  Hold();
  Play(0.1f);
  // The same finger moves and is lifted elsewhere. LetGo() would not do here, since it releases at
  // the place where the finger went down.
  Input::FeedTouch(0, true, aside);
  Play(0.1f);
  Input::FeedTouch(0, false, aside);
  EXPECT_FALSE(ComesBack());
}

TEST_P(EachDevice, TheGunStaysInHandAfterTheLastGrenade) {
  // Replaces the stock from the constructor, so the first throw uses the last grenade.
  Stock(1);
  Hold();
  Play(1);
  LetGo();
  EXPECT_TRUE(ComesBack());
  Play(5);  // until its explosion is over
  Hold();
  Play(1);
  // With grenades left, CanSwich would be false during a hold. Here it stays true because the hand
  // doesn't reach for one.
  EXPECT_TRUE(guns->CanSwich);
  LetGo();
  EXPECT_FALSE(ComesBack());
}

TEST_F(ThrowTest, TheGunReturnsIfNoGrenadesAreLeft) {
  Hold();
  Play(1);
  // Uses up the stock behind the player's back until UseSlot refuses. The hand already holds a
  // grenade, but the release finds none to throw.
  while (guns->Slots()->UseSlot("Grenade")) {
  }
  LetGo();
  EXPECT_FALSE(ComesBack());
  EXPECT_TRUE(guns->CanSwich && guns->CurrentGun()->CanFire);
}

TEST_F(ThrowTest, TheEmptyHandReturnsWithItsPistol) {
  constexpr int kPistols = 0;
  guns->CurrentLoadout()->PrimaryWeaponID = kPistols;
  // The old gun is put away before the guns are loaded anew from the changed loadout and the
  // current one is taken in hand.
  guns->SetGunActivated(false);
  guns->LoadGuns();
  guns->TakeCurrentWeapon();
  Play(0.5f);
  const Ref<SceneObject> pistol = guns->CurrentGun()->L_GunBody;
  // The hand is judged by the gun body's position, which can be followed even while the pistol is
  // inactive. It counts as gone when its height on the screen falls to 0 or below.
  const auto handIsSeen = [&] { return Camera::Main()->ToScreen(pistol->Position()).y > 0; };
  // Tests before each frame, so a condition that already holds costs no time. After 100 frames the
  // last answer is returned.
  const auto until = [&](auto test) {
    for (int frame = 0; frame < 100 && !test(); ++frame) PlayFrame();
    return test();
  };
  Tap();
  ASSERT_TRUE(until([] { return Find<kv_Grenade>() != nullptr; }));
  // The expected order is: the empty hand is still visible after the throw, it sinks out of view,
  // and it comes back with the pistol.
  EXPECT_TRUE(handIsSeen() && !pistol->Active());
  EXPECT_TRUE(until([&] { return !handIsSeen(); }));
  EXPECT_TRUE(until(handIsSeen));
  EXPECT_TRUE(pistol->Active());
}

// After reloading, the gun would fire, too.
TEST_F(ThrowTest, NobodyReloadsWithAGrenadeInHand) {
  kv_Gun& gun = *guns->CurrentGun();
  // Leaves room in the clip, so that there is a reason to reload.
  gun.bulletsLeft = 1;
  Hold();
  Play(1);
  Input::FeedKey(Key::R, true);
  Play(0.1f);
  EXPECT_FALSE(guns->CanSwich || gun.isReloading);
}

TEST_F(ThrowTest, ReloadingIsntShownWithAGrenadeInHand) {
  const SceneObject& words = *Find<AmmoController>()->rechange;
  guns->CurrentGun()->bulletsLeft = 1;
  // Here the reloading starts first and the grenade comes second, the reverse of the test above.
  Input::FeedKey(Key::R, true);
  Play(0.1f);
  EXPECT_TRUE(words.Active());
  Hold();
  Play(1);
  EXPECT_FALSE(words.Active());
}

// A player dies with a grenade in the hand, or while throwing it. In the next life, throwing works normally.
TEST_P(EachDevice, ThrowingWorksInTheNextLifeAfterDyingWithAGrenade) {
  // In the first round the grenade is still held at death; in the second it was released 0.1
  // seconds before and the throw isn't finished.
  for (const bool isLeaving : {false, true}) {
    SCOPED_TRACE(isLeaving);
    // Read anew in each round, because the round before ended with a throw.
    const int stock = Left();
    Hold();
    Play(1.7f);
    if (isLeaving) LetGo();
    Play(0.1f);
    EXPECT_FALSE(guns->CanSwich);
    kv_OnDamageInfo blow;
    blow.mDamage = 1000;
    avatar->Get<kv_PlayerDamageManager>()->GetDamage(blow);
    Play(1);
    // The avatar may already have been removed by now, or still be there as a dead one.
    EXPECT_TRUE(avatar == nullptr || avatar->Get<kv_PlayerDamageManager>()->IsDead());
    EXPECT_FALSE(Countdown().Activated());
    // The button is released while the player is dead. This must not count as a throw in the next
    // life.
    LetGo();
    Play(5);  // until the next life can begin
    ComeToLife();
    EXPECT_TRUE(guns->CanSwich);
    // Neither the held grenade nor the one being thrown was subtracted.
    EXPECT_EQ(Left(), stock);
    Tap();
    EXPECT_TRUE(ComesBack());
    EXPECT_EQ(Left(), stock - 1);
    Play(3);
  }
}

TEST_P(EachDevice, OpeningAPageDoesntThrowTheGrenade) {
  const int left = Left();
  SceneObject& controls = *Find<kv_RoomMenu>()->PlayerControls;
  // One hold is too short for the curve to appear, the other is long enough.
  for (const float seconds : {0.2f, 1.7f}) {
    SCOPED_TRACE(seconds);
    Hold();
    Play(seconds);
    controls.SetActive(false);  // as the pause menu does
    EXPECT_FALSE(ComesBack());
    EXPECT_TRUE(guns->CanSwich && guns->CurrentGun()->CanFire);
    controls.SetActive(true);
    // The release reaches the controls after they have returned, and must not throw the grenade
    // that was put away.
    LetGo();
    EXPECT_FALSE(ComesBack());
  }
  EXPECT_EQ(Left(), left);
  Tap();
  EXPECT_TRUE(ComesBack());
}

TEST_P(EachDevice, AGrenadeInHandAtTheEndOfTheMatchIsKept) {
  const int left = Left();
  Hold();
  Play(1.7f);
  // The round ends while the curve is shown. The release that follows must neither throw nor cost
  // a grenade.
  kv_EventHandler::OnRoundEndEvent();
  Own::Profile()->updateNeeded = true;  // like after loading the profile
  Play(0.5f);
  LetGo();
  EXPECT_FALSE(ComesBack());
  EXPECT_EQ(Left(), left);
}

// The player readies the grenade in the open, then turns to a wall. The wall is thinner than the distance
// between eyes and hand.
TEST_P(EachDevice, GrenadesDontPassThroughWalls) {
  constexpr float kWall = 0.7f;
  // The block is 0.1 thick and centred at 0.75, so its near side lies at 0.7, which is kWall.
  AddBlock({0, 2, kWall + 0.05f}, {20, 4, 0.1f});
  avatar->SetRotation(Euler(0, 180, 0));
  Hold();
  Play(1.7f);
  EXPECT_FALSE(guns->CanSwich);
  avatar->SetRotation(kNoTurn);
  Play(0.1f);
  LetGo();
  // Without this flag the test would pass if no grenade appeared, as the position is checked only
  // while one exists.
  bool thrown = false;
  for (int frame = 0; frame < 200; ++frame) {
    PlayFrame();
    if (const auto* grenade = Find<kv_Grenade>()) {
      thrown = true;
      EXPECT_LT(grenade->Owner().Position().z, kWall);
    }
  }
  EXPECT_TRUE(thrown);
}

// The grenade lands at the end of the curve, and stays near it.
TEST_F(ThrowTest, AGrenadeFollowsTheDisplayedCurve) {
  Hold();
  Play(1.7f);
  const Line& arc = *guns->trajectoryPath->Get<Line>();
  Vec3 goal{0};
  // Casts a ray along each piece of the curve, no longer than the piece itself. The first hit is
  // the goal, and a zero vector stands for "not found yet".
  for (int i = 1; i < arc.PointCount() && goal == Vec3(0); ++i) {
    const Vec3 way = arc.Point(i) - arc.Point(i - 1);
    if (const auto ground = Physics::Ray(arc.Point(i - 1), way, Length(way))) goal = ground->point;
  }
  ASSERT_NE(goal, Vec3(0));
  LetGo();
  Ref<SceneObject> grenade;
  Vec3 landed{0}, place{0};
  for (int frame = 0; frame < 250 && !Find<kv_Blast>(); ++frame) {
    PlayFrame();
    if (!grenade && Find<kv_Grenade>()) grenade = &Find<kv_Grenade>()->Owner();
    if (!grenade) continue;
    place = grenade->Position();
    // The first place less than 0.15 above the goal's height counts as the landing; `place` goes
    // on to the last position seen before the blast.
    if (landed == Vec3(0) && place.y < goal.y + 0.15f) landed = place;
  }
  // The landing may miss the goal by up to 1.5, and the grenade may then roll up to 3 away from
  // there.
  EXPECT_LT(Distance(landed, goal), 1.5f);
  EXPECT_LT(Distance(place, landed), 3);
}

}
