#include "game/match/player/kill_cam.h"

#include "engine/physics/casts.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "game/match/event_handler.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_movement.h"
#include "game/match/player/spectator.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/round_time.h"
#include "game/match/rules/utility_helper.h"
#include "services/rooms/client.h"

namespace {

constexpr float kLookAroundEach = 0.5f;  // seconds between two updates of OtherList
constexpr float kGlide = 0.5f;           // seconds for moving to another view
constexpr float kBodyStays = 1.35f;      // seconds until a body has burnt away
constexpr float kKeenness = 12;          // how fast the camera follows, per second
constexpr float kPatience = 0.4f;        // seconds for which it looks for a way around a wall before it jumps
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

bool IsAlive(const SceneObject& avatar) {
  const auto* health = avatar.Get<kv_PlayerDamageManager>();
  return !health || !health->IsDead();
}

}

void kv_KillCam::WhenCreated() {
  if (const auto* match = kv_UtilityHelper::GetGameManager()) roomMenu = match->Get<kv_RoomMenu>();
  isGV = roomMenu && roomMenu->GetGameMode() == GameMode::GV;
}

// By now, the ragdoll contains the body.
void kv_KillCam::WhenEnabled() {
  const SceneObject* const ragdoll = Owner().Parent();
  body_ = ragdoll ? ragdoll->GetBelow<RigidBody>() : nullptr;
  bodyPlace_ = Owner().Position() - kUp;
  StepBackFromBody();
  diedAt_ = bodySince_ = Time::Now();
  RiseFromHead();
  // Against monsters, players watch until the end of the match, but the ragdoll is destroyed earlier.
  if (isGV) Owner().SetParent(nullptr);

  if (!spectator && roomMenu) spectator = roomMenu->Spectator;
  if (spectator) spectator->View().OnBtnSwitchClickEvent.Hear(this, &kv_KillCam::FollowNext);
  kv_EventHandler::OnRoundEnd.Hear(this, &kv_KillCam::End);
  StartTimer("LookAround", kLookAroundEach, kLookAroundEach, &kv_KillCam::LookAround);
}

// Players who aren't in play see the arena from above.
void kv_KillCam::WhenDisabled() {
  StopTimer("LookAround");
  if (spectator) spectator->Hide();
  if (auto* const camera = Get<Camera>()) camera->SetEnabled(false);
  const auto match = roomMenu ? roomMenu->GameManager() : nullptr;
  const bool isInPlay = match && match->OurPlayer && IsAlive(*match->OurPlayer);
  if (match && !isInPlay) match->RoomCameraActivated(true);
}

void kv_KillCam::ShowOverview() {
  auto& camera = *Get<Camera>();
  if (!roomMenu || !camera.Enabled()) return;
  camera.SetEnabled(false);
  roomMenu->GameManager()->RoomCameraActivated(true);
}

void kv_KillCam::End() {
  Destroy(&Owner());
}

// --- choosing who to watch ---

void kv_KillCam::Send_Target(const std::string& t_target, float t_time, const std::string& weapon,
                             int weaponRarity, int weaponLevel, std::int64_t killerRating, int killerLevel,
                             const std::string& killSign, const std::string& killSignColor,
                             const std::string& avatarUrl) {
  Follow = Killer = t_target;
  Weapon = weapon;
  RenewList();
  if (isGV && OtherList.empty() && roomMenu->RoundTime()) {
    StopTimer("LookAround");
    ShowOverview();  // or this camera would flash up for a single frame
    return roomMenu->RoundTime()->FinishRoundNow();
  }
  const auto killer = std::ranges::find(OtherList, Killer, [](const auto& other) { return other->name; });
  if (killer != OtherList.end()) {
    CurrentOther = static_cast<int>(killer - OtherList.begin());
    watched_ = *killer;
  } else if (CurrentOther < std::ssize(OtherList)) {
    Follow = OtherList[CurrentOther]->name;
    if (isGV) watched_ = OtherList[CurrentOther];
  }
  if (!spectator) return;
  if (isGV) {
    spectator->ShowSwitchButton(OtherList.size() > 1);
    spectator->Show(t_time, false);
    spectator->ChangeFollowInfo(Follow);
  } else {
    spectator->Show(Killer, Weapon, weaponRarity, weaponLevel, t_time, killerRating, killerLevel, killSign,
                    killSignColor, avatarUrl);
  }
}

// Monsters can't be watched.
void kv_KillCam::RenewList() {
  OtherList.clear();
  for (const char* tag : {"AI", "Enemy"}) {
    if (isGV && tag == std::string_view("AI")) continue;
    for (SceneObject* const other : FindAllByTag(tag)) {
      if (IsAlive(*other)) OtherList.emplace_back(other);
    }
  }
}

void kv_KillCam::LookAround() {
  RenewList();
  if (!isGV) return;
  if (!Rooms::InRoom()) return End();
  if (OtherList.empty()) {
    StopTimer("LookAround");
    if (roomMenu->RoundTime()) roomMenu->RoundTime()->FinishRoundNow();
    return;
  }
  if (spectator) spectator->ShowSwitchButton(OtherList.size() > 1);
  const auto same = std::ranges::find(OtherList, watched_);
  if (same == OtherList.end()) return Watch(CurrentOther);
  CurrentOther = static_cast<int>(same - OtherList.begin());
}

void kv_KillCam::FollowNext() {
  RenewList();
  if (isGV && !OtherList.empty()) Watch(CurrentOther + 1);
}

