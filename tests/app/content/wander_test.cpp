// Ten players at a time run, jump, crouch and push at random through each level. None of them may get out,
// get stuck, hang in the air, tremble or die. `WANDER_MINUTES=60 ./test Wander` plays an hour in each level,
// which takes a few minutes.
#include "content/content.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/level/build_level.h"
#include "game/match/arena/ladders.h"
#include "tests/game/match/player/movement_test.h"

namespace {

constexpr float kSeen = 0.002f;  // metres per frame; smaller movements aren't visible
constexpr float kSpot = 1;       // metres; players who stay within it for kStuck seconds are stuck
constexpr float kStuck = 20, kHangs = 1.5f;
constexpr float kTrembles = 8;  // changes of direction in a row
constexpr float kOutside = -4;  // metres; lower than any trench

float Minutes() {
  const char* wanted = std::getenv("WANDER_MINUTES");
  return wanted ? std::strtof(wanted, nullptr) : 0.5f;
}

struct Wanderer {
  Ref<kv_PlayerMovement> movement;
  float pushes = 0;                 // seconds until the player chooses a new direction
  Vec3 place{0}, step{0}, spot{0};  // position, last movement, and the position of the last progress
  float rested = 0, hung = 0;       // in seconds
  float trembled = 0;
};

// All players share the keys, but look in different directions.
class WanderTest : public MovementTest, public testing::WithParamInterface<std::tuple<const char*, int>> {
 protected:
  WanderTest() {
    RegisterContent();
    DestroyNow(&ground->Owner());
    const auto& [name, framesPerSecond] = GetParam();
    rate = framesPerSecond;
    level = BuildLevel(Create("Level"), name);
    for (int i = 0; i < 10; ++i) {
      kv_PlayerMovement& added = AddPlayer();
      added.Owner().Add<kv_LadderPlayer>().m_maincamera = added.cameraHolder;
      wanderers.emplace_back().movement = &added;
      PutBack(wanderers.back());
    }
  }

  void Wander(float seconds) {
    const float frame = 1 / static_cast<float>(rate);
    float keysStay = 0;
    for (float time = 0; time < seconds; time += frame, keysStay -= frame) {
      if (keysStay <= 0) keysStay = PressKeys();
      PlayFrames(1);
      for (Wanderer& who : wanderers) {
        if (const char* trouble = TroubleOf(who, frame)) Note(trouble, who);
        if ((who.pushes -= frame) <= 0) TurnAway(who);
      }
    }
  }

  std::map<std::string, int> troubles;  // what went wrong, and how often

 private:
  void PutBack(Wanderer& who) {
    who = {who.movement};
    who.place = who.spot = Random::Shared().Pick(level.spawns).object->Position();
    who.movement->Owner().SetPosition(who.place);
  }

  void Note(const char* trouble, Wanderer& who) {
    ++troubles[Format("{0} at {1}, {2}, {3}", trouble, who.spot.x, who.spot.y, who.spot.z)];
    PutBack(who);
  }

  // Presses keys at random. Returns for how many seconds.
  static float PressKeys() {
    constexpr std::pair<Key, float> kShares[]{{Key::W, 0.85f},        {Key::A, 0.15f}, {Key::D, 0.15f},
                                              {Key::LeftShift, 0.3f}, {Key::C, 0.1f},  {Key::Space, 0.45f}};
    for (const auto& [key, share] : kShares) Input::FeedKey(key, Random::Shared().Share() < share);
    return Random::Shared().Between(0.1f, 0.7f);
  }

  static void TurnAway(Wanderer& who) {
    who.pushes = Random::Shared().Between(0.2f, 2.0f);
    who.movement->Owner().SetRotation(Euler(0, Random::Shared().Between(0.0f, 360.0f), 0));
  }

  static const char* TroubleOf(Wanderer& who, float seconds) {
    const Vec3 before = std::exchange(who.place, who.movement->Owner().Position());
    const Vec3 stepBefore = std::exchange(who.step, who.place - before);
    const bool moves = Length(who.step) > kSeen, climbs = who.movement->m_OnLadder;
    if (Distance(who.place, who.spot) > kSpot) who.spot = who.place, who.rested = 0;
    who.rested += seconds;
    who.hung = moves || climbs || who.movement->grounded ? 0 : who.hung + seconds;
    const bool turnsBack = moves && Length(stepBefore) > kSeen && glm::dot(who.step, stepBefore) < 0;
    // Ignores players next to a ladder: while pushing past it, they keep grabbing it and letting go.
    who.trembled = climbs ? 0 : std::max(0.0f, who.trembled + (turnsBack ? 1 : -0.34f));
    if (who.place.y < kOutside) return "left";
    if (who.rested > kStuck) return "stuck";
    if (who.hung > kHangs) return "hangs";
    if (who.trembled > kTrembles) return "trembles";
    return nullptr;
  }

  PlacedLevel level;
  std::vector<Wanderer> wanderers;
};
INSTANTIATE_TEST_SUITE_P(Levels, WanderTest,
                         testing::Combine(testing::Values("castle", "market", "foundry", "abbey", "course",
                                                          "yard"),
                                          testing::Values(60, 25)));

}

TEST_P(WanderTest, NobodyLeavesTheLevelGetsStuckTremblesOrDies) {
  Wander(Minutes() * 60);
  EXPECT_THAT(troubles, testing::IsEmpty());
  // The damage of each fall, in percent of the player's health.
  EXPECT_THAT(falls, testing::Each(testing::AllOf(testing::Ge(0), testing::Lt(100))));
}
