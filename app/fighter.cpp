#include "app/fighter.h"

#include "engine/base/random.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/casts.h"
#include "engine/physics/character_mover.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/player/mouse_look.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_movement.h"
#include "game/match/player/player_sync.h"
#include "game/match/rules/game_manager.h"
#include "game/match/weapons/gun.h"
#include "game/match/weapons/gun_manager.h"
#include "game/match/weapons/kits.h"
#include "services/rooms/client.h"

using Controls = CrossPlatformInputManager;

namespace {

constexpr float kSight = 40, kField = 45;  // metres; degrees to each side
constexpr float kReaction = 0.4f;          // seconds from seeing an enemy to the first shot
constexpr float kFollows = 0.3f;           // seconds until it runs after an enemy who is out of sight
constexpr float kForgets = 1.5f;           // seconds until it gives them up
constexpr float kLag = 0.1f;               // seconds by which its aim lags behind
constexpr float kAside = 0.04f;            // largest error of its aim, as a share of the distance
constexpr float kSteady = 0.5f;            // seconds until the error changes
constexpr float kBetweenBursts = 0.15f;    // seconds at the end of kSteady without shots: the gun recovers
constexpr float kFiresWithin = 6;          // degrees
constexpr float kArm = 2.5f;               // metres; the reach of the blade
constexpr float kAimsFrom = 9;             // metres; closer enemies are shot without aiming

constexpr float kNear = 6, kFar = 18;                     // metres to keep from an enemy
constexpr float kLeastOneWay = 0.6f, kMostOneWay = 1.8f;  // seconds of running to one side in a fight
constexpr float kTurn = 300;                              // degrees per second, at most
constexpr float kEase = 12;                               // per second: share of the remaining turn
constexpr float kPivot = kv_PlayerMovement::kRootHeight;

constexpr float kAhead = 3;        // metres by which the guide leads
constexpr float kHorizon = 100;    // metres; looking at a point nearby would make the view tremble
constexpr float kGuidesPace = 12;  // metres per second, faster than the avatar
constexpr float kArrived = 0.3f;   // metres
constexpr float kPatience = 1;     // seconds until the guide stops waiting and comes back
constexpr float kGoalKept = 1;     // seconds until it chooses its goal again
constexpr float kHeld = 0.5f;      // seconds stuck until it jumps; after twice as long, it also steps aside
constexpr float kHurt = 0.5f;      // of full health
constexpr float kBetweenKits = 5;  // seconds

bool IsAlive(const SceneObject& avatar) {
  const auto* health = avatar.Get<kv_PlayerDamageManager>();
  return health && !health->IsDead();
}

void SetHeld(const std::string& button, bool held) {
  held ? Controls::Touch().Press(button) : Controls::Touch().Release(button);
}

void WalkTowards(float right, float forth) {
  Controls::Touch().SetAxis("Horizontal", right);
  Controls::Touch().SetAxis("Vertical", forth);
}

void LowerGun() {
  for (const char* button : {"Attack", "Fire2", "AttackMelee"}) SetHeld(button, false);
}

void LetGo() {
  WalkTowards(0, 0);
  SetHeld("Jump", false);
  LowerGun();
}

// Reloading early wastes the bullets left in the clip.
bool IsLow(const kv_Gun& gun) {
  return 3 * gun.bulletsLeft < gun.bulletsPerClip;
}

template <class K>
const SceneObject* NearestKit(Vec3 from) {
  const auto kits = FindAll<K>();
  const auto way = [from](const K* kit) { return Distance(kit->Owner().Position(), from); };
  const auto nearest = std::ranges::min_element(kits, {}, way);
  return nearest == kits.end() ? nullptr : &(*nearest)->Owner();
}

}

Fighter::Fighter(kv_GameManager& match) : match_(&match), guide_(&Create("Guide").Add<NavAgent>()) {
  guide_->speed = guide_->acceleration = kGuidesPace;
  waits_ = kPatience;  // lets the guide start at the avatar
}

Fighter::~Fighter() {
  LetGo();
  if (guide_) Destroy(&guide_->Owner());
}

void Fighter::Play(float seconds) {
  const Camera* eyes = AppController::Instance()->PlayerCamera();
  if (!eyes || !match_->OurPlayer || !IsAlive(*match_->OurPlayer)) {
    waits_ = kPatience;  // after each respawn, too
    return LetGo();
  }
  eyes_ = &eyes->Owner();
  body_ = match_->OurPlayer;
  ChooseEnemy(seconds);
  enemy_ ? Fight(seconds) : Hunt(seconds);
  TakeCare(seconds);
}

