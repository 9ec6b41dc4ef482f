// The heads-up display, as players read it.
#include "content/match/screen/hud.h"
#include "content/content.h"
#include "content/pieces.h"
#include "engine/scene/find.h"
#include "game/framework/core/touch_controls.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/event_handler.h"
#include "game/match/hud/gauges.h"
#include "game/match/hud/hud.h"
#include "game/match/rules/game_manager.h"
#include "game/widgets/gameplay_timer.h"
#include "tests/support/allocations.h"
#include "tests/support/world_test.h"

namespace {

// Builds the real heads-up display and feeds it the events and values that a match would send,
// then reads the visible texts, colours and fills. The fixture assembles the screen while it is
// inactive and then reports a spawn, which brings up the gauges. Values reach the display in two
// ways, through kv_EventHandler and through direct calls to the controllers. Several tests switch
// the whole display off and on, as a pause does, to check that changes made in the meantime are
// not lost.
constexpr float kForever = std::numeric_limits<float>::infinity();

class HudTest : public WorldTest {
 protected:
  HudTest() {
    RegisterContent();
    CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
    SceneObject& screen = Pieces::NewScreen("UI");
    screen.SetActive(false);  // inactive until it is complete
    pad = &screen.AddChild("Controls").Add<TouchPad>();
    hud = &BuildHud(screen);
    screen.SetActive(true);
    kv_EventHandler::PlayerLocalSpawnEvent("Delta");
    PlayFrame();
  }
  // The flag is static and outlives the fixture, so a test that sets it would otherwise affect the
  // next one.
  ~HudTest() override { kv_GameManager::isAlive = false; }

  // Returns the visible texts below the object of this name, from back to front.
  static std::string WordsOf(std::string_view name) {
    std::string words;
    const SceneObject* object = FindByName(name);
    // Differs from the empty string, which means that the object is there but shows no text.
    if (!object) return "hidden";
    for (const Text* text : object->GetAllBelow<Text>()) words += (words.empty() ? "" : " ") + text->text;
    return words;
  }
  static bool Shows(std::string_view name) { return FindByName(name) != nullptr; }

