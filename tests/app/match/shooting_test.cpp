// How often players hit who keep the crosshair on someone's chest and hold the trigger.
#include "engine/navigation/nav_agent.h"
#include "engine/physics/casts.h"
#include "engine/picture/camera.h"
#include "engine/scene/frame.h"
#include "engine/time/time.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/bot_events.h"
#include "game/match/bots/unit_behavior_initializer.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/weapons/blast.h"
#include "game/menu/equipment/gear.h"
#include "services/rooms/messages.h"
#include "tests/app/match/player_in_field.h"

namespace {

// Lets a simulated player aim at a bot and fire, and compares the damage that arrives with what
// each kind of weapon should do. PlayFrameAt is the core: it moves the figure, feeds the mouse
// movement that brings the crosshair back to its chest, and plays one frame. Burst repeats this
// with the trigger held and records the damage of each shot. Tests of weapons call Take first and
// place the figure, then check the damage, the weapon's statistics or the place of the explosion.
constexpr float kDegreesPerPixel = 0.1f;
// In metres, except kFullHealth.
constexpr float kFullHealth = 100, kStanding = 0.9f, kChest = 1.25f, kWalk = 4;
constexpr int kPistols = 0, kRifle = 1, kShotgun = 2, kSniper = 19, kStaff = 21;
constexpr int kRest = 30;    // frames until the gun has stopped moving
constexpr int kBursts = 20;  // enough to make chance irrelevant

class ShootingTest : public PlayerInField {
 protected:
  ShootingTest() {
    Input::HoldPointer(true);
    figure = AddFigure("Ashen");
  }

  // Adds a bot that does nothing.
  static Ref<kv_AISync> AddFigure(const std::string& name) {
    BotData data;
    data.name = name;
    data.team = static_cast<int>(Team::Recon);
    StreamWriter out;
    out.Write(data);
    const auto bot =
        Rooms::InstantiateForRoom("Prefabs/AI/Bot_Easy_Team_1", {0, kStanding, 10}, kNoTurn, out.Written());
    Play(0.5f);
    // Without its behaviour tree and its NavAgent, the bot leaves its place only when a test moves
    // it.
    bot->Get<kv_AISync>()->BehaviorInitializer()->ReleaseTree();
    bot->Get<NavAgent>()->SetEnabled(false);
    return bot->Get<kv_AISync>();
  }

  void Take(int gun) {
    guns->CurrentLoadout()->PrimaryWeaponID = gun;
    guns->LoadGuns();
    guns->SetGunActivated(false);
    ASSERT_TRUE(guns->TakeCurrentWeapon());
    Play(0.5f);
  }

  // The figure runs back and forth. The mouse moves by exactly the number of pixels between its chest and the
  // crosshair.
  void PlayFrameAt(float pace) {
    SceneObject& other = figure->Owner();
    const float x = other.Position().x;
    // The sign is set from the side reached, not flipped, so a figure still beyond 4 metres in the
    // next frame doesn't turn back outwards.
    if (std::abs(x) > kWalk) side = x > 0 ? -1.0f : 1.0f;
    figure->velocity = {side * pace, 0, 0};
    other.SetPosition(other.Position() + figure->velocity * Time::FrameTime());
    const SceneObject& eyes = avatar->GetBelow<Camera>()->Owner();
    const Vec3 chest = other.Position() + Vec3(0, kChest - kStanding, 0);
    const Vec3 seen = eyes.DirectionToLocal(chest - eyes.Position());
    // Angles between the view direction and the chest, turned into whole pixels below. A chest 10
    // metres ahead and 0.5 to the side is 2.86 degrees off, which is 29 pixels. Rounding leaves at
    // most 0.05 degrees per axis, about 2.4 centimetres at 28 metres.
    const Vec2 off{std::atan2(seen.x, seen.z), std::atan2(seen.y, seen.z)};
    Input::FeedMouseMovement(glm::round(glm::degrees(off) / kDegreesPerPixel));
    PlayFrame();
  }

