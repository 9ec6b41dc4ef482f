/*
 * Checks what hits, falls, suicide and med kits do to the health, armour, score and stock of Ann's
 * avatar. Enter brings Ann and Bob into one room, spawns the avatar and looks up its damage
 * manager, so it has to run before Send. Hit lists the arguments of a damage call, a test may then
 * alter single places of the list, and Send makes the call from Bob's session and plays 0.1 s, so
 * that the effect is there when the checks run.
 */
#include "game/match/player/player_damage_manager.h"

#include "engine/input/input.h"
#include "engine/scene/template.h"
#include "game/account/character/armor.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/player/damage_indicator.h"
#include "game/match/player/fullscreen_fx.h"
#include "game/match/player/mouse_look.h"
#include "game/match/player/slots.h"
#include "game/match/rules/game_manager.h"
#include "services/rooms/network_view.h"
#include "tests/game/match/room_test.h"
#include "tests/support/allocations.h"

namespace {

constexpr int kGun = 1;

// Ann's avatar, in a room with another player whose game may send anything.
class DamageTest : public RoomTest {
 protected:
  DamageTest() {
    Input::HoldPointer(true);
    Template::Register("Avatar", [](SceneObject& root) {
      root.Add<NetworkView>();
      auto& damage = root.Add<kv_PlayerDamageManager>();
      damage.armor = &root.Add<Armor>();
      damage.slots = &root.Add<Slots>();
      root.Add<kv_DamageIndicator>();
      root.Add<kv_MouseLook>().axes = kv_MouseLook::RotationAxes::MouseX;
      auto& storage = root.Add<PlayerSettingsStorage>();
      damage.armor->playerSettingsStorage = damage.slots->playerSettingsStorage = &storage;
    });
  }
  // Ann creates the room, so she is its master. The avatar's place, (5, 1, 0), matters to the test
  // of turning to the attacker.
  void Enter(const char* mode = "FFA") {
    MeetInRoom(true, {{Keys::GameModeKey, std::string(mode)}});
    Rooms::Instantiate("Avatar", {5, 1, 0}, kNoTurn);
    Play(0.1f);
    avatar = Find<kv_PlayerDamageManager>();
  }
  void EnterWithMedKit() {
    // The profile must exist before it can be edited, so Start comes first; MeetInRoom skips it
    // for a client that is already authenticated. The kit goes into the profile before Enter
    // spawns the avatar.
    Start();
    Profile()->Slots = {{"MedKit", 1}};
    Profile()->Progress.MedKits = 1;
    Profile()->updateNeeded = true;
    Enter();
    Play(0.2f);
  }
  // Returns the arguments that an honest game would send.
  Values Hit(float damage, const std::string& from = "Bob") const {
    // Tests overwrite places of this list by index, so its order matters: 0 is the damage, 1 the
    // attacker's name, 4 the place the hit comes from, 10 the flag of a hit that costs no health,
    // and 11 the player who sends it.
    return {damage,
            from,
            std::string("Gun"),
            std::string("Pistol"),
            Vec3(0),
            Vec3(1, 0, 0),
            false,
            kGun,
            0,
            0,
            false,
            other.session.LocalPlayer()};
  }
  void Send(const char* call, const Values& arguments) {
    other.session.Call(avatar->View()->Id(), call, arguments, true);
    Play(0.1f);
  }

