// A new player's way from the first start to the menu, with each kind of device.
#include "app/rooms.h"
#include "app/services.h"
#include "content/content.h"
#include "engine/input/input.h"
#include "engine/picture/camera.h"
#include "engine/picture/light.h"
#include "engine/scene/application.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "engine/storage/settings.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "engine/ui/widget_animator.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/own.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/touch_controls.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/hud/slot_view.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/tutorial/cut_scene_tutor.h"
#include "game/match/tutorial/tutorial_pointers.h"
#include "game/match/weapons/gun.h"
#include "game/match/weapons/gun_manager.h"
#include "game/menu/hub/first_visit.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/shell_popups.h"
#include "services/rooms/client.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

using Step = CutScene_Tutor::CutScenePart;
using Source = CrossPlatformInputManager::Source;

constexpr float kDegreesPerPixel = 0.1f;  // with the default sensitivity
// Limits a turn to 60 * 0.1 = 6 degrees per frame, so the view swings round instead of jumping.
constexpr float kQuickest = 60;           // pixels per frame

// What a device sends as input. The right stick of a gamepad has the same effect as the mouse.
struct Device {
  // `begin` answers the page that asks for the device, `look` turns the view by a number of
  // pixels, and `walk` starts or stops walking forwards.
  std::string name;
  Source source;
  void (*begin)();
  void (*look)(Vec2 pixels);
  void (*walk)(bool on);
};
// GoogleTest finds this function by its name and uses it to print the parameter in messages.
void PrintTo(const Device& device, std::ostream* out) {
  *out << device.name;
}

// Uses finger 1, so that finger 0 can stay on the stick. Each call is a complete drag from the
// same start, and plays two frames itself because the controls must see the finger land before it
// moves.
void LookWithFinger(Vec2 pixels) {
  static const Vec2 start = Screen::Size() * Vec2(0.6f, 0.5f);
  Input::FeedTouch(1, true, start);
  WorldTest::PlayFrame();
  Input::FeedTouch(1, true, start + pixels);
  WorldTest::PlayFrame();
  Input::FeedTouch(1, false, start + pixels);
}

void WalkWithFinger(bool on) {
  const auto* stick = Find<TouchStick>();  // none once the player has arrived
  if (!stick && on) return;
  // Without a stick the finger is lifted at the origin, so that no touch remains when the controls
  // have already vanished.
  Input::FeedTouch(0, on, stick ? stick->ScreenRect().Centre() + Vec2(0, on ? 90 : 0) : Vec2(0));
}

// The two hardware devices also differ in how they leave the first page: one with a key, the other
// with a click. On touch screens the page itself is tapped.
const Device kDevices[] = {
    {"Mouse", Source::Hardware, [] { Press(Key::Return); }, Input::FeedMouseMovement,
     [](bool on) { Input::FeedKey(Key::W, on); }},
    {"Gamepad", Source::Hardware, [] { Press(Key::MouseLeft); }, Input::FeedMouseMovement,
     [](bool on) { Input::FeedStick({0, on ? 1 : 0}); }},
    {"Touch", Source::Touch, [] { Tap(*Find<CutScene_Tutor>()->Part_Source.ShowDevice); }, LookWithFinger,
     WalkWithFinger},
};

class TutorialTest : public WorldTest, public testing::WithParamInterface<Device> {
 protected:
  // The source of input, the rooms and services, and the content must be set up before the first
  // scene is loaded, as the scene starts with them.
  TutorialTest() {
    CrossPlatformInputManager::SwitchTo(GetParam().source);
    StartRooms({}, StartServices({{}, Files::PlayerFolder() / "services", false}));
    RegisterContent();
    Scenes::Load(0);
  }
  static CutScene_Tutor& Director() { return *Find<CutScene_Tutor>(); }
  // Null while there is no player's camera, as during the film or after a death. Callers wait for
  // it before they use it.
  static const SceneObject* View() {
    const Camera* camera = AppController::Instance()->PlayerCamera();
    return camera ? &camera->Owner() : nullptr;
  }
  static InputSettings& Choices() { return AppController::Instance()->Model()->InputSettings(); }

  // Runs frames until the condition holds, or fails after `longest` seconds. Returns how long it took.
  template <class Test>
  static float Until(Test test, float longest = 30) {
    // Counts 0.02 seconds for each frame that is played here. Frames played by the condition
    // itself, as by LookAt, are not included.
    float seconds = 0;
    for (; !test() && seconds < longest; seconds += 0.02f) PlayFrame();
    EXPECT_LT(seconds, longest);
    return seconds;
  }

