// Eight players walk through the yard for a minute.
#include "app/services.h"
#include "content/content.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/level/build_level.h"
#include "engine/physics/casts.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "engine/storage/files.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/player/player_movement.h"
#include "game/match/rules/game_manager.h"
#include "services/rooms/client.h"
#include "tests/support/world_test.h"

namespace {

// Casts 20 units straight down and takes only colliders on the Default layer. The result is empty
// if none lies within that reach, and its distance counts from `place`, not from the feet.
std::optional<CastHit> GroundBelow(Vec3 place) {
  CastFilter ground;
  ground.layers = LayerBit(Physics::Layer("Default"));
  return Physics::Ray(place, -kUp, 20, ground);
}

// The sounds that steps have made on each kind of ground.
std::map<std::string, std::set<std::string>> heard;
// Notes each step once. Enabling arms the flag and the first frame with a clip clears it, so a
// sound object that is enabled again counts as a new step.
class StepSound : public Component {
 protected:
  void WhenEnabled() override { isNew_ = true; }
  void EachFrame() override {
    const auto& clip = Get<AudioSource>()->clip;
    if (!clip || !std::exchange(isNew_, false)) return;
    // Starts half a unit higher, so that a sound lying right on the ground doesn't begin its ray
    // inside it.
    const auto ground = GroundBelow(Owner().Position() + kUp * 0.5f);
    const std::string name = clip->Name();
    // Cuts the clip's name at its last underscore: "wood_3" gives "wood". A name without one is
    // kept whole.
    heard[ground ? ToLower(ground->object->tag) : "nothing"].insert(name.substr(0, name.rfind('_')));
  }

 private:
  bool isNew_ = false;
};

// Walks straight on until something is in the way, then in another direction.
struct Walker {
  Ref<kv_PlayerMovement> movement;
  Vec3 place{0};
  float rested = 0;  // seconds spent within a metre of `place`

  // Must run once for each frame with that frame's length, as `rested` adds the lengths up.
  void Look(float seconds) {
    SceneObject& avatar = movement->Owner();
    if (Distance(avatar.Position(), place) > 1) place = avatar.Position(), rested = 0;
    rested += seconds;
    EXPECT_LT(rested, 5) << "stuck at " << place.x << " " << place.y << " " << place.z;
    EXPECT_GT(avatar.Position().y, 0.85f) << "below the ground at " << place.x << " " << place.z;
    // On the back of a ladder, the platform above blocks the way up, so turn around.
    const bool hangs = movement->m_OnLadder && rested > 3 && rested - seconds <= 3;
    if (hangs) avatar.Turn({0, 180, 0});
    // In the air or on a ladder there is no ground to measure, and he keeps his direction.
    if (!movement->grounded) return;
    const auto ground = GroundBelow(avatar.Position());
    EXPECT_TRUE(ground && ground->distance > 0.85f) << "below the ground at " << place.x << " " << place.z;
    static std::vector<Ref<Collider>> underfoot;  // a player at an edge touches the ground only at the side
    Physics::Overlap(avatar.Position() - kUp * 0.5f, 0.43f, underfoot, {.skip = &avatar});
    EXPECT_FALSE(underfoot.empty()) << "hangs in the air at " << place.x << " " << place.z;
    // Slower than 8 means that something holds him up. The range leaves out the 60 degrees to
    // either side of his present heading.
    if (movement->velMagnitude < 8) avatar.Turn({0, Random::Shared().Between(60.0f, 300.0f), 0});
  }
};

class YardWalkTest : public WorldTest {
 protected:
  YardWalkTest() {
    StartServices({{}, Files::PlayerFolder() / "services", false});
    RegisterContent();
  }
};

}

TEST_F(YardWalkTest, WalkersStayOnTheGroundAndStepsMatchIt) {
  CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
  Rooms::SetOffline(true);
  Rooms::Create("yard", {});
  const PlacedLevel level = BuildLevel(Create("Level"), "yard");
  Create("GameManager").Add<kv_GameManager>().FootStepSounds =
      std::make_shared<Template>([](SceneObject& sound) {
        sound.Add<AudioSource>();
        sound.Add<StepSound>();
      });
  std::vector<Walker> walkers;
  for (std::size_t i = 0; i < 8; ++i) {
    // Takes every second spawn, 0 to 14, so the level needs at least 15 of them.
    const SceneObject& spawn = *level.spawns[i * 2].object;
    SceneObject& avatar = *Rooms::Instantiate("Player_Team_1", spawn.Position(), spawn.Rotation());
    walkers.push_back({avatar.Get<kv_PlayerMovement>()});
  }
  Input::HoldPointer(true);
  // One held key drives all eight, who differ only in where they stand and how they turn.
  Input::FeedKey(Key::W, true);
  // About 3000 frames. It ends at the first failure, or a stuck walker would report again on every
  // frame.
  for (float time = 0; time < 60 && !HasFailure(); time += 0.02f) {
    PlayFrame();
    for (Walker& walker : walkers) walker.Look(0.02f);
  }
  EXPECT_GE(heard.size(), 4u);
  // Each ground may have just one kind of sound, named like its tag in lower case. A step over no
  // ground is filed under "nothing" and so fails here too, unless its clip has that name.
  for (const auto& [ground, sounds] : heard) EXPECT_EQ(sounds, std::set{ground});
}
