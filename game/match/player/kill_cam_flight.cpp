#include "game/match/player/kill_cam_flight.h"

#include "engine/physics/casts.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/picture/camera.h"
#include "engine/time/time.h"
#include "game/match/player/player_movement.h"

namespace {

constexpr float kGlide = 0.5f;     // seconds for moving to another view
constexpr float kKeenness = 12;    // how fast the camera follows, per second
constexpr float kPatience = 0.4f;  // seconds for which it looks for a way around a wall before it jumps
constexpr float kTurn = 60;  // degrees per second; limits turns, because players turn quickly in a fight
// Metres per second. After a wall has pushed the camera towards the player, it moves back slowly, because the
// next wall is often near.
constexpr float kStepBack = 3;

// The following values are in metres.
constexpr float kPivot = kv_PlayerMovement::kRootHeight;
constexpr float kFromBody = 3;
constexpr float kEnoughRoom = 1.5f;   // if walls leave less to the camera, it looks for a better side
constexpr float kClearlyMore = 0.5f;  // the room that such a side must have in addition
// Position of the camera relative to the player being watched.
constexpr Vec3 kBehind{0.45f, 2.15f - kPivot, -3.1f};
constexpr Vec3 kPastShoulder{0, 0.55f - kPivot, 6};  // the point that it looks at
constexpr float kHead = 1.7f - kPivot;
constexpr float kBodyHead = 0.3f;       // height above the body of the point that must stay visible
constexpr float kOverHead = 0.5f;       // height above the dead player's eyes at which the camera starts
constexpr float kLeastOverHead = 0.3f;  // below this height, it would be inside the head
constexpr float kBelowRoofs = 0.8f;     // height of the camera above the body if the roof is low
constexpr float kFromWalls = 0.2f;
constexpr float kPastWalls = 0.1f;  // the same, while the camera moves to another view

// Returns `place`, or the last point on the way there from which the head is visible.
Vec3 InSight(Vec3 head, Vec3 place, float fromWalls = kFromWalls) {
  const Vec3 way = place - head;
  CastFilter level;
  level.layers = LayerBit(Physics::Layer("Default"));
  const auto wall = Physics::Sphere(head, fromWalls, way, Length(way), level);
  const float distance = wall ? wall->distance : Length(way);
  // The sphere doesn't detect a wall that it touches at its start, for example when a player leans against
  // one. So check with a ray, too.
  const auto behind = Physics::Ray(head, way, distance, level);
  return head + Normalize(way) * (behind ? std::max(behind->distance - fromWalls, 0.0f) : distance);
}

bool IsWayFree(Vec3 from, Vec3 to) {
  return Distance(InSight(to, from, kPastWalls), from) < kPastWalls;
}

Quat HeadingOf(const SceneObject& avatar) {
  return LookRotation(ProjectOnPlane(avatar.Forward(), kUp));
}

}

// The ragdoll has a head. Start above it, so that the camera isn't inside, not even in this frame. If the
// roof is too low for that, start where the body can be seen: further down, since the roof would otherwise
// push the camera into it.
void KillCamFlight::RiseFrom(RigidBody* body) {
  Eye start = Now();
  const Vec3 eyes = start.place;
  body_ = body;
  bodySince_ = Time::Now();
  bodyPlace_ = eyes - kUp;
  StepBackFromBody();
  start.place = InSight(eyes, eyes + kUp * kOverHead);
  if (start.place.y - eyes.y < kLeastOverHead) {
    const Vec3 aside = Normalize(ProjectOnPlane(back_, kUp)) * kFromBody;
    back_ = WayFromBody(aside + kUp * kBelowRoofs);
    start = EyeOverBody();
  }
  JumpTo(start);
  StartGlide();
}

void KillCamFlight::Follow(SceneObject* player) {
  const Ref<SceneObject> next = player;
  if (std::exchange(player_, next) != next) {
    StartGlide();
    if (player) {
      heading_ = HeadingOf(*player);
      reach_ = Length(kBehind);
      body_ = player->GetBelow<RigidBody>();
    } else {
      StepBackFromBody();
      bodySince_ = Time::Now();
    }
  }
  if (player) bodyPlace_ = player->Position();
  GlideTo(player ? EyeBehind(*player) : EyeOverBody());
}

double KillCamFlight::SecondsOverBody() const {
  const bool isOverBody = player_ == Ref<SceneObject>();  // false if the player has just left the match
  return isOverBody ? Time::Now() - bodySince_ : 0;
}

// --- the wanted view ---

