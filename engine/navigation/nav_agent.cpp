#include "engine/navigation/nav_agent.h"

#include <recastnavigation/DetourPathCorridor.h>

#include <glm/gtc/type_ptr.hpp>

#include "engine/base/log.h"
#include "engine/navigation/nav_figure.h"
#include "engine/navigation/nav_plan.h"
#include "engine/scene/frame.h"
#include "engine/time/time.h"

namespace {

constexpr float kStandsWithin = 4;        // metres; agents farther away from the mesh aren't on it
constexpr float kGoalDrift = 0.5f;        // metres that a goal may move before a new path is planned,
constexpr float kGoalDriftShare = 0.25f;  // or the same as a share of the remaining path
constexpr float kThere = 0.02f;           // metres; a closer agent has arrived
constexpr float kOnWay = 1e-4f;           // metres; a closer agent hasn't left its path
constexpr float kTurnSpeed = 360;         // degrees per second
constexpr float kBodyWidth = 2 * NavFigure::kRadius;

Vec3 Flat(Vec3 v) {
  return {v.x, 0, v.z};
}
// Paths are measured horizontally, because the library only knows the approximate heights of their corners.
float FlatDistance(Vec3 from, Vec3 to) {
  return Length(Flat(to - from));
}

}

// All enabled agents, in the order they were enabled.
class NavAgents {
 public:
  static void MoveAll() {
    if (Time::FrameTime() <= 0) return;
    for (NavAgent* agent : all) agent->Move(Time::FrameTime());
  }
  static inline std::vector<NavAgent*> all;
};

void StartNavigation() {
  Frame::At(Phase::Movement, &NavAgents::MoveAll);
}

NavAgent::NavAgent() : corridor_(std::make_unique<dtPathCorridor>()) {
  corridor_->init(NavPlan::kMostPolygons);
}
NavAgent::~NavAgent() {
  std::erase(NavAgents::all, this);
}

void NavAgent::WhenEnabled() {
  NavAgents::all.push_back(this);
  seenRotation_ = Owner().Rotation();
  Settle(Ground());
}

void NavAgent::WhenDisabled() {
  std::erase(NavAgents::all, this);
  onMesh_ = false;
  link_.reset();
  hasPath_ = false;
  velocity_ = Vec3(0);
  pace_ = 0;
}

bool NavAgent::OnMesh() const {
  return onMesh_ && mesh_;
}
bool NavAgent::HasPath() const {
  return OnMesh() && hasPath_;
}

float NavAgent::RemainingDistance() const {
  if (!HasPath()) return kInfinity;
  return way_.length + (link_ ? Distance(Ground(), link_->end) : 0);
}

Vec3 NavAgent::Ground() const {
  return Owner().Position() - kUp * baseOffset;
}

dtNavMeshQuery* NavAgent::Query() const {
  return mesh_->Query();
}

// Updates place_. The corridor's own position can have an outdated height along the edges of the mesh.
void NavAgent::FindPlace() {
  Query()->closestPointOnPoly(corridor_->getFirstPoly(), corridor_->getPos(), &place_.x, nullptr);
}

// Puts the agent on the nearest point of the mesh, without a path.
void NavAgent::Settle(Vec3 ground) {
  seenPosition_ = Owner().Position();
  hasPath_ = false;
  link_.reset();
  mesh_ = NavMesh::Current();
  const auto place = mesh_ ? NearestPolygon(*Query(), ground, kStandsWithin, areas) : std::nullopt;
  onMesh_ = place.has_value();
  if (!place) return;
  corridor_->reset(place->polygon, &place->position.x);
  FindPlace();
}

// If other code has moved the object, the agent continues to its goal from the new position.
void NavAgent::TakeOutsideWrites() {
  const bool sameMesh = mesh_ == Ref<NavMesh>(NavMesh::Current());
  if (sameMesh && (link_ || Owner().Position() == seenPosition_)) return;
  const bool hadPath = hasPath_ && sameMesh;
  Settle(Ground());
  if (hadPath && onMesh_) Plan(goal_);
}

void NavAgent::SetDestination(Vec3 goal) {
  if (!IsFinite(goal)) return Log::Warning("An agent's goal isn't finite: " + Description());
  if (!ActiveAndEnabled()) return;
  TakeOutsideWrites();
  if (!OnMesh()) return;
  stoodAtEnd_ = false;
  if (hasPath_ && Distance(goal, goal_) <= std::min(kGoalDrift, kGoalDriftShare * way_.length)) return;

  // An agent that is still at the start of a link may find a better path without it. One that is already
  // crossing plans from the link's end.
  const std::optional<NavLink> link = link_;
  const bool stillThere = link && Distance(Ground(), link->start) < kBodyWidth / 2;
  if (stillThere) {
    corridor_->reset(beforeLink_, &link->start.x);
    FindPlace();
    link_.reset();
  }
  Plan(goal);
  if (stillThere) ReachLink();
}

