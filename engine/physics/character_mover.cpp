#include "engine/physics/character_mover.h"

#include "engine/base/log.h"
#include "engine/physics/collider_space.h"
#include "engine/physics/physics.h"
#include "engine/physics/walk.h"
#include "engine/time/time.h"

namespace {

// Slightly reduces the velocity that is reported. If code asks for exactly 10, rounding must never result in
// more than 10.
constexpr float kShortfall = 0.9999f;
constexpr float kReserve = 0.5f;  // metres around its path to search for obstacles

// Returns the colliders that may block it, except those below its own object, such as an avatar's hit boxes.
const Walk::Obstacles& Around(const CharacterMover& mover, const WorldShape& capsule, Vec3 displacement) {
  static Walk::Obstacles around;
  around.clear();
  ColliderSpace& space = ColliderSpace::Shared();
  space.Refresh();
  const Vec3 half = capsule.HalfBounds() + glm::abs(displacement) * 0.5f + mover.stepHeight + kReserve;
  space.In(capsule.centre + displacement * 0.5f, half, &mover.Owner(),
           [&](const ColliderSpace::Entry& entry) {
             if (entry.object->IsBelow(mover.Owner()) || !ColliderSpace::MayBlock(mover, *entry.collider))
               return;
             around.push_back({&entry.shape, !entry.body});
           });
  return around;
}

}

bool CharacterMover::Move(Vec3 displacement) {
  const float seconds = Time::FrameTime();
  if (!ActiveAndEnabled() || seconds <= 0) return grounded_;
  if (!IsFinite(displacement)) {
    Log::Warning(Description() + " was asked to move by a distance that isn't finite");
    return grounded_;
  }
  const WorldShape capsule = Shape();
  Walk walk(capsule, {slopeLimit, stepHeight}, Around(*this, capsule, displacement), grounded_);
  walk.LeaveOverlaps();
  walk.Advance(displacement);
  if (walk.Offset() != Vec3{0}) Owner().SetPosition(Owner().Position() + walk.Offset());
  velocity_ = walk.Achieved() * (kShortfall / seconds);
  return grounded_ = walk.Standing();
}

void CharacterMover::SimpleMove(Vec3 velocity) {
  const float seconds = Time::FrameTime();
  fallSpeed_ = (grounded_ ? 0 : fallSpeed_) - Physics::Gravity().y * seconds;
  Move(Vec3{velocity.x, -fallSpeed_, velocity.z} * seconds);
}

Vec3 CharacterMover::Sizes() const {
  return {height, radius, 0};
}

WorldShape CharacterMover::Shape() const {
  return {Owner().ToWorld(centre), glm::mat3{1}, {0, std::max(0.0f, height * 0.5f - radius), 0}, radius};
}