  // Moves the view towards a place for one frame.
  static void LookAt(Vec3 place) {
    // Both directions become yaw and pitch, with yaw 0 along z and 90 along x. A place 45 degrees
    // to the side needs 450 pixels, which are cut to 60, so it takes eight calls to face it.
    // DeltaAngle takes the shorter way round.
    const Vec3 way = place - View()->Position(), forward = View()->Forward();
    const auto yaw = [](Vec3 v) { return glm::degrees(std::atan2(v.x, v.z)); };
    const auto pitch = [](Vec3 v) { return glm::degrees(std::asin(Normalize(v).y)); };
    const Vec2 degrees{DeltaAngle(yaw(forward), yaw(way)), pitch(way) - pitch(forward)};
    GetParam().look(glm::clamp(degrees / kDegreesPerPixel, -kQuickest, kQuickest));
    PlayFrame();
  }

  static bool CanRead(const std::string& words) {
    return std::ranges::any_of(FindAll<Text>(), [&](const Text* text) {
      return text->Owner().Active() && text->text.find(words) != std::string::npos;
    });
  }

  // Runs from the first screen or the menu until the player can look around.
  void Begin() {
    // The tutorial's director appears with its scene, and Director() can't be used before that.
    Until([] { return Find<CutScene_Tutor>() != nullptr; });
    EXPECT_GT(Until([] { return Director().Part_Source.ShowDevice->Active(); }), 3)
        << "the film wasn't shown";
    // Position and direction are copied, because the film's camera is compared with the player's,
    // which comes later.
    const SceneObject& eye = Camera::Main()->Owner();
    const Vec3 place = eye.Position(), forward = eye.Forward();
    Until([] { return View() != nullptr; });
    EXPECT_LT(Distance(place, View()->Position()), 1) << "the film must end with what the player sees first";
    EXPECT_LT(Angle(forward, View()->Forward()), 3);
    Play(0.5f);
    EXPECT_THAT(Director().Part_Source.PlayerControlPanel->GetAllBelow<TouchButton>(), testing::IsEmpty())
        << "the controls must be hidden while the game asks for the device";
    GetParam().begin();
    // The time between answering the page and seeing the first help must stay below 2.5 seconds.
    const float blind = Until([] { return View() && Director().Part_Source.RotationHelp->Active(); });
    EXPECT_LT(blind, 2.5f);
  }
  void LookForMarker() {
    // The comma turns the view a little before each test, until the director notices that the
    // player sees the marker.
    Until([] { return LookAt(Marker()), Director().Step() == Step::Part_1; });
  }
  // Walks until the player stands on the ring, which must be enough, or until the tutorial stops them there.
  void WalkToMarker() {
    // Remembered because the tutorial may stop the player by going on to the next step before the
    // distance falls below 2. After a death the step may already be Part_2, and then the distance
    // decides.
    const Step before = Director().Step();
    const auto isThere = [&] {
      return Director().Step() != before || Distance(View()->Position(), Marker()) < 2;
    };
    GetParam().walk(true);
    Until([&] { return LookAt(Marker()), isThere(); });
    GetParam().walk(false);
    // About five frames are allowed for the step to change after the player has stopped.
    Until([] { return Director().Step() == Step::Part_2; }, 0.1f);
  }
  void Shoot() {
    // With touch, no button is pressed: aiming at the target is enough, because the tutorial turns
    // on automatic fire there. Otherwise the key stays down for both targets.
    Input::FeedKey(Key::MouseLeft, GetParam().source == Source::Hardware);
    // A target's reference becomes null when it is destroyed. It is tested again after LookAt,
    // which plays frames in which that may happen.
    for (const auto& target : {Director().Part2_Source.target1, Director().Part2_Source.target2})
      Until([&] { return !target || (LookAt(target->Position()), !target); });
  }
  static void DieAndReturn() {
    View()->GetAbove<kv_PlayerDamageManager>()->Suicide();
    // Gives the old view time to disappear. Otherwise the next line could be satisfied by the view
    // of the dead player.
    Play(0.5f);
    Until([] { return View() != nullptr; });
  }
  static Vec3 Marker() { return Director().Part0_Source.MoveTarget_01->Position(); }
  static bool IsHome() { return Scenes::Active().name == "MainScene"; }
};