// If the body has fallen against a wall, the camera moves to a side with more room. While the body is still
// falling, the best side may change several times. So this doesn't start the glide again, which would show
// the body too late, but only leaves enough time for a smooth turn.
KillCamFlight::Eye KillCamFlight::EyeOverBody() {
  if (body_) bodyPlace_ = Physics::DrawnPosition(*body_);
  const Vec3 back = WayFromBody(back_);
  if (std::exchange(back_, back) != back) glideStart_ = std::max(glideStart_, Time::Now() - kGlide / 2);
  head_ = bodyPlace_ + kUp * kBodyHead;
  const Vec3 place = InSight(head_, bodyPlace_ + back_);
  return {place, LookRotation(bodyPlace_ - place)};
}

KillCamFlight::Eye KillCamFlight::EyeBehind(const SceneObject& player) {
  heading_ = RotateTowards(heading_, HeadingOf(player), kTurn * Time::FrameTime());
  const Vec3 pivot = player.Position();
  head_ = pivot + kUp * kHead;
  const Vec3 way = InSight(head_, pivot + heading_ * kBehind) - head_;
  reach_ = std::min(Length(way), reach_ + kStepBack * Time::FrameTime());
  const Vec3 place = head_ + ClampLength(way, reach_);
  return {place, LookRotation(pivot + heading_ * kPastShoulder - place)};
}

void KillCamFlight::StepBackFromBody() {
  back_ = WayFromBody(Normalize(kUp - ProjectOnPlane(camera_.Forward(), kUp)) * kFromBody);
}

// Returns `back` if the camera has enough room there, else the first direction with clearly more. Places that
// the camera can't reach don't count.
Vec3 KillCamFlight::WayFromBody(Vec3 back) const {
  const auto room = [&](Vec3 way) {
    const Vec3 place = InSight(bodyPlace_ + kUp * kBodyHead, bodyPlace_ + way);
    return IsWayFree(camera_.Position(), place) ? Distance(bodyPlace_, place) : 0;
  };
  Vec3 best = back;
  float longest = room(back);
  if (longest > kEnoughRoom) return back;
  for (const float turn : {60, -60, 120, -120, 180}) {
    const Vec3 way = AngleAxis(turn, kUp) * back;
    const float length = room(way);
    if (length > longest + kClearlyMore) best = way, longest = length;
  }
  return best;
}

// --- the way there ---

void KillCamFlight::StartGlide() {
  glideStart_ = Time::Now();
}

// Moves aim_ closer to the new view, so that it arrives in time even if that view changes on the way. Jumps
// if a wall is in the way. The camera itself follows a moment later, which keeps its movement smooth.
void KillCamFlight::GlideTo(const Eye& eye) {
  const auto shareAt = [&](double time) {
    return SmoothStep(0, 1, static_cast<float>(time - glideStart_) / kGlide);
  };
  const float before = shareAt(Time::Now() - Time::FrameTime()), now = shareAt(Time::Now());
  if (now < 1 && !IsWayFree(aim_.place, eye.place)) {
    glideStart_ -= kGlide;
    return JumpTo(eye);
  }
  aim_ = now < 1 ? Between(aim_, eye, (now - before) / (1 - before)) : eye;
  FollowTo(aim_);
}

// Players must not see the inside of walls. If there is one on the way, the camera moves towards the player,
// who has usually just walked around it, until the way is free.
void KillCamFlight::FollowTo(Eye eye) {
  const Eye now = Now();
  if (IsWayFree(now.place, eye.place)) {
    wayWasFreeAt_ = Time::Now();
    next_ = eye.place;
  } else if (Time::Now() - wayWasFreeAt_ > kPatience) {
    return JumpTo(eye);
  } else if (IsWayFree(now.place, head_)) {
    next_ = head_;
  }
  eye.place = next_;
  Show(Between(now, eye, 1 - std::exp(-kKeenness * Time::FrameTime())));
}

void KillCamFlight::JumpTo(const Eye& eye) {
  aim_ = eye;
  next_ = eye.place;
  wayWasFreeAt_ = Time::Now();
  Show(eye);
}

KillCamFlight::Eye KillCamFlight::Now() const {
  return {camera_.Position(), camera_.Rotation(), camera_.Get<Camera>()->fieldOfView};
}

KillCamFlight::Eye KillCamFlight::Between(const Eye& from, const Eye& to, float share) {
  return {Lerp(from.place, to.place, share), Slerp(from.turn, to.turn, share),
          Lerp(from.width, to.width, share)};
}

void KillCamFlight::Show(const Eye& eye) {
  camera_.SetPose(eye.place, eye.turn);
  camera_.Get<Camera>()->fieldOfView = eye.width;
}