// --- choosing an enemy ---

std::vector<SceneObject*> Fighter::Enemies() const {
  std::vector<SceneObject*> enemies;
  const auto add = [&enemies](SceneObject* avatar) {
    const auto* sync = avatar ? avatar->Get<kv_PlayerSync>() : nullptr;
    if (sync && !kv_PhotonHelper::IsOwnSide(sync->RemoteTeam) && IsAlive(*avatar)) enemies.push_back(avatar);
  };
  for (const auto& bot : match_->Bots()) add(bot.Get());
  for (const PlayerPtr& player : Rooms::Players()) {
    if (!player->isLocal) add(kv_PhotonHelper::FindPhotonPlayer(player));
  }
  return enemies;
}

SceneObject* Fighter::Nearest(bool inSight) const {
  SceneObject* nearest = nullptr;
  float distance = inSight ? kSight : kInfinity;
  for (SceneObject* enemy : Enemies()) {
    const Vec3 way = enemy->Position() - eyes_->Position();
    if (Length(way) >= distance) continue;
    if (inSight && (Angle(eyes_->Forward(), way) > kField || !Sees(*enemy))) continue;
    nearest = enemy, distance = Length(way);
  }
  return nearest;
}

bool Fighter::Sees(const SceneObject& enemy) const {
  const auto hit =
      Physics::Ray(eyes_->Position(), enemy.Position() - eyes_->Position(), kSight, {.skip = body_});
  return hit && &hit->object->Root() == &enemy;
}

SceneObject* Fighter::Attacker() {
  const auto& own = *body_->Get<kv_PlayerDamageManager>();
  if (std::exchange(health_, own.health) <= own.health) return nullptr;
  const auto enemies = Enemies();
  const auto found = std::ranges::find(enemies, own.m_LastShot, &SceneObject::name);
  return found == enemies.end() ? nullptr : *found;
}

// Keeps looking for an enemy who is out of sight for a moment. Turns to enemies who hit the avatar from
// behind.
void Fighter::ChooseEnemy(float seconds) {
  SceneObject* attacker = Attacker();
  if (enemy_ && IsAlive(*enemy_) && Sees(*enemy_)) {
    seenFor_ += seconds;
    unseenFor_ = 0;
    return;
  }
  unseenFor_ += seconds;
  SceneObject* next = Nearest(true);
  if (!next) next = attacker;
  const bool isOver = !enemy_ || !IsAlive(*enemy_) || unseenFor_ > kForgets;
  if (!next && !isOver) return;
  if (next && next != enemy_.Get()) aim_ = next->Position();
  enemy_ = next;
  seenFor_ = unseenFor_ = 0;
}

// --- actions ---

void Fighter::Fight(float seconds) {
  Random& dice = Random::Shared();
  const bool isSeen = unseenFor_ == 0;
  const float distance = Distance(eyes_->Position(), enemy_->Position());
  if (isSeen) aim_ = Lerp(aim_, enemy_->Position(), std::min(1.0f, seconds / kLag));
  if ((steady_ -= seconds) <= 0) {
    steady_ = kSteady;
    error_ = Vec3(dice.Between(-1, 1), dice.Between(-1, 1), dice.Between(-1, 1)) * kAside;
  }
  const float off = TurnTo(aim_ + error_ * distance, seconds);
  SetHeld("Fire2", isSeen && distance > kAimsFrom);
  SetHeld("Attack", isSeen && seenFor_ > kReaction && off < kFiresWithin && steady_ > kBetweenBursts);

  if ((keepsSide_ -= seconds) <= 0) {
    keepsSide_ = dice.Between(kLeastOneWay, kMostOneWay);
    side_ = -side_;
  }
  const kv_Gun* gun = Gun();
  const bool isEmpty = gun && gun->bulletsLeft == 0 && gun->NumberOfClips() == 0;
  SetHeld("AttackMelee", isEmpty && distance < kArm);
  if (unseenFor_ > kFollows || distance > kFar || isEmpty) return RunOn(seconds);
  SetHeld("Jump", false);
  Walk(eyes_->Right() * side_ - eyes_->Forward() * (distance < kNear ? 1.0f : 0.0f));
}

