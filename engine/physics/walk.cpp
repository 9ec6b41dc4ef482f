#include "engine/physics/walk.h"

namespace {

constexpr float kSkin = 1e-3f;  // metres that it keeps away from the ground and from walls
// Metres; longer moves are split, so that the result doesn't depend on the frame rate.
constexpr float kStride = 0.15f;
constexpr int kMostStrides = 200;
constexpr int kWalls = 4;       // how many it can touch in one stride
constexpr int kPushes = 12;     // attempts to leave overlaps
constexpr float kCore = 0.01f;  // metres; thickness of its core, which never passes through walls
constexpr float kLedge = 0.1f;  // how far up a surface must face to stop a fall
constexpr float kRoof = -0.5f;  // a surface that faces down at least this much is a roof
// Metres. While the capsule stands and isn't moved downwards, it only follows ground that drops by less than
// this.
constexpr float kStep = 0.02f;
constexpr Vec3 kDown{0, -1, 0};

Vec3 Flat(Vec3 v) {
  return {v.x, 0, v.z};
}

const auto kAnything = [](const auto&) { return true; };

}

Walk::Walk(const WorldShape& capsule, const Limits& limits, const Obstacles& around, bool standing)
    : around_(around),
      radius_(capsule.radius),
      step_(limits.step),
      leastUpright_(std::cos(glm::radians(limits.slope)) - 1e-4f),
      feet_(capsule.centre - Vec3{0, capsule.half.y, 0}),
      head_(capsule.centre + Vec3{0, capsule.half.y, 0}),
      lift_(std::min(limits.step, 2 * capsule.half.y)),
      standing_(standing) {}

template <class Counts>
std::optional<Walk::Touch> Walk::FirstTouch(const Segment& line, Vec3 direction, float length,
                                            Counts&& counts) const {
  std::optional<Touch> first;
  for (const auto& [shape, isWall] : around_) {
    const auto hit = Sweep(*shape, line, radius_, direction, first ? first->hit.distance : length);
    if (hit && counts(Touch{*hit, shape})) first = Touch{*hit, shape};
  }
  return first;
}

// Returns the direction in which to leave an overlap. A standing capsule isn't pushed down into the ground.
// If a roof is too low, it isn't pushed at all: the player can walk out from under the roof.
Vec3 Walk::WayOut(Vec3 normal) const {
  if (!standing_ || normal.y >= 0) return normal;
  return normal.y < kRoof ? Vec3{0} : Normalize(Flat(normal));
}

// Pushes the capsule out of everything that it overlaps. Its core mustn't pass through a wall, so that it
// never gets to the other side. Colliders of bodies aren't walls, such as a player who has spawned at the
// same place.
void Walk::LeaveOverlaps() {
  // While the capsule stands, this leaves out its feet, because FollowGround() raises it out of the ground.
  const Segment start = Here(standing_ ? lift_ : 0);
  Vec3 push{0};
  for (int i = 0; i < kPushes; ++i) {
    bool free = true;
    for (const auto& [shape, isWall] : around_) {
      const Gap gap = GapBetween(*shape, start.Moved(push));
      const Vec3 way = WayOut(gap.normal);
      if (gap.distance >= radius_ - kSkin / 2 || way == Vec3{0}) continue;
      push += way * (radius_ + kSkin / 2 - gap.distance);
      free = false;
    }
    if (free) break;
  }
  const float length = Length(push);
  if (length == 0) return;
  for (const auto& [shape, isWall] : around_) {
    if (isWall && Sweep(*shape, start, kCore, push / length, length)) return;
  }
  offset_ += push;
}

void Walk::Advance(Vec3 displacement) {
  const float wanted = std::ceil(Length(Flat(displacement)) / kStride);
  const int strides = static_cast<int>(glm::clamp(wanted, 1.0f, static_cast<float>(kMostStrides)));
  for (int i = 0; i < strides; ++i) Stride(displacement / static_cast<float>(strides));
  if (standing_) achieved_.y = 0;
}

