#include "content/levels/one_way_shots.h"

#include "engine/physics/casts.h"
#include "engine/physics/surface_collider.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"

namespace {

constexpr float kStep = 0.25f;   // distance between examined places, in metres like all of the following
constexpr float kRadius = 0.4f;  // of a player
constexpr float kTouching = 0.02f;
constexpr float kChest = 0.35f;  // below the eyes
constexpr float kHalfHead = 0.12f, kHalfChest = 0.2f;
constexpr float kEnemy = 4;  // distance of the player who shoots back
constexpr int kWays = 16;    // directions in which enemies are tried
constexpr int kFewest = 4;   // a place is reported if at least this many are safe. Next to a bar, some are

struct Posture {
  float height, eyes;  // above the feet
};
constexpr Posture kStanding{1.8f, 1.6f}, kCrouching{1.4f, 1.2f};

// What stops players, including the invisible border of the level.
CastFilter Bodies() {
  return {.layers = kCastLayers | LayerBit(Physics::Layer("NoChasePoints")), .surfaces = false};
}

bool HasRoom(Vec3 feet, float height) {
  static std::vector<Ref<Collider>> touched;
  const float lowest = kRadius + kTouching, highest = height - kRadius;
  for (const float share : {0.0f, 0.5f, 1.0f}) {
    Physics::Overlap(feet + kUp * Lerp(lowest, highest, share), kRadius - kTouching, touched, Bodies());
    if (std::ranges::any_of(touched, [](const auto& one) { return !one->castsOnly; })) return false;
  }
  return true;
}

bool Reaches(Vec3 from, Vec3 to) {
  return !Physics::Ray(from, to - from, Distance(from, to));
}

// Tries the near side of the head and chest: they stick out of thin things such as glass.
bool CanHitWithoutBeingHit(Vec3 eyes, Vec3 way) {
  const Vec3 enemy = eyes + way * kEnemy, side = glm::cross(kUp, way);
  if (!Reaches(eyes, enemy)) return false;
  const Vec3 head = eyes + way * kHalfHead, chest = head - kUp * kChest;
  const std::array targets{head, head + side * kHalfHead, head - side * kHalfHead, chest + side * kHalfChest,
                           chest - side * kHalfChest};
  return std::ranges::none_of(targets, [&](Vec3 target) { return Reaches(enemy, target); });
}

bool IsSafe(Vec3 eyes) {
  int safe = 0;
  for (int i = 0; i < kWays; ++i)
    safe += CanHitWithoutBeingHit(eyes, Euler(0, 360.0f * static_cast<float>(i) / kWays, 0) * kForward);
  return safe >= kFewest;
}

// Adds the places on the way down from `top` where a player's eyes would be within the bounds.
void FindBelow(Vec3 top, const Bounds& bounds, std::vector<Vec3>& found) {
  static std::vector<CastHit> grounds;
  Physics::AllOnSphere(top, kRadius, -kUp, top.y - bounds.Min().y + kStanding.eyes, grounds, Bodies());
  for (const CastHit& ground : grounds) {
    if (ground.distance <= 0 || ground.collider->castsOnly) continue;
    const Vec3 feet = top - kUp * (ground.distance + kRadius);
    for (const Posture& posture : {kStanding, kCrouching}) {
      const Vec3 eyes = feet + kUp * posture.eyes;
      const bool isWithin = eyes.y > bounds.Min().y && eyes.y < bounds.Max().y;
      if (!isWithin || !HasRoom(feet, posture.height) || !IsSafe(eyes)) continue;
      found.push_back(feet);
      break;
    }
  }
}

}

std::vector<Vec3> PlacesWithOneWayShots() {
  std::vector<Vec3> found;
  for (const SurfaceCollider* prop : FindAll<SurfaceCollider>()) {
    const Bounds bounds = prop->Get<MeshRenderer>()->WorldBounds();
    for (float x = bounds.Min().x + kStep / 2; x < bounds.Max().x; x += kStep) {
      for (float z = bounds.Min().z + kStep / 2; z < bounds.Max().z; z += kStep)
        FindBelow({x, bounds.Max().y, z}, bounds, found);
    }
  }
  return found;
}
