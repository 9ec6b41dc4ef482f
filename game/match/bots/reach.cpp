#include "game/match/bots/reach.h"

#include "engine/navigation/nav_mesh.h"
#include "engine/physics/casts.h"
#include "engine/physics/character_mover.h"
#include "game/match/player/player_movement.h"

namespace {

constexpr float kFeet = kv_PlayerMovement::kRootHeight;
// Metres between the roots of monster and player; at 2, a strike may just miss.
constexpr float kClaws = 1.98f;

// Returns where the avatar stands, or would land if monsters hadn't pushed it up. Players can stand on the
// very edge of a wall, so this looks below their whole body, not just below its middle.
Vec3 GroundBelow(const SceneObject& avatar, float radius) {
  CastFilter level;
  level.layers = LayerBit(Physics::Layer("Default"));
  const auto ground = Physics::Sphere(avatar.Position(), radius, -kUp, kFeet + kClaws - radius, level);
  return avatar.Position() - kUp * std::max(ground ? ground->distance + radius : 0, kFeet);
}

}

// Prefers the ground. Otherwise, monsters would leave a player whom they have pushed up, to reach a roof that
// is nearer to the player's feet. But somebody who hangs from that roof, or climbs to it, can't be hit from
// below.
Vec3 GoalAt(const SceneObject& avatar) {
  constexpr float kBody = 0.38f;  // metres; slightly less than the radius, because walls may touch the avatar
  const Vec3 feet = avatar.Position() - kUp * kFeet, ground = GroundBelow(avatar, kBody);
  const auto canHitFrom = [&](Vec3 goal) {
    const auto place = NearestOnMesh(goal, kClaws);
    return place && Distance(place->position, feet) < kClaws;
  };
  return ground == feet || canHitFrom(ground) || !canHitFrom(feet) ? ground : feet;
}

// A player pushed up onto the bodies of monsters is still in reach, so this measures from the ground below
// them. A boss's head is too high to count: players could ride there safely. The top of a wall that the
// player hangs from is above their feet, so it doesn't count as ground.
bool IsOutOfReach(const SceneObject& avatar) {
  return NavMesh::Current() &&
         !NearestOnMesh(GroundBelow(avatar, avatar.Get<CharacterMover>()->radius), kClaws);
}