TEST_P(TutorialTest, LeadsNewPlayersFromTheFilmToTheMenu) {
  PlayFrame();
  // Sets a choice that differs from what the tutorial uses on touch screens, so that the checks at
  // the end can tell whether it was restored.
  Choices().SetAutoAim(false);
  Begin();
  const Vec3 start = View()->Position();
  // Tries to walk during the first step, which must have no effect.
  GetParam().walk(true);
  Play(0.5f);
  GetParam().walk(false);
  EXPECT_LT(Distance(start, View()->Position()), 0.1f) << "the player must not be able to walk yet";

  LookForMarker();
  EXPECT_TRUE(Director().Part_Source.TopHint->Owner().Active()) << "the hint for the next step is missing";
  EXPECT_FALSE(Director().Part_Source.BaseTargetGlow->GetBelow<Light>()->inLightMap)
      << "the ring's light would stay when the ring disappears";
  Press(Key::G);  // the player tries keys before getting a gun
  WalkToMarker();
  // Inside the tutorial both aids depend on the device, whatever the player has chosen.
  EXPECT_EQ(Choices().AutoAim(), GetParam().source == Source::Touch);
  EXPECT_EQ(Choices().AutoAttack(), GetParam().source == Source::Touch);
  // A second object reads what is stored, while the one in use holds the tutorial's temporary
  // values.
  InputSettings stored;  // what the next start would read if the game were killed now
  stored.Load();
  stored.SetIsTournament(false);
  EXPECT_FALSE(stored.AutoAim());
  EXPECT_TRUE(stored.AutoAttack());
  Play(6);
  EXPECT_FALSE(Director().Part_Source.RotationHelp->Active())
      << "the help must disappear when the player has looked around";
  kv_Gun& gun = *Find<kv_GunManager>()->CurrentGun();
  // Empties both the clip and the reserve. Shoot() must still be able to destroy the targets.
  gun.SetNumberOfClips(gun.bulletsLeft = 0);  // wasted, with no way to fetch more
  EXPECT_THAT(FindAll<SlotView>(), testing::IsEmpty())
      << "the numbers of medikits and grenades must be hidden in the tutorial";
  Shoot();
  Until(IsHome);
  EXPECT_THAT(AnalyticsManager::Instance()->LastLaunchCharactersName, testing::IsEmpty())
      << "the tutorial's character must not be reported as the player's";
  EXPECT_EQ(Settings::GetInt("TutorialComplete"), 1);
  EXPECT_FALSE(Choices().AutoAim());
  EXPECT_TRUE(Choices().AutoAttack()) << "the tutorial must not change the player's own choice";
}

TEST_P(TutorialTest, AnyKeySkipsTheFilm) {
  Until([] { return Find<CutScene_Tutor>() != nullptr; });
  Play(1);
  // The first press skips the film. Five more follow, the last of them a second after the first,
  // and the page must survive them.
  for (int press = 0; press < 6; ++press) {
    for (const bool isDown : {true, false}) {
      Input::FeedKey(Key::Escape, isDown);
      Play(0.1f);
    }
    ASSERT_TRUE(View()) << "players who skip the film must not see black until the match begins";
  }
  EXPECT_TRUE(Director().Part_Source.ShowDevice->Active())
      << "neither the same key press nor impatient further ones may close the next page";
  Play(0.2f);
  // This press comes 1.4 seconds after the first one and is accepted.
  Press(Key::Escape);
  Play(0.1f);
  EXPECT_FALSE(FindByName("resume")) << "the back key must only close the page, not open the pause";
  EXPECT_LT(Until([] { return LookAt(Marker()), Director().Step() == Step::Part_1; }), 5)
      << "the player must not have to wait for the rest of the film";
}

TEST_P(TutorialTest, TheFilmWaitsForPlayersWhoSwitchToAnotherWindow) {
  // The film runs as long as this object is active.
  const auto isFilm = [] { return Director().KSZone->Owner().Active(); };
  Until([] { return Find<CutScene_Tutor>() != nullptr; });
  Play(1);
  // Alt goes down as it does when switching windows, and must not count as a key that skips the
  // film.
  Input::FeedKey(Key::LeftAlt, true);
  Play(0.1f);
  Application::SetPaused(true);
  Input::TakeAway();
  // These 20 seconds must not count as part of the film. It is still running 5 seconds after the
  // return, and over after 10.
  Play(20);
  Input::Return();
  Application::SetPaused(false);
  Play(5);
  EXPECT_TRUE(isFilm());
  Play(5);
  EXPECT_FALSE(isFilm());
  // Alt is pressed once more on the page that follows, and must not close that either.
  Press(Key::LeftAlt);
  Play(0.1f);
  EXPECT_TRUE(Director().Part_Source.ShowDevice->Active());
}

TEST_P(TutorialTest, TheBackKeyOnlyClosesTheSettings) {
  Begin();
  LookForMarker();
  WalkToMarker();
  // Done twice, because closing the settings must leave everything ready to open them again.
  for (int time = 0; time < 2; ++time) {
    Until([] { return FindByName("CrossHair") != nullptr; }, 3);
    CrossPlatformInputManager::Touch().Tap("Settings");
    Play(0.1f);
    ASSERT_TRUE(FindByName("Settings"));
    EXPECT_FALSE(FindByName("CrossHair"));
    Press(Key::Escape);
    Play(0.1f);
    EXPECT_FALSE(FindByName("Settings") || FindByName("resume"));
    EXPECT_TRUE(FindByName("CrossHair"));
  }
}

