/*
 * Moves an avatar into a zone, out of it and in again, then destroys it inside, and checks that
 * the warning disappears and the count starts afresh each time.
 */
#include "game/match/arena/death_zones.h"

#include "engine/physics/character_mover.h"
#include "engine/scene/find.h"
#include "engine/ui/text.h"
#include "game/match/player/player_damage_manager.h"
#include "tests/support/world_test.h"

namespace {

using DeathZonesTest = WorldTest;

TEST_F(DeathZonesTest, ADeathZoneOnlyCountsDownWhileThePlayerIsInside) {
  SceneObject& place = Create("zone");
  place.Add<BoxCollider>().size = Vec3(4);
  auto& zone = place.Add<kv_DeathZone>();
  zone.KillZoneUI = &Create("warning");
  Text& warning = zone.KillZoneUI->Add<Text>();
  zone.KillZoneUI->SetActive(false);

  const auto enter = [] {
    SceneObject& avatar = Create("avatar");
    avatar.tag = "Player";
    avatar.Add<CharacterMover>();
    avatar.Add<kv_PlayerDamageManager>();
    // The avatar is returned as a Ref since it is destroyed before the test ends.
    return Ref<SceneObject>(&avatar);
  };
  auto avatar = enter();
  // Two whole seconds of the five have passed after 2.5 s, so the text shows 3. The same number on
  // the second visit proves that the count didn't continue.
  Play(2.5f);
  EXPECT_TRUE(warning.text.ends_with(">3</size>s</color>")) << warning.text;
  avatar->SetPosition({50, 0, 0});
  Play(0.1f);
  EXPECT_FALSE(zone.KillZoneUI->ActiveSelf());

  avatar->SetPosition({0, 0, 0});
  Play(2.5f);
  EXPECT_TRUE(warning.text.ends_with(">3</size>s</color>")) << warning.text;
  Destroy(avatar.Get());  // the player dies of something else
  Play(1.1f);
  EXPECT_FALSE(zone.KillZoneUI->ActiveSelf());
  EXPECT_EQ(zone.TimeToDeat, 5);
}

}