void Walk::Stride(Vec3 displacement) {
  if (displacement.y > 0) {
    standing_ = false;
    Rise(displacement.y);
  }
  const Vec3 before = offset_, achievedBefore = achieved_;
  GoAlong(Flat(displacement));
  if (standing_) {
    switch (FollowGround(displacement.y < 0 ? step_ : kStep)) {
      case Ground::Found:
        return;
      case Ground::NoHeadRoom:
        offset_ = before, achieved_ = achievedBefore;
        return;
      case Ground::None:
        standing_ = false;
    }
  }
  if (displacement.y < 0) Fall(-displacement.y);
}

void Walk::Rise(float height) {
  const auto touch = FirstTouch(Here(), kUp, height + kSkin, kAnything);
  const float free = touch ? std::max(0.0f, touch->hit.distance - kSkin) : height;
  offset_.y += free;
  achieved_.y += free;
}

// Slides along walls. While it stands, it passes over anything low enough to step onto; FollowGround() then
// raises it.
void Walk::GoAlong(Vec3 way) {
  const Vec3 wanted = way;
  std::array<Vec3, kWalls> walls;
  for (int i = 0; i < kWalls; ++i) {
    const float length = Length(way);
    if (length < 1e-6f) return;
    const Vec3 direction = way / length;
    const auto touch = FirstTouch(Here(), direction, length + kSkin,
                                  [&](const Touch& one) { return !standing_ || !Steppable(one); });
    const float free = touch ? glm::clamp(touch->hit.distance - kSkin, 0.0f, length) : length;
    offset_ += direction * free;
    achieved_ += direction * free;
    if (!touch) return;
    walls[i] = Normalize(Flat(touch->hit.normal));
    way -= direction * free;
    way -= walls[i] * std::min(0.0f, glm::dot(way, walls[i]));
    if (glm::dot(way, wanted) <= 0) return;  // otherwise it would move back and forth in a corner
    for (int j = 0; j < i; ++j) {
      if (glm::dot(way, walls[j]) < 0) return;  // a corner
    }
  }
}

// Pulls in the feet and lowers them onto the ground again.
Walk::Ground Walk::FollowGround(float below) {
  const Vec3 feet = feet_ + offset_ + Vec3{0, lift_, 0};
  const auto ground = FirstTouch({feet, feet}, kDown, lift_ + below + kSkin,
                                 [&](const Touch& one) { return Steppable(one); });
  if (!ground) {  // ground that is too steep to climb still carries it
    return FirstTouch(Here(), kDown, kStep, kAnything) ? Ground::Found : Ground::None;
  }
  const float rise = lift_ - ground->hit.distance + kSkin;
  if (rise > kSkin && FirstTouch({head_ + offset_, head_ + offset_}, kUp, rise, kAnything)) {
    return Ground::NoHeadRoom;
  }
  offset_.y += rise;
  return Ground::Found;
}

void Walk::Fall(float depth) {
  const float start = offset_.y;
  Vec3 way = kDown * depth;
  for (int i = 0; i < kWalls; ++i) {
    const float length = Length(way);
    if (length < 1e-6f) break;
    const Vec3 direction = way / length;
    const auto touch = FirstTouch(Here(), direction, length + kSkin, kAnything);
    const float free = touch ? glm::clamp(touch->hit.distance - kSkin, 0.0f, length) : length;
    offset_ += direction * free;
    achieved_.y += direction.y * free;
    if (!touch) return;
    const Vec3 normal = touch->hit.normal;
    if (normal.y > kLedge) {
      standing_ = true;
      return;
    }
    way -= direction * free;
    way -= normal * glm::dot(way, normal);
  }
  standing_ = depth > kSkin && start - offset_.y < kSkin;  // it is stuck between walls
}

bool Walk::Steppable(const Touch& touch) const {
  if (Walkable(touch.hit.normal)) return true;
  const float sole = feet_.y + offset_.y - radius_;
  return touch.hit.point.y <= sole + step_ + kSkin && Walkable(GroundNormal(*touch.shape, touch.hit));
}
