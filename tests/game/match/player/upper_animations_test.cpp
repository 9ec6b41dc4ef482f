/*
 * Checks which clip the upper body plays for a weapon type and state. Each case sets the state,
 * then calls ChangeType and plays one frame, after which the expected clip must run.
 */
#include "game/match/player/upper_animations.h"

#include "engine/animation/clip_player.h"
#include "engine/scene/find.h"
#include "tests/support/world_test.h"

using Type = kv_Gun::weaponType;

using UpperAnimationsTest = WorldTest;

// The launcher uses the knife's clips for firing and reloading, and a pistol without a state gets
// its standing clip.
TEST_F(UpperAnimationsTest, MatchTheWeaponsState) {
  struct Case {
    Type type;
    const char *state, *clip;
  };
  const std::vector<Case> cases{{Type::Machinegun, "Idle", "Idle"},
                                {Type::Machinegun, "Firing", "StandingFire"},
                                {Type::Pistol, "Firing", "StandingPistolFire"},
                                {Type::Launcher, "Firing", "KnifeFire"},
                                {Type::Sniper, "Reloading", "StandingReloadM4"},
                                {Type::Launcher, "Reloading", "KnifeIdle"},
                                {Type::Launcher, "Running", "Standing"},
                                {Type::Pistol, "Aimed", "StandingAim"},
                                {Type::Pistol, "", "StandingPistol"},
                                {Type::Knife, "Firing", "KnifeFire"}};
  SceneObject& figure = Create("Figure");
  const auto& clips = figure.Add<ClipPlayer>();
  auto& moves = figure.Add<kv_UpperAnimations>();
  for (const Case& one : cases) {
    moves.m_state = one.state;
    moves.ChangeType(static_cast<int>(one.type));
    PlayFrame();
    EXPECT_EQ(clips.Playing(), one.clip) << one.state;
  }
  // The last case left the knife striking. ChangeType isn't called again, so the new state has to
  // wait: after 0.3 s the strike still plays, and after 0.6 s it has given way.
  moves.m_state = "Running";  // only after the strike
  Play(0.3f);
  EXPECT_EQ(clips.Playing(), "KnifeFire");
  Play(0.3f);
  EXPECT_EQ(clips.Playing(), "Standing");
}
