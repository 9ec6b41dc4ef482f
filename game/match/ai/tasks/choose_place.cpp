#include "game/match/ai/tasks/choose_place.h"

#include "engine/base/random.h"
#include "engine/navigation/nav_agent.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/physics/casts.h"
#include "engine/scene/find.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/patrol_path.h"

namespace {

constexpr float kStep = 3;  // metres to one side
// Metres from the enemy after the step. If it were less, bots would soon be within MinAtackRange again, where
// they fire only single shots.
constexpr float kLeastDistance = 5;
constexpr float kLongestDetour = 0.25f;  // share of the step's length
constexpr float kReached = 0.26f;        // metres
constexpr float kEyes = 1.6f;            // metres above the ground

}

SceneObject& PointTask::Marker() {
  const std::string& unit = Me().Root->name;
  if (tmpGO && markedUnit_ == unit) return *tmpGO;
  markedUnit_ = unit;
  tmpGO = FindByName(unit + "_Target");
  if (!tmpGO) tmpGO = &Create(unit + "_Target");
  return *tmpGO;
}

SceneObject& PointTask::EyesAt(const SceneObject& place) {
  SceneObject* eyes = Marker().FindChild("Eyes");
  if (!eyes) eyes = &Marker().AddChild("Eyes");
  eyes->SetPosition(place.Position() + kUp * kEyes);
  return *eyes;
}

void PointTask::SendTo(Vec3 place) {
  Marker().SetPosition(place);
  Me().MovementSettings.Target = &Marker();
}

void PointTask::SendToRandomPlace(Vec3 around) {
  const float radius = Me().MovementSettings.RandomPatrolRadius;
  const auto place = NearestOnMesh(around + Random::Shared().InUnitSphere() * radius, radius, kWalkedOn);
  SendTo(place ? place->position : Marker().Position());
}

void PointTask::TakePatrolPace() const {
  auto& movement = Me().MovementSettings;
  if (movement.UseCustomPatrolSpeed) movement.WalkSpeed = movement.CustomPatrolSpeed;
}

void GetNearPoint::WhenStarted() {
  if (Me().IsDead()) return;
  SendToRandomPlace(Object().Position());
  TakePatrolPace();
}

void GetPatrolPoint::WhenStarted() {
  auto& movement = Me().MovementSettings;
  if (movement.Target) return;
  if (movement.RandomPatrol || !movement.PatrolPath) {
    SendToRandomPlace(Me().Root->Position());
  } else {
    movement.Target = movement.PatrolPath->GetNextPoint();
  }
  // A unit that looked at the ground there would bow shortly before it arrives.
  Me().AISync->target = movement.Target ? &EyesAt(*movement.Target) : nullptr;
  Me().AISync->WeaponState = "Reloading";
  TakePatrolPace();
}

// Chooses a random side, or the other one if there is no room. If both are blocked, steps back.
void FearPoint::WhenStarted() {
  Me().MovementSettings.TargetReachedDistance = kReached;
  const Vec3 own = Me().Root->Position();
  if (!Enemy().Exist()) return SendTo(own - Me().Root->Forward() * kStep);
  const Vec3 fromEnemy = ProjectOnPlane(own - Enemy().Root->Position(), kUp), away = Normalize(fromEnemy);
  const float distance = std::max(Length(fromEnemy), kLeastDistance);
  const float side = Random::Shared().Below(0, 2) ? 1.0f : -1.0f;
  for (const float angle : {side * kStep / distance, -side * kStep / distance}) {
    const Vec3 place = own - fromEnemy + AngleAxis(glm::degrees(angle), kUp) * away * distance;
    if (IsDirectWay(place) && SeesEnemyFrom(place)) return SendTo(place);
  }
  SendTo(own + away * kStep);
}

// Plans the path there. At a wall or a ledge, it is longer, or ends earlier.
bool FearPoint::IsDirectWay(Vec3 place) {
  if (!Me().IsOnMesh()) return false;
  Me().SetDestination(place);
  const float distance = Distance(Me().Root->Position(), place);
  return std::abs(Me().Agent->RemainingDistance() - distance) <= kLongestDetour * distance;
}

bool FearPoint::SeesEnemyFrom(Vec3 place) const {
  const float reach = Me().AttackSettings.LookRange;
  const auto hit = Physics::Ray(place, Enemy().Root->Position() - place, reach, {.skip = Me().Root});
  return hit && &hit->object->Root() == Enemy().Root.Get();
}

void RetreatPoint::WhenStarted() {
  auto& movement = Me().MovementSettings;
  SceneObject* next =
      movement.CanPatrol && movement.PatrolPath ? movement.PatrolPath->GetNextPoint() : nullptr;
  SendTo(next ? next->Position() : Me().Root->Position());
  movement.TargetReachedDistance = kReached;
}