  // Returns the damage of each shot of a burst.
  std::vector<float> Burst(float pace, int shots) {
    auto& health = *figure->Get<kv_PlayerDamageManager>();
    kv_Gun& gun = *guns->CurrentGun();
    // A full clip, so the burst doesn't begin with leftovers of the last one. The frames that
    // follow aim without firing until the gun is at rest.
    gun.bulletsLeft = gun.bulletsPerClip;
    for (int frame = 0; frame < kRest; ++frame) PlayFrameAt(pace);
    std::vector<float> harm;
    Input::FeedKey(Key::MouseLeft, true);
    while (std::ssize(harm) < shots) {
      const int left = gun.bulletsLeft;
      // Restored before each frame, so the difference afterwards is the harm of this frame alone
      // and earlier shots don't add up. A change of bulletsLeft marks a shot, so damage that
      // arrives in a later frame is not counted.
      health.health = kFullHealth;
      PlayFrameAt(pace);
      if (gun.bulletsLeft != left) harm.push_back(kFullHealth - health.health);
    }
    Input::FeedKey(Key::MouseLeft, false);
    return harm;
  }

  Ref<kv_AISync> figure;
  float side = 1;
};

TEST_F(ShootingTest, WellAimedShotsHit) {
  struct Case {
    const char* what;
    int gun;
    float distance, pace;  // metres; metres per second, across the player's view
    int first, last;       // which shots of each burst count
    float fewest, most;    // share of shots that hit
  };
  for (const Case& one : {Case{"a rifle's first shots from afar", kRifle, 28, 0, 1, 3, 0.85f, 1},
                          Case{"its held fire from afar", kRifle, 28, 0, 10, 10, 0, 0.5f},
                          Case{"at somebody who runs", kRifle, 20, 5, 1, 5, 0.7f, 1},
                          Case{"with pistols", kPistols, 10, 5, 1, 5, 0.7f, 1},
                          Case{"through a scope's gun", kSniper, 28, 5, 1, 1, 0.85f, 1}}) {
    SCOPED_TRACE(one.what);
    Take(one.gun);
    figure->Owner().SetPosition({0, kStanding, one.distance});
    int hits = 0;
    for (int burst = 0; burst < kBursts; ++burst) {
      const std::vector<float> harm = Burst(one.pace, one.last);
      // Shots are numbered from 1, and Burst fires up to the last that counts. For shots 1 to 3,
      // 20 bursts give 60 shots, and a share of 0.85 means at least 51 hits. For 10 to 10 the
      // first nine are fired but left out, and 20 shots count.
      hits +=
          std::ranges::count_if(harm.begin() + one.first - 1, harm.end(), [](float one) { return one > 0; });
    }
    const float share = static_cast<float>(hits) / static_cast<float>(kBursts * (one.last - one.first + 1));
    EXPECT_GE(share, one.fewest);
    EXPECT_LE(share, one.most);
  }
}

TEST_F(ShootingTest, AShotgunKillsNearbyAndHardlyHurtsFromAfar) {
  Take(kShotgun);
  const auto costOfTwoShots = [this](float distance) {
    figure->Owner().SetPosition({0, kStanding, distance});
    float cost = 0;
    for (int burst = 0; burst < kBursts; ++burst) {
      for (const float harm : Burst(0, 2)) cost += harm / kBursts;
    }
    return cost;
  };
  EXPECT_GT(costOfTwoShots(6), 1.5f * kFullHealth);
  EXPECT_LT(costOfTwoShots(20), 0.5f * kFullHealth);
}

TEST_F(ShootingTest, LandingMovesTheViewButKeepsTheTarget) {
  constexpr float kFar = 20, kGap = 0.05f;  // metres; kGap is the distance between two parts of a body
  figure->Owner().SetPosition({0, kStanding, kFar});
  const SceneObject& eyes = avatar->GetBelow<Camera>()->Owner();
  const auto isInSight = [&] {
    // A ray could slip through the gap between two parts of the body, so a sphere is cast; the
    // shooter's own body is skipped.
    const auto seen = Physics::Sphere(eyes.Position(), kGap, eyes.Forward(), 2 * kFar, {.skip = avatar});
    return seen && &seen->object->Root() == &figure->Owner();
  };
  bool hasLanded = false;
  kv_EventHandler::OnSmallImpact.Add([&hasLanded] { hasLanded = true; });
  for (const int framesPerSecond : {60, 30}) {
    SCOPED_TRACE(framesPerSecond);
    const double step = 1.0 / framesPerSecond;
    const auto playFrame = [&] {
      clock.Advance(step);
      Frame::Run(static_cast<float>(step));
    };
    for (int frame = 0; frame < kRest; ++frame) PlayFrameAt(0);
    const Vec3 before = eyes.Forward();
    Input::FeedKey(Key::Space, true);
    playFrame();
    Input::FeedKey(Key::Space, false);
    // Cleared after the jump has begun, so an earlier impact can't end the wait.
    hasLanded = false;
    while (!hasLanded) playFrame();
    float dip = 0;
    for (double time = 0; time < 1; time += step) {
      EXPECT_TRUE(isInSight()) << time << " s after the landing";
      dip = std::max(dip, Angle(eyes.Forward(), before));
      playFrame();
    }
    // The view must visibly move, by 0.8 degrees or about 28 centimetres at 20 metres, without
    // leaving the body, and be back within 0.1 degrees after a second.
    EXPECT_GT(dip, 0.8f);
    EXPECT_LT(Angle(eyes.Forward(), before), 0.1f);
  }
}

TEST_F(ShootingTest, EachShotOfAStaffCountsAsOneHitAtMost) {
  struct Case {
    const char* what;
    Vec3 target;
    int hits;
    bool hurtsShooter;
  };
  const Ref<kv_AISync> neighbour = AddFigure("Birch");
  Take(kStaff);
  const auto staff = Own::Profile()->WeaponOf(kStaff);
  int shots = 0, hits = 0;
  for (const Case& one : {Case{"at bots out of reach", {0, kStanding, 60}, 0, false},
                          Case{"between two bots", {0, kStanding, 8}, 1, false},
                          Case{"at the ground in front of the shooter", {0, -10, 4}, 0, true}}) {
    SCOPED_TRACE(one.what);
    figure->Owner().SetPosition(one.target);
    neighbour->Owner().SetPosition(one.target + Vec3(1, 0, 0));
    Burst(0, 1);
    Play(3);
    EXPECT_EQ(staff->ShotsNumber, ++shots);
    // The weapon's counters keep growing over the cases, so the expected totals grow with them.
    // Between two bots 1 metre apart, the explosion may add only one hit.
    EXPECT_EQ(staff->GoodShotsNumber, hits += one.hits);
    // Health isn't restored between cases, so the case that hurts the shooter has to come last.
    EXPECT_EQ(avatar->Get<kv_PlayerDamageManager>()->health < kFullHealth, one.hurtsShooter);
  }
}

TEST_F(ShootingTest, StaffsReachAsFarAsTheirPageSays) {
  // Behind the shooter, so that the shot flies its full range.
  figure->Owner().SetPosition({0, kStanding, -10});
  for (const int gun : {kStaff, 22, 23, 44}) {
    SCOPED_TRACE(gun);
    Take(gun);
    Input::FeedKey(Key::MouseLeft, true);
    PlayFrame();
    Input::FeedKey(Key::MouseLeft, false);
    while (!Find<kv_Blast>()) PlayFrame();
    const auto staff = FindItem<GunInitSettings>(gun);
    const float range = WeaponGear::Values(*staff, *Own::Profile()->WeaponOf(gun))[1];
    EXPECT_NEAR(Find<kv_Blast>()->Owner().Position().z, range, 1);
    EXPECT_EQ(staff->Upgrade.back().EffectiveRange, 0) << "upgrades don't let it fire farther";
    Play(4);  // until the explosion has disappeared
  }
}

TEST_F(ShootingTest, StandingPlayersCanAim) {
  Take(kRifle);
  const Camera& eyes = *avatar->GetBelow<Camera>();
  const float before = eyes.fieldOfView;
  Input::FeedKey(Key::MouseRight, true);
  Play(1);
  // A narrower field of view is the sign of aiming, and releasing the button must bring the old
  // one back.
  EXPECT_LT(eyes.fieldOfView, before - 5);
  Input::FeedKey(Key::MouseRight, false);
  Play(1);
  EXPECT_NEAR(eyes.fieldOfView, before, 1);
}

}