bool NavAgent::Plan(Vec3 goal) {
  const NavPlan* plan = PlanPath(*Query(), {place_, corridor_->getFirstPoly()}, goal, areas);
  if (!plan) return false;
  corridor_->setCorridor(&plan->end.x, plan->polygons.data(), plan->count);
  // The search goes from edge to edge, even across large polygons. Shorten the path where the end is in
  // direct view.
  corridor_->optimizePathVisibility(&plan->end.x, Distance(place_, plan->end) + 1, Query(),
                                    &FilterFor(areas));
  goal_ = goal;
  hasPath_ = true;
  stoodAtEnd_ = false;
  FindWay();
  return true;
}

void NavAgent::FindWay() {
  std::array<unsigned char, Way::kMostCorners> flags;
  std::array<dtPolyRef, Way::kMostCorners> polygons;
  way_.count = 0;
  Query()->findStraightPath(&place_.x, corridor_->getTarget(), corridor_->getPath(),
                            corridor_->getPathCount(), &way_.corners[0].x, flags.data(), polygons.data(),
                            &way_.count, Way::kMostCorners);
  way_.link = 0;
  for (int i = 0; i < way_.count && !way_.link; ++i) {
    if (flags[i] & DT_STRAIGHTPATH_OFFMESH_CONNECTION) way_.link = polygons[i], way_.stop = i;
  }
  MeasureWay();
  if (const std::uint32_t link = LinkUnderfoot()) way_.link = link, way_.lengthToStop = 0;
}

void NavAgent::MeasureWay() {
  way_.length = 0;
  Vec3 last = place_;
  for (int i = 0; i < way_.count; ++i) {
    way_.length += FlatDistance(last, way_.corners[i]);
    last = way_.corners[i];
    if (way_.link && i == way_.stop) way_.lengthToStop = way_.length;
  }
  way_.length += FlatDistance(last, glm::make_vec3(corridor_->getTarget()));
  if (!way_.link) way_.lengthToStop = way_.length;
}

// Returns the next link on the path if the agent is at its start: the search above skips such a link.
std::uint32_t NavAgent::LinkUnderfoot() const {
  if (corridor_->getPathCount() < 2) return 0;
  const std::uint32_t* path = corridor_->getPath();
  Vec3 start, end;
  const dtStatus found =
      Query()->getAttachedNavMesh()->getOffMeshConnectionPolyEndPoints(path[0], path[1], &start.x, &end.x);
  return dtStatusSucceed(found) && FlatDistance(place_, start) <= kThere ? path[1] : 0;
}

Vec3 NavAgent::Way::At(float distance) const {
  distance = std::min(distance, lengthToStop);
  for (int i = 1; i < count; ++i) {
    const float piece = FlatDistance(corners[i - 1], corners[i]);
    if (distance <= piece) return Lerp(corners[i - 1], corners[i], piece > 0 ? distance / piece : 1);
    distance -= piece;
  }
  return corners[std::max(0, count - 1)];
}

void NavAgent::Move(float seconds) {
  TakeOutsideWrites();
  velocity_ = Vec3(0);
  if (!HasPath()) {
    pace_ = 0;
  } else if (link_) {
    CrossLink(seconds);
  } else {
    if (stopped || way_.lengthToStop <= kThere) {
      pace_ = 0;
    } else {
      Walk(seconds);
    }
    ReachLink();
    LeaveFinishedPath();
  }
}

void NavAgent::Walk(float seconds) {
  const float braking = std::sqrt(2 * std::max(0.0f, acceleration) * way_.lengthToStop);
  pace_ = std::min({pace_ + acceleration * seconds, speed, braking});
  const float step = pace_ * seconds;
  const Vec3 from = place_, ahead = way_.At(step);
  Vec3 move = ahead - from + MakeWay(Normalize(Flat(ahead - from))) * step;
  const float length = Length(Flat(move));
  if (length > step) move *= step / length;  // avoiding others mustn't make it faster
  const bool meetsCorner = way_.count < 2 || step + kThere >= FlatDistance(from, way_.corners[1]);
  MoveAlongWay(step, from + move);
  velocity_ = (place_ - from) / seconds;
  WriteObject(place_, ahead - from, seconds);
  if (meetsCorner || FlatDistance(place_, ahead) > kOnWay) return FindWay();
  way_.corners[0] = place_;  // the other corners haven't changed
  MeasureWay();
}