  // Turns false once the avatar is destroyed, and has to be looked up again after another one is
  // spawned.
  Ref<kv_PlayerDamageManager> avatar;
};

TEST_F(DamageTest, TurningToTheAttackerWorksUnderRapidFire) {
  Enter();
  Values hit = Hit(1);
  // Seen from the avatar at (5, 1, 0), this lies straight along the x axis, which is a yaw of 90
  // degrees. The second hit follows after 0.1 s and must not spoil the turn.
  hit[4] = Vec3(20, 1, 0);
  for (int i = 0; i < 2; ++i) Send("SyncDamage", hit);
  CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
  Input::FeedKey(Key::F, true);
  Play(0.6f);
  EXPECT_NEAR(avatar->Owner().EulerAngles().y, 90, 1);
}

TEST_F(DamageTest, ArmorAbsorbsDamageFirst) {
  Enter();
  const auto after = [this](float damage) {
    Send("SyncDamage", Hit(damage));
    return std::pair(avatar->armor->CurrentValue, avatar->health);
  };
  // Of 50 armour the first hit leaves 20. The second uses up these 20 and takes the other 10 from
  // the health, and the third takes all 30 from the health.
  avatar->armor->CurrentValue = 50;
  EXPECT_EQ(after(30), std::pair(20.0f, 100.0f));
  EXPECT_EQ(after(30), std::pair(0.0f, 90.0f));
  EXPECT_EQ(after(30), std::pair(0.0f, 60.0f));
  // If it counted, 80 would kill a player who has 60 health left.
  Values flash = Hit(80);
  flash[10] = true;
  Send("SyncDamage", flash);
  EXPECT_EQ(avatar->health, 60);
  EXPECT_FALSE(avatar->dead);
  EXPECT_TRUE(kv_GameManager::isAlive);
}

TEST_F(DamageTest, ImpossibleHitsAreIgnored) {
  Enter();
  // Changes one place of an otherwise valid hit, so that a refusal can only be due to that place.
  const auto with = [this](std::size_t place, const Value& value) {
    Values hit = Hit(10);
    hit[place] = value;
    return hit;
  };
  const std::pair<const char*, Values> forged[] = {
      {"SyncDamage", with(0, -50.0f)},
      {"SyncDamage", with(1, std::string("Ann"))},     // in Ann's name
      {"SyncDamage", with(11, Rooms::LocalPlayer())},  // as if Ann had sent it
      {"SyncDamage", with(0, std::string("a lot"))},
      {"SyncDamage", Hit(10, "a bot")},  // only the master may report this
      {"SyncHealth", {0.0f}},            // only Ann's own game may report this
      {"SyncMaxHealth", {0.0f}},
      {"SyncDie", {std::string("Bob"), std::string(), std::string(), false, kGun, 0, 0}},
  };
  for (const auto& [call, arguments] : forged) {
    Send(call, arguments);
    EXPECT_EQ(avatar->health, 100) << call << " " << &arguments - &forged[0].second;
    EXPECT_FALSE(avatar->dead);
  }
  // An honest hit still counts afterwards, so the calls above were refused for what they
  // contained.
  Send("SyncDamage", Hit(10));
  EXPECT_EQ(avatar->health, 90);
}

// The service limits how much a game may send, and each answer counts.
TEST_F(DamageTest, EndlessHitsAreAnsweredAtMostAHundredTimesPerSecond) {
  Enter();
  // Without armour the hits take 500 * 0.125 = 62.5 from the health. Binary floats hold these
  // values exactly, so the sum can be compared with EXPECT_EQ.
  avatar->armor->CurrentValue = 0;
  for (int i = 0; i < 500; ++i) other.session.Call(avatar->View()->Id(), "SyncDamage", Hit(0.125f), false);
  Play(0.1f);
  EXPECT_EQ(avatar->health, 37.5f) << "every hit must count";
  const auto isAnswer = [](const std::string& line) { return line.starts_with("called: SyncHealth!"); };
  EXPECT_EQ(std::ranges::count_if(other.seen, isAnswer), 100);
  // More than the 37.5 health left. The hundred answers of this second are already used up, yet
  // the fatal one has to get through.
  Send("SyncDamage", Hit(40));
  EXPECT_TRUE(other.Saw("called: SyncHealth! 0")) << "the player's death must always be reported";
}

TEST_F(DamageTest, AMedKitHealsImmediatelyAndForAWhile) {
  const auto& glow = *(Create("Effects").Add<FullscreenFX>().Healing = &Create("Glow"));
  EnterWithMedKit();
  avatar->armor->CurrentValue = 0;
  avatar->GetFallDamage(60);
  EXPECT_EQ(avatar->health, 40);
  CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
  const auto useKit = [] {
    Input::FeedKey(Key::H, true);
    Play(0.1f);
    Input::FeedKey(Key::H, false);
    Play(0.1f);
  };
  useKit();
  EXPECT_EQ(avatar->health, 100);
  EXPECT_FALSE(avatar->slots->CanUseSlot("MedKit"));
  EXPECT_TRUE(glow.Active());
  Play(1);
  EXPECT_FALSE(glow.Active());
  // The kit is used up, so getting from 40 back to 100 is due to its lasting effect.
  avatar->GetFallDamage(60);
  Play(3);
  EXPECT_EQ(avatar->health, 100);
  // About 5 s after the kit was used, its effect has ended. The next fall therefore leaves 40, and
  // pressing the key without a kit changes nothing.
  Play(1);
  avatar->GetFallDamage(60);
  useKit();
  Play(1);
  EXPECT_EQ(avatar->health, 40);
}

TEST_F(DamageTest, DeadPlayersCantUseAMedKit) {
  EnterWithMedKit();
  CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
  Input::FeedKey(Key::H, true);
  // One frame lets the game see the key go down while the player lives; the release comes after
  // the death.
  PlayFrame();
  avatar->GetFallDamage(-1);
  Input::FeedKey(Key::H, false);
  Play(0.1f);
  EXPECT_EQ(Profile()->Progress.MedKits, 1);
}

TEST_F(DamageTest, NoMemoryIsAllocatedWithoutDamage) {
  Enter();
  // Lets the work of the first frames finish, so that the two counts differ only by what the
  // enabled component allocates.
  Play(1);
  avatar->SetEnabled(false);
  const long without = AllocationsOf(PlayFrame);
  avatar->SetEnabled(true);
  EXPECT_EQ(AllocationsOf(PlayFrame), without);
}

TEST_F(DamageTest, FatalFallsAndSuicideCostPoints) {
  Enter();
  const auto score = [](int points) { Rooms::LocalPlayer()->SetProperties({{Keys::ScoreKey, points}}); };
  score(30);
  avatar->armor->CurrentValue = 50;
  // Lowers the score from 30 to 20. Nobody else is to blame, so the name of the last killer stays
  // empty.
  avatar->GetFallDamage(-1);  // fatal, regardless of the armour
  EXPECT_TRUE(avatar->dead);
  EXPECT_FALSE(kv_GameManager::isAlive);
  EXPECT_EQ(PlayerProperties::GetPlayerScore(Rooms::LocalPlayer()), 20);
  EXPECT_EQ(PlayerProperties::GetDeaths(Rooms::LocalPlayer()), 1);
  EXPECT_EQ(PlayerProperties::GetLastKillerName(Rooms::LocalPlayer()), "");
  Play(0.3f);
  EXPECT_FALSE(avatar);

  Rooms::Instantiate("Avatar", {5, 1, 0}, kNoTurn);
  Play(0.1f);
  avatar = Find<kv_PlayerDamageManager>();
  // After the end of a round, Suicide does nothing until damage is enabled again. Then it lowers
  // the score from 20 to 5.
  avatar->OnRoundEnd();
  avatar->Suicide();
  EXPECT_FALSE(avatar->dead);
  avatar->SetDamageEnabled(true);
  avatar->health = 1;
  avatar->Suicide();
  EXPECT_TRUE(avatar->dead);
  EXPECT_EQ(PlayerProperties::GetPlayerScore(Rooms::LocalPlayer()), 5);
}

}