  Ref<GamePlayHUDController> hud;
  Ref<TouchPad> pad;
};

TEST_F(HudTest, ACountdownShowsTheSecondsLeftAndThenHides) {
  SceneObject& ready = Create("Ready");
  GameplayTimer& timer = *hud->GrenadeTimer;
  timer.InitialValue = 3;
  int timeouts = 0;
  timer.OnTimerTimeout.Add([&] { ++timeouts; });

  // A duration of -1 stands for `InitialValue`, here 3 s. After 1.5 s, half of the image is filled
  // and 1.5 s are left.
  timer.Init(-1, &ready, 0.5f);
  Play(1.5f);
  EXPECT_NEAR(timer.progressImage->fill, 0.5f, 0.01f);
  EXPECT_NEAR(timer.InverseTime(), 1.5f, 0.01f);
  EXPECT_FALSE(ready.Active());
  // 3.1 s have passed now: the countdown has ended, but it stays visible for another 0.5 s. At 3.6
  // s it is hidden and `ready` takes its place.
  Play(1.6f);
  EXPECT_EQ(timeouts, 1);
  EXPECT_EQ(timer.progressImage->fill, 0);
  EXPECT_TRUE(timer.Owner().Active());
  Play(0.5f);
  EXPECT_FALSE(timer.Owner().Active());
  EXPECT_TRUE(ready.Active());

  timer.Init(1, nullptr, 0.5f);
  // This countdown ended at 1 s and would hide at 1.5 s, so the restart at 1.3 s falls in between.
  Play(1.3f);
  timer.Init(2, nullptr, kForever);  // starts it again while it is about to hide
  // The old moment for hiding has passed by now. It must have been cancelled, or the new countdown
  // would disappear halfway.
  Play(1);
  EXPECT_TRUE(timer.Activated());
  Play(2);
  // One timeout for each of the three starts; the restart neither repeats nor swallows one.
  EXPECT_EQ(timeouts, 3);
  EXPECT_TRUE(timer.Owner().Active());
}

TEST_F(HudTest, ACountdownThatEndsDuringAPauseIsHiddenAfterwards) {
  hud->GrenadeTimer->Init(1, nullptr, 0.5f);
  // The countdown ended at 1 s, so its hiding at 1.5 s falls into the pause, when the display is
  // inactive.
  Play(1.2f);
  hud->Owner().SetActive(false);
  Play(1);
  kv_GameManager::isAlive = true;
  hud->Owner().SetActive(true);
  PlayFrame();
  EXPECT_FALSE(hud->GrenadeTimer->Owner().Active());
}

TEST_F(HudTest, TheMedKitButtonShowsWhenToUseItAndHeals) {
  auto& health = *Find<HPController>();
  kv_EventHandler::UpdateSlotEvent("MedKit", 2);
  // The advice to heal appears at 10 of 100 and not yet at 11.
  health.SetHp(11, 100, 0);
  EXPECT_TRUE(Shows("Any") && !Shows("UseMe"));
  health.SetHp(10, 100, 0);
  EXPECT_TRUE(Shows("UseMe"));
  EXPECT_EQ(health._lblCount->text, "0010");
  EXPECT_EQ(health._lblCount->color, health.zeroColor);

  kv_EventHandler::UpdateSlotEvent("MedKit", 1);  // the player has used one
  // The third value is the number of seconds that healing takes; it is 0 when nothing is being
  // healed.
  health.SetHp(10, 100, 5);
  EXPECT_TRUE(Shows("Healing") && !Shows("UseMe"));
  health.SetHp(12, 100, 0);  // ignored until healing has ended
  // The two checks at 4.9 s and 5.1 s enclose the end of the 5 s.
  Play(4.9f);
  EXPECT_TRUE(Shows("Healing"));
  Play(0.2f);
  EXPECT_FALSE(Shows("Healing"));
  EXPECT_EQ(WordsOf("MedKitButton"), "H 1");
}

TEST_F(HudTest, AConsumableShowsHowManyAreLeft) {
  struct Case {
    int count;
    const char* words;
  };
  // Counts above 99 are shown as 99. 0 is still shown, while -1 leaves the button without any
  // text.
  for (const Case& one : {Case{3, "G 3"}, {150, "G 99"}, {0, "G 0"}, {7, "G 7"}, {-1, ""}}) {
    kv_EventHandler::UpdateSlotEvent("Grenade", one.count);
    EXPECT_EQ(WordsOf("GrenadeButton"), one.words);
  }
}

TEST_F(HudTest, MedKitsAreCountedWhileThePauseHidesThem) {
  auto& health = *Find<HPController>();
  // Lets something happen while the display is inactive. The player is marked as alive, because
  // the display looks at this when it comes back.
  const auto duringPause = [this](const std::function<void()>& happens) {
    kv_GameManager::isAlive = true;
    hud->Owner().SetActive(false);
    happens();
    hud->Owner().SetActive(true);
  };
  duringPause([] { kv_EventHandler::UpdateSlotEvent("MedKit", 2); });
  EXPECT_EQ(WordsOf("MedKitButton"), "H 2");
  duringPause([&] { health.SetHp(5, 100, 0); });
  EXPECT_TRUE(Shows("UseMe"));
  EXPECT_EQ(WordsOf("MedKitButton"), "H 2");

  health.SetHp(50, 100, 0);
  kv_EventHandler::UpdateSlotEvent("MedKit", 0);
  // Health is low again, but there is no kit left that could be advised.
  health.SetHp(5, 100, 0);
  EXPECT_FALSE(Shows("UseMe"));
  duringPause([] {  // the player buys some
    for (const char* slot : {"MedKit", "Grenade"}) kv_EventHandler::UpdateSlotEvent(slot, 2);
  });
  EXPECT_EQ(WordsOf("MedKitButton"), "H 2");
  health.SetHp(5, 100, 0);  // called in each frame
  EXPECT_TRUE(Shows("UseMe"));
  // The same count arrives again while the advice is visible. Were the normal state switched on
  // beside it, the words would be "H 2 H 2".
  kv_EventHandler::UpdateSlotEvent("MedKit", 2);
  EXPECT_EQ(WordsOf("MedKitButton"), "H 2") << "only one of the button's states must be visible";

  health.SetHp(5, 100, 5);
  kv_EventHandler::PlayerLocalDeathEvent();  // before healing has ended
  kv_EventHandler::PlayerLocalSpawnEvent("Delta");
  // The new life starts with full health, and the rest of the 5 s of healing must not carry over.
  health.SetHp(100, 100, 0);
  EXPECT_FALSE(Shows("Healing"));
  EXPECT_EQ(WordsOf("MedKitButton"), "H 2");
}

TEST_F(HudTest, RoundsAndArmorAreShown) {
  auto& rounds = *Find<AmmoController>();
  rounds.SetBulletsLeft(7, 0, false);
  // The current rounds have at least two digits and the total three. A total of 0 is displayed as
  // 1.
  EXPECT_EQ(rounds._lblCountCurrent->text + "/" + rounds._lblCountTotal->text, "07/001");
  rounds.SetBulletsLeft(15, 30, false);
  EXPECT_EQ(rounds._progress->fill, 0.5f);
  rounds.SetBulletsLeft(15, 30, true);
  EXPECT_TRUE(Shows("Reloading"));

  auto& armor = *Find<ArmorController>();
  // With a maximum of 0 the bar must be empty rather than the result of 0 / 0.
  armor.SetArmor(0, 0);
  EXPECT_EQ(armor._lblCount->text, "0000");
  EXPECT_EQ(armor._progress->fill, 0);
  armor.SetArmor(50, 200);
  EXPECT_EQ(armor._progress->fill, 0.25f);
}

TEST_F(HudTest, TheCrosshairIsVisibleAtEveryWidth) {
  auto& view = *Find<CrossHairView>();
  for (const float width : {4.5f, 11.0f, 150.0f}) {
    view.Spread = width;
    PlayFrame();
    EXPECT_EQ(view.rhombus->Owner().Children().size(), 5u) << "the crosshair must have a dot and four lines";
    for (const SceneObject* line : view.rhombus->Owner().Children()) {
      // The smaller side is checked, so a line that is long but too thin to be seen fails.
      const Vec2 size = RectOf(*line).Size();
      EXPECT_GE(std::min(size.x, size.y), 4) << line->name << " at " << width;
    }
  }
}

TEST_F(HudTest, GaugesAndControlsAreHiddenAfterADeath) {
  EXPECT_TRUE(Shows("Gauges") && pad->Enabled());
  kv_EventHandler::PlayerLocalDeathEvent();
  EXPECT_FALSE(Shows("Gauges") || pad->Enabled());
  kv_EventHandler::PlayerLocalSpawnEvent("Delta");
  EXPECT_TRUE(Shows("Gauges"));

  hud->Owner().SetActive(false);  // the pause menu hides the display, and the player dies in the meantime
  // No event reports this death, so the display has to look at the flag itself when it is shown
  // again.
  kv_GameManager::isAlive = false;
  hud->Owner().SetActive(true);
  EXPECT_FALSE(Shows("Gauges"));
}

TEST_F(HudTest, NothingIsAllocatedWhileNothingChanges) {
  auto& health = *Find<HPController>();
  auto& rounds = *Find<AmmoController>();
  const auto frame = [&] {
    health.SetHp(73, 100, 0);
    rounds.SetBulletsLeft(7, 30, false);
    PlayFrame();
  };
  // Two frames are played first, so that whatever is allocated for new values is there before the
  // count begins. The measured frame repeats the same values.
  frame(), frame();
  EXPECT_EQ(AllocationsOf(frame), 0);
}

}