void Fighter::Hunt(float seconds) {
  LowerGun();
  RunOn(seconds);
  const Vec3 way = ProjectOnPlane(guide_->Owner().Position() - Feet(), kUp);
  if (Length(way) > 1) aim_ = eyes_->Position() + Normalize(way) * kHorizon;
  TurnTo({aim_.x, eyes_->Position().y, aim_.z}, seconds);  // horizontally, even while jumping
}

void Fighter::TakeCare(float seconds) {
  heals_ -= seconds;
  if (enemy_ && unseenFor_ == 0) return;
  if (IsHurt() && heals_ <= 0) {
    heals_ = kBetweenKits;
    Controls::Touch().Tap("MedKit");
  }
  const kv_Gun* gun = Gun();
  if (gun && !gun->isReloading && IsLow(*gun)) Controls::Touch().Tap("Reload");
}

bool Fighter::IsHurt() const {
  const auto& own = *body_->Get<kv_PlayerDamageManager>();
  return own.health < kHurt * own.maxHealth;
}

const kv_Gun* Fighter::Gun() const {
  const auto guns = body_->Get<kv_PlayerSync>()->gunManager;
  return guns ? guns->CurrentGun() : nullptr;
}

// Goes to a kit if it needs one, otherwise to the nearest enemy.
void Fighter::ChooseGoal(float seconds) {
  if ((keepsGoal_ -= seconds) > 0) return;
  keepsGoal_ = kGoalKept;
  const kv_Gun* gun = Gun();
  const SceneObject* kit = IsHurt() ? NearestKit<kv_MedicalKit>(Feet()) : nullptr;
  if (!kit && gun && gun->NumberOfClips() == 0 && IsLow(*gun)) kit = NearestKit<kv_AmmoKit>(Feet());
  if (kit) return guide_->SetDestination(kit->Position());
  if (const SceneObject* prey = Nearest(false)) guide_->SetDestination(prey->Position() - kUp * kPivot);
}

// Follows the guide. Jumps over obstacles, or steps around them.
void Fighter::RunOn(float seconds) {
  SceneObject& guide = guide_->Owner();
  guide_->stopped = Distance(guide.Position(), Feet()) > kAhead;
  waits_ = guide_->stopped ? waits_ + seconds : 0;
  if (waits_ > kPatience) {
    guide.SetPosition(Feet());
    waits_ = keepsGoal_ = 0;
  }
  ChooseGoal(seconds);
  if (Distance(Feet(), spot_) > 1) spot_ = Feet(), held_ = 0;
  held_ += seconds;
  SetHeld("Jump", std::fmod(held_, 2 * kHeld) > kHeld);
  const Vec3 way = guide.Position() - Feet();
  if (Length(ProjectOnPlane(way, kUp)) < kArrived) return WalkTowards(0, 0);  // or it would run to and fro
  Walk(held_ > 2 * kHeld ? way + body_->Right() * side_ * Length(way) : way);
}

// Walks in one of eight directions relative to its view, as with keys.
void Fighter::Walk(Vec3 way) const {
  constexpr float kLeastShare = 0.38f;  // sine of half the angle between two directions
  const Vec3 flat = Normalize(Vec3{way.x, 0, way.z});
  const auto pressed = [&flat](Vec3 side) {
    const float share = glm::dot(flat, side);
    return std::abs(share) < kLeastShare ? 0 : std::copysign(1.0f, share);
  };
  WalkTowards(pressed(body_->Right()), pressed(body_->Forward()));
}

float Fighter::TurnTo(Vec3 point, float seconds) const {
  // The avatar's own movement before it fires.
  const Vec3 ownWay = body_->Get<CharacterMover>()->Velocity() * seconds;
  const Vec3 now = EulerAngles(LookRotation(eyes_->Forward()));
  const Vec3 wanted = EulerAngles(LookRotation(point - eyes_->Position() - ownWay));
  const Vec2 left{DeltaAngle(now.y, wanted.y), DeltaAngle(wanted.x, now.x)};
  const Vec2 turn =
      glm::clamp(left * std::min(1.0f, kEase * seconds), Vec2(-kTurn * seconds), Vec2(kTurn * seconds));
  Controls::updateTouchPad.Raise(turn.x / kv_MouseLook::sensitivityX(),
                                 turn.y / kv_MouseLook::sensitivityY());
  return glm::length(left - turn);
}

Vec3 Fighter::Feet() const {
  return body_->Position() - kUp * kPivot;
}
