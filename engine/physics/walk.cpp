#include "engine/physics/walk.h"

namespace {

constexpr float kSkin = 1e-3f;    // metres that it keeps from what it stands on or leans at
constexpr float kStride = 0.15f;  // metres: longer moves are made in strides, so all frame rates walk alike
constexpr int kMostStrides = 200;
constexpr int kWalls = 4;       // touched in one stride
constexpr int kPushes = 12;     // steps in which it leaves what it overlaps
constexpr float kCore = 0.01f;  // metres: how thick its core is, which passes no wall
constexpr float kLedge = 0.1f;  // how upright a surface must be to stop a fall
constexpr float kRoof = -0.5f;  // how much a surface must look down to be one
constexpr float kStep = 0.02f;  // metres that ground may drop below a standing one that isn't asked downwards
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

// Nobody is pressed into the ground on which he stands. He walks out from under a roof that is too low.
Vec3 Walk::WayOut(Vec3 normal) const {
  if (!standing_ || normal.y >= 0) return normal;
  return normal.y < kRoof ? Vec3{0} : Normalize(Flat(normal));
}

// Pushed out of one thing after the other until it is free. It never changes to the other side of a wall: its
// core may not pass one. Somebody who came to life at the same place is no wall.
void Walk::LeaveOverlaps() {
  // The ground under a standing one is left by standing on it.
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

// Slides along walls. A standing one passes over what it can step on; FollowGround() then lifts it.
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
    if (glm::dot(way, wanted) <= 0) return;  // it would go back and forth in a corner
    for (int j = 0; j < i; ++j) {
      if (glm::dot(way, walls[j]) < 0) return;  // a corner
    }
  }
}

// Draws in the feet and lets them down again.
Walk::Ground Walk::FollowGround(float below) {
  const Vec3 feet = feet_ + offset_ + Vec3{0, lift_, 0};
  const auto ground = FirstTouch({feet, feet}, kDown, lift_ + below + kSkin,
                                 [&](const Touch& one) { return Steppable(one); });
  if (!ground) {  // what is too steep to be climbed still carries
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
  standing_ = depth > kSkin && start - offset_.y < kSkin;  // walls hold it
}

bool Walk::Steppable(const Touch& touch) const {
  if (Walkable(touch.hit.normal)) return true;
  const float sole = feet_.y + offset_.y - radius_;
  return touch.hit.point.y <= sole + step_ + kSkin && Walkable(GroundNormal(*touch.shape, touch.hit));
}