// Moves past each corner in turn. The direct line to the end of a step may be blocked by the wall that the
// path leads around.
void NavAgent::MoveAlongWay(float length, Vec3 end) {
  length = std::min(length, way_.lengthToStop);
  for (int i = 1; i < way_.count; ++i) {
    length -= FlatDistance(way_.corners[i - 1], way_.corners[i]);
    if (length <= 0) break;
    MoveTo(way_.corners[i]);
  }
  MoveTo(end);
  FindPlace();
}

// If the point is exactly on the border between two polygons, the library may find it in neither. It then
// moves to the nearest wall, which can be metres away. A point next to the border brings the agent back.
void NavAgent::MoveTo(Vec3 point) {
  constexpr Vec3 kAside{1e-3f, 0, 7e-4f};  // metres
  const auto left = [&] { return FlatDistance(glm::make_vec3(corridor_->getPos()), point); };
  const float before = left();
  corridor_->movePosition(&point.x, Query(), &FilterFor(areas));
  if (left() <= before + kThere) return;
  const Vec3 beside = point + kAside;
  corridor_->movePosition(&beside.x, Query(), &FilterFor(areas));
}

// Returns the direction in which to avoid other agents: the side where they leave more room. If two agents
// meet head-on, both keep to their right. Near the end of its path, an agent doesn't avoid others, so that it
// can reach its goal.
Vec3 NavAgent::MakeWay(Vec3 direction) const {
  Vec3 aside{0};
  if (direction == Vec3(0) || way_.lengthToStop < kBodyWidth) return aside;
  const Vec3 right = glm::cross(kUp, direction);
  for (const NavAgent* other : NavAgents::all) {
    if (other == this || !other->OnMesh()) continue;
    const Vec3 between = place_ - other->place_;
    // Skip most agents quickly.
    if (std::max(std::abs(between.x), std::abs(between.z)) >= kBodyWidth) continue;
    const float distance = Length(Flat(between));
    if (distance >= kBodyWidth || std::abs(between.y) > NavFigure::kHeight) continue;
    const float side = glm::dot(between, right);
    const bool inLine = std::abs(side) < 0.1f * kBodyWidth;
    if (inLine && glm::dot(between, direction) > 0) continue;  // only the agent behind moves aside
    aside += right * (inLine || side > 0 ? 1.0f : -1.0f) * (1 - distance / kBodyWidth);
  }
  return ClampLength(aside, 1);
}

void NavAgent::WriteObject(Vec3 ground, Vec3 direction, float seconds) {
  SceneObject& object = Owner();
  object.SetPosition(ground + kUp * baseOffset);
  if (object.Rotation() == seenRotation_ && Flat(direction) != Vec3(0))
    object.SetRotation(TurnedTo(direction, kTurnSpeed * seconds));
  seenPosition_ = object.Position();
  seenRotation_ = object.Rotation();
}

// Turns towards the direction and upright: an agent that has aimed at a target above it is still leaning
// back.
Quat NavAgent::TurnedTo(Vec3 direction, float most) const {
  const Quat before = Owner().Rotation();
  const float turn = SignedAngle(Flat(before * kForward), Flat(direction), kUp);
  const Quat turned = AngleAxis(std::clamp(turn, -most, most), kUp) * before;
  return RotateTowards(turned, LookRotation(Flat(turned * kForward)), most);
}

void NavAgent::ReachLink() {
  if (!hasPath_ || !way_.link || way_.lengthToStop > kThere) return;
  std::array<dtPolyRef, 2> polygons{};
  NavLink link;
  if (!corridor_->moveOverOffmeshConnection(way_.link, polygons.data(), &link.start.x, &link.end.x, Query()))
    return;
  FindPlace();
  beforeLink_ = polygons[0];
  link_ = link;
  pace_ = 0;
  FindWay();  // continues from the link's end
}

void NavAgent::CrossLink(float seconds) {
  if (!crossesLinks || stopped) return;
  const Vec3 from = Ground(), to = MoveTowards(from, link_->end, speed * seconds);
  velocity_ = (to - from) / seconds;
  WriteObject(to, to - from, seconds);
  if (to == link_->end) FinishLink();
}

void NavAgent::FinishLink() {
  if (!link_ || !OnMesh()) return;
  link_.reset();
  Owner().SetPosition(place_ + kUp * baseOffset);
  seenPosition_ = Owner().Position();
}

void NavAgent::LeaveFinishedPath() {
  if (link_ || way_.length > kThere) return;
  if (stoodAtEnd_) hasPath_ = false;
  stoodAtEnd_ = true;
}