// Elsewhere something may hide the targets.
TEST_P(TutorialTest, ARunningPlayerStopsInTheRing) {
  Begin();
  const Vec3 start = View()->Position();
  // Shift stays down through the whole approach, so the player arrives at full speed.
  Input::FeedKey(Key::LeftShift, true);
  Play(0.5f);
  EXPECT_LT(Distance(start, View()->Position()), 0.1f) << "walking comes later";
  LookForMarker();
  GetParam().walk(true);
  // Steering ends at 2.1 but walking goes on for 3 more seconds. Unlike in WalkToMarker, it is the
  // tutorial that has to stop the player.
  Until([] { return LookAt(Marker()), Distance(View()->Position(), Marker()) < 2.1f; });
  Play(3);
  EXPECT_LT(Distance(View()->Position(), Marker()), 2.5f);
  GetParam().walk(false);
  Input::FeedKey(Key::LeftShift, false);
  Shoot();
  Until(IsHome);
}

TEST_P(TutorialTest, ContinuesAtTheSameStepAfterADeath) {
  Begin();
  LookForMarker();
  // The first death comes while the player is to walk to the ring, the second when the targets are
  // to be shot. Each time the player has to walk to the ring again.
  Play(1);
  DieAndReturn();
  WalkToMarker();
  Play(3);
  DieAndReturn();
  WalkToMarker();
  EXPECT_THAT(FindAll<SlotView>(), testing::IsEmpty());
  Shoot();
  Until(IsHome);
}

TEST_P(TutorialTest, CanBeRepeatedFromTheMenu) {
  // Marks the tutorial as done before the test plays its first frame, so the game goes to the menu
  // instead of the film.
  Settings::SetInt("TutorialComplete", 1);
  // The hub exists before it can be used: its menu must be visible and the player must be in the
  // lobby.
  const auto isReady = [] {
    const auto* hub = Find<MainSceneConnection>();
    return hub && hub->_menuHUDController->Owner().Active() && Rooms::InLobby();
  };
  // On a first visit three pages come one after the other, and each has to be closed before the
  // next is waited for.
  Until([] { return IsHome() && Find<ProtectionRegulationPopupController>(); });
  Find<ProtectionRegulationPopupController>()->View().OnContinueClick();
  Until([] { return Find<PlayerNamePopupController>() != nullptr; });
  Find<PlayerNamePopupController>()->View().OnSignInButtonClick();
  Until([] { return Find<PopupWhatIsNew>() != nullptr; });
  Find<PopupWhatIsNew>()->Close();
  Until(isReady);
  // Name and weapon are remembered, since both must be the same after the tutorial as before it.
  const std::string name = Rooms::LocalPlayer()->nickname;
  const int gun = Own::Loadout()->PrimaryWeaponID;
  Until([] { return FindByName("LookAtMe") != nullptr; });  // the player hasn't fought yet
  // The first round leaves through the pause menu, the second plays to the end. Both must lead
  // back to a working menu.
  for (const bool leavesEarly : {true, false}) {
    Find<MainSceneConnection>()->LoadTutor();
    Play(0.1f);
    EXPECT_FALSE(CanRead("Entering battle"));
    Begin();
    LookForMarker();
    WalkToMarker();
    if (leavesEarly) {
      Play(2);
      Press(Key::Escape);
      Play(0.5f);
      // The hint stays on the screen during the pause, so the buttons must not lie under it.
      const Rect hint = ScreenRectOf(Director().Part_Source.TopHint->Owner());
      for (const char* button : {"btnLeave", "btnSettings"})
        EXPECT_FALSE(ScreenRectOf(*FindByName(button)).Overlaps(hint)) << button;
      Choose("btnLeave");
      // Leaving asks for confirmation as usual, but without the warning about losses.
      EXPECT_FALSE(CanRead("You will lose everything you have earned"));
      Choose("btnYes");
    } else {
      Shoot();
    }
    Until(IsHome);
    Until(isReady);
    EXPECT_EQ(Rooms::LocalPlayer()->nickname, name);
    EXPECT_EQ(Own::Loadout()->PrimaryWeaponID, gun);
  }
}

// The device's name becomes the end of the test's name, so a failure shows at once which device it
// concerns.
INSTANTIATE_TEST_SUITE_P(With, TutorialTest, testing::ValuesIn(kDevices),
                         [](const auto& device) { return device.param.name; });

}