void kv_KillCam::Watch(int index) {
  CurrentOther = index % static_cast<int>(OtherList.size());
  watched_ = OtherList[CurrentOther];
  Follow = watched_->name;
  if (spectator) spectator->ChangeFollowInfo(Follow);
}

// --- moving the camera ---

Ref<SceneObject> kv_KillCam::Subject() const {
  const bool isWithBody = Time::Now() - diedAt_ < kBodyStays;
  return isWithBody || !watched_ || !IsAlive(*watched_) ? nullptr : watched_;
}

kv_KillCam::Eye kv_KillCam::Now() const {
  return {Owner().Position(), Owner().Rotation(), Get<Camera>()->fieldOfView};
}

// If the body has fallen against a wall, the camera moves to a side with more room.
kv_KillCam::Eye kv_KillCam::EyeOverBody() {
  if (body_) bodyPlace_ = Physics::DrawnPosition(*body_);
  const Vec3 back = WayFromBody(back_);
  if (std::exchange(back_, back) != back) StartGlide();
  head_ = bodyPlace_ + kUp * kBodyHead;
  const Vec3 place = InSight(head_, bodyPlace_ + back_);
  return {place, LookRotation(bodyPlace_ - place)};
}

kv_KillCam::Eye kv_KillCam::EyeBehind(const SceneObject& other) {
  heading_ = RotateTowards(heading_, HeadingOf(other), kTurn * Time::FrameTime());
  const Vec3 pivot = other.Position();
  head_ = pivot + kUp * kHead;
  const Vec3 way = InSight(head_, pivot + heading_ * kBehind) - head_;
  reach_ = std::min(Length(way), reach_ + kStepBack * Time::FrameTime());
  const Vec3 place = head_ + ClampLength(way, reach_);
  return {place, LookRotation(pivot + heading_ * kPastShoulder - place)};
}

void kv_KillCam::StepBackFromBody() {
  back_ = WayFromBody(Normalize(kUp - ProjectOnPlane(Owner().Forward(), kUp)) * kFromBody);
}

// Returns `back` if the camera has enough room there, else the first direction with clearly more. Places that
// the camera can't reach don't count.
Vec3 kv_KillCam::WayFromBody(Vec3 back) const {
  const auto room = [&](Vec3 way) {
    const Vec3 place = InSight(bodyPlace_ + kUp * kBodyHead, bodyPlace_ + way);
    return IsWayFree(Owner().Position(), place) ? Distance(bodyPlace_, place) : 0;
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

// The ragdoll has a head. Start above it, so that the camera isn't inside, not even in this frame. If the
// roof is too low for that, start where the body can be seen: further down, since the roof would otherwise
// push the camera into it.
void kv_KillCam::RiseFromHead() {
  Eye start = Now();
  const Vec3 eyes = start.place;
  start.place = InSight(eyes, eyes + kUp * kOverHead);
  if (start.place.y - eyes.y < kLeastOverHead) {
    const Vec3 aside = Normalize(ProjectOnPlane(back_, kUp)) * kFromBody;
    back_ = WayFromBody(aside + kUp * kBelowRoofs);
    start = EyeOverBody();
  }
  JumpTo(start);
  StartGlide();
}

// If the watched player dies, the camera shows their body. The dead player's own has burnt away by then.
// After that, there is only bare ground left to see, so show the arena instead; but against monsters,
// LookAround() soon finds another survivor.
void kv_KillCam::AfterFrame() {
  const Ref<SceneObject> subject = Subject();
  if (std::exchange(subject_, subject) != subject) {
    StartGlide();
    if (subject) {
      heading_ = HeadingOf(*subject);
      reach_ = Length(kBehind);
      body_ = subject->GetBelow<RigidBody>();
    } else {
      StepBackFromBody();
      bodySince_ = Time::Now();
    }
  }
  if (!subject && !isGV && Time::Now() - bodySince_ > kBodyStays) return ShowOverview();
  if (subject) bodyPlace_ = subject->Position();
  GlideTo(subject ? EyeBehind(*subject) : EyeOverBody());
}

void kv_KillCam::StartGlide() {
  glideFrom_ = aim_;
  glideStart_ = Time::Now();
}

// Moves aim_ to the new view, or jumps if a wall is in the way. The camera itself follows a moment later,
// which keeps its movement even if the view changes again on the way.
void kv_KillCam::GlideTo(const Eye& eye) {
  const float share = static_cast<float>(Time::Now() - glideStart_) / kGlide;
  const bool glides = share < 1;
  if (glides && !IsWayFree(glideFrom_.place, eye.place)) {
    glideStart_ -= kGlide;
    return JumpTo(eye);
  }
  aim_ = glides ? Between(glideFrom_, eye, SmoothStep(0, 1, share)) : eye;
  FollowTo(aim_);
}

// Players must not see the inside of walls. If there is one on the way, the camera moves towards the player,
// who has usually just walked around it, until the way is free.
void kv_KillCam::FollowTo(Eye eye) {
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

void kv_KillCam::JumpTo(const Eye& eye) {
  aim_ = eye;
  next_ = eye.place;
  wayWasFreeAt_ = Time::Now();
  Show(eye);
}

kv_KillCam::Eye kv_KillCam::Between(const Eye& from, const Eye& to, float share) {
  return {Lerp(from.place, to.place, share), Slerp(from.turn, to.turn, share),
          Lerp(from.width, to.width, share)};
}

void kv_KillCam::Show(const Eye& eye) {
  Owner().SetPose(eye.place, eye.turn);
  Get<Camera>()->fieldOfView = eye.width;
}
