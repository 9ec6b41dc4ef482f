/*
 * Matches the library's rigid bodies to the scene's colliders, runs a step and writes the results
 * back. Step() sorts bodies and colliders into solids when their arrangement or the groups nearby
 * have changed, brings in the due and the falling solids, links joints, steps the world and
 * collects what moved in fallen_. The order matters: sorting creates solids, bringing them in
 * builds their rigid bodies, and joints need those. solids_ owns the solids; falling_, due_,
 * fallen_ and the bodies hold plain pointers, which Discard() clears.
 */
#include "engine/physics/simulation.h"

#include "engine/base/log.h"
#include "engine/time/frame_clock.h"

namespace {

constexpr float kNear = 3;  // metres; nothing falls farther than this in a step
// Metres; a body turns slowly if the end of something this long would move slowly.
constexpr float kLimb = 0.2f;

int Depth(const SceneObject& object) {
  int depth = 0;
  for (const SceneObject* above = object.Parent(); above; above = above->Parent()) ++depth;
  return depth;
}

bool Blocks(const Collider& collider) {
  return !collider.trigger && !collider.castsOnly;
}

}

Simulation& Simulation::Shared() {
  static Simulation& simulation = *new Simulation;  // never destroyed, because static bodies may still use it
  return simulation;
}

void Simulation::Enter(RigidBody& body) {
  bodies_.push_back(&body);
  ColliderSpace::Shared().BodyChanged(body.Owner());
}

void Simulation::Leave(RigidBody& body) {
  // A body that isn't registered, or has already left, changes nothing.
  if (std::erase(bodies_, &body) == 0) return;
  if (body.solid_) Discard(*body.solid_);
  ColliderSpace::Shared().BodyChanged(body.Owner());
}

void Simulation::Forget(ColliderSpace::Entry& entry) {
  Solid& solid = *entry.solid;
  // `solid` is fetched before this, because the entry is detached from it here.
  ColliderSpace::Shared().Join(entry, nullptr);
  if (solid.Falls()) {
    // Without a rigid body it counts as outdated, so the next step builds it from the remaining
    // colliders.
    TakeApart(solid);
    std::erase(solid.colliders, entry.collider);
  } else {
    WakeAround(entry.shape);
    // Emptied first, so that Discard() doesn't detach the same entry again.
    solid.colliders.clear();
    Discard(solid);
  }
}

void Simulation::LookAt(Solid& solid, bool reshaped) {
  solid.reshaped |= reshaped;
  // Falling solids aren't queued, because each step that gets that far visits them anyway; `due`
  // keeps the others from being queued twice.
  if (!solid.Falls() && !std::exchange(solid.due, true)) due_.push_back(&solid);
}

void Simulation::Step(float seconds, std::vector<ColliderTouch>& touches) {
  ColliderSpace& space = ColliderSpace::Shared();
  space.Refresh();
  if (std::exchange(arrangement_, space.Arrangement()) != space.Arrangement()) {
    SortBodies();
    sorted_ = false;
  }
  if (std::erase_if(newJoints_, [](BallJoint* joint) { return Pose(*joint); }) > 0) jointsDue_ = true;
  // This returns before due_ is worked through, so changes wait there until something falls.
  if (falling_.empty()) {
    idle_ = true;
    return;
  }
  if (!sorted_) struck_ = StruckLayers();
  FindNearGroups();
  if (!std::exchange(sorted_, true)) SortColliders();
  // One that has moved stays due. If `changes` goes from 4 to 5, this step moves the solid and
  // keeps it; the next finds 5 again, puts it to sleep and drops it.
  std::erase_if(due_, [this](Solid* solid) { return !(solid->due = BringInStill(*solid)); });
  for (Solid* solid : falling_) {
    BringInFalling(*solid);
    // Taken after any move by other code, so that drawing between steps doesn't glide across that
    // jump.
    solid->before = solid->rigid->getWorldTransform();
  }
  idle_ = false;
  // Must follow the loops above: building replaces rigid bodies and unlinks their joints.
  if (std::exchange(jointsDue_, false)) {
    for (BallJoint* joint : joints_) Link(*joint);
  }
  world_.Step(seconds, touches);
  BringOut();
}

void Simulation::SortBodies() {
  for (RigidBody* body : bodies_) {
    if (!body->kinematic) {
      if (!body->solid_) body->solid_ = &AddSolid(body);
      continue;
    }
    if (body->solid_) Discard(*body->solid_);
    body->Rest();
  }
}

void Simulation::FindNearGroups() {
  for (const auto& group : ColliderSpace::Shared().Groups()) {
    const auto isNear = [&](const Solid* solid) {
      // With a reach of 1 m, a falling body 3.9 m from the centre is near, and one at 4.1 m isn't.
      return Distance(solid->body->Owner().Position(), group->centre) <= group->reach + kNear;
    };
    // Checks each collider, because a group can have several layers: a character's gun is on another one.
    const auto isStruck = [&](const Collider* collider) {
      return (struck_ & LayerBit(collider->Owner().layer)) != 0;
    };
    const bool near = std::any_of(falling_.begin(), falling_.end(), isNear) &&
                      std::any_of(group->colliders.begin(), group->colliders.end(), isStruck);
    if (std::exchange(group->near, near) != near) sorted_ = false;
  }
}

// Leaves out everything that no falling object could hit, such as characters' hit boxes while no grenade is
// near.
void Simulation::SortColliders() {
  for (ColliderSpace::Entry& entry : ColliderSpace::Shared().Entries()) {
    const bool falls = Falls(entry);
    const bool struck = (struck_ & LayerBit(entry.object->layer)) && (!entry.group || entry.group->near);
    const bool blocks = Blocks(*entry.collider) && (falls || struck);
    const bool alone = entry.solid && !entry.solid->Falls();
    // There are three outcomes: no solid if it needn't block anything, the body's solid if it
    // falls, and otherwise a solid of its own.
    if (!blocks || falls) {
      Solid* wanted = blocks ? entry.body->solid_ : nullptr;
      if (entry.solid == wanted) continue;
      if (entry.solid) Forget(entry);
      if (!wanted) continue;
      // The compound's parts must match the order of `colliders`, so adding one forces a rebuild.
      TakeApart(*wanted);
      wanted->colliders.push_back(entry.collider);
      ColliderSpace::Shared().Join(entry, wanted);
    } else if (!alone) {
      if (entry.solid) Forget(entry);
      ColliderSpace::Shared().Join(entry, &AddSolid(nullptr));
      entry.solid->colliders.push_back(entry.collider);
    }
  }
}

// Relies on SortBodies(), which gives solids to bodies that aren't kinematic and takes them from
// the others.
bool Simulation::Falls(const ColliderSpace::Entry& entry) {
  const RigidBody* body = entry.body.Get();
  return body && body->solid_;
}

LayerMask Simulation::StruckLayers() {
  LayerMask falling = 0;
  for (const ColliderSpace::Entry& entry : ColliderSpace::Shared().Entries()) {
    if (Falls(entry) && Blocks(*entry.collider)) falling |= LayerBit(entry.object->layer);
  }
  return Physics::MetBy(falling);
}

bool Simulation::BuildIfOutdated(Solid& solid) {
  if (!solid.Outdated()) return false;
  TakeApart(solid);
  solid.Build();
  world_.Add(solid);
  // TakeApart() has unlinked its joints, so Step() must link them again.
  if (solid.body && solid.body->jointed_) jointsDue_ = true;
  return true;
}

bool Simulation::BringInStill(Solid& solid) {
  const bool built = BuildIfOutdated(solid);
  const std::uint32_t changes = ColliderSpace::Shared().Of(*solid.colliders.front()).changes;
  // A solid that was just built already has the current pose, so it hasn't moved.
  const bool moved = !built && changes != solid.changes;
  solid.changes = changes;
  if (moved) {
    if (!solid.rigid->isKinematicObject()) world_.LetMove(solid);
    idle_ ? solid.Place() : solid.MoveAlong();
    solid.rigid->forceActivationState(ACTIVE_TAG);
  } else if (solid.rigid->isActive()) {
    // Otherwise, it would keep everything awake that touches it, and carry it along if it still has a speed.
    solid.rigid->forceActivationState(ISLAND_SLEEPING);
    solid.rigid->setLinearVelocity({0, 0, 0});
    solid.rigid->setAngularVelocity({0, 0, 0});
  }
  return moved;
}

void Simulation::BringInFalling(Solid& solid) {
  BuildIfOutdated(solid);
  RigidBody& body = *solid.body;
  btRigidBody& rigid = *solid.rigid;
  const Vec3 middle = FromBullet(rigid.getWorldTransform().getOrigin());
  // Shifts the moment from the world's origin to the centre of mass. A force of 10 upwards at x =
  // 2 has a moment of 20; with the centre at x = 1.5, 15 is subtracted and 5 remains.
  const Vec3 torque = body.pointForceMoment_ - glm::cross(middle, body.pointForce_);
  const Vec3 force = body.force_ + body.pointForce_;
  const bool moved = solid.pose != body.Owner().PoseVersion();
  // BringOut() has copied the library's speeds to the body, so a difference means that other code
  // has set them since.
  const bool pushed = force != Vec3{0} || torque != Vec3{0} ||
                      body.velocity_ != FromBullet(rigid.getLinearVelocity()) ||
                      body.angularVelocity_ != FromBullet(rigid.getAngularVelocity());
  if (!moved && !pushed && !rigid.isActive() && body.sleepThreshold > 0) return;  // it stays asleep
  if (moved) solid.Place();
  rigid.setAngularFactor(body.freezeRotation ? 0.0f : 1.0f);
  rigid.setFriction(body.friction);
  rigid.setRollingFriction(body.rollingFriction);
  // A threshold of 0.1 m/s allows 0.1 / 0.2 = 0.5 radians per second.
  rigid.setSleepingThresholds(body.sleepThreshold, body.sleepThreshold / kLimb);
  if (body.sleepThreshold <= 0) {
    rigid.forceActivationState(DISABLE_DEACTIVATION);
  } else if (moved || pushed || rigid.getActivationState() == DISABLE_DEACTIVATION) {
    // Forced, because setActivationState() doesn't replace DISABLE_DEACTIVATION.
    rigid.forceActivationState(ACTIVE_TAG);
    rigid.setDeactivationTime(0);
  }
  rigid.setLinearVelocity(ToBullet(body.velocity_));
  rigid.setAngularVelocity(ToBullet(body.freezeRotation ? Vec3{0} : body.angularVelocity_));
  rigid.applyCentralForce(ToBullet(force));
  rigid.applyTorque(ToBullet(torque));
  // Forces act for one step, so a lasting push must be added again for each.
  body.force_ = body.pointForce_ = body.pointForceMoment_ = Vec3{0};
}

void Simulation::BringOut() {
  fallen_.clear();
  for (Solid* solid : falling_) {
    RigidBody& body = *solid->body;
    body.velocity_ = FromBullet(solid->rigid->getLinearVelocity());
    body.angularVelocity_ = FromBullet(solid->rigid->getAngularVelocity());
    if (!IsFinite(body.velocity_) || !IsFinite(FromBullet(solid->rigid->getWorldTransform().getOrigin()))) {
      Log::Warning(body.Description() +
                   " was pushed so hard that its speed or position isn't finite, so it was stopped");
      body.velocity_ = body.angularVelocity_ = Vec3{0};
      // The next step builds it again from the object's pose, which BringOut() doesn't overwrite
      // in this case.
      TakeApart(*solid);
    } else if (solid->rigid->isActive()) {
      fallen_.emplace_back(Depth(body.Owner()), solid);
    }
  }
  std::sort(fallen_.begin(), fallen_.end());
  ShowLastStep();
}

// Both functions write parents first, because moving an object also moves everything below it.
void Simulation::ShowLastStep() {
  for (const auto& [depth, solid] : fallen_) solid->WriteBack();
  // Recorded after the writes, so that HasFallen() and BringInFalling() don't take them for moves
  // by other code.
  for (const auto& [depth, solid] : fallen_) solid->pose = solid->body->Owner().PoseVersion();
}

void Simulation::ShowBetweenSteps() {
  // What other code has moved since then stays there.
  std::erase_if(fallen_, [](const auto& one) { return !one.second->HasFallen(); });
  // Doesn't update `pose`, so ShowLastStep() must run before the next step; otherwise, the drawn
  // pose could pass for a move by other code.
  for (const auto& [depth, solid] : fallen_) solid->WriteBack(FrameClock::StepShare());
}

Vec3 Simulation::DrawnPosition(const RigidBody& body) {
  const bool falls = body.solid_ && body.solid_->HasFallen();
  // Calculates the pose without moving the object: a quarter of the way from x = 1 to x = 2 gives
  // 1.25.
  return falls ? body.solid_->ObjectPose(FrameClock::StepShare()).first : body.Owner().Position();
}

Solid& Simulation::AddSolid(RigidBody* body) {
  // Held by pointer, so that a solid keeps its address when solids_ grows or is reordered.
  solids_.push_back(std::make_unique<Solid>());
  Solid& solid = *solids_.back();
  solid.body = body;
  // The caller must add a collider to a solid without a body before the next step, because
  // BringInStill() reads the first one.
  body ? falling_.push_back(&solid) : LookAt(solid, true);
  return solid;
}

void Simulation::Discard(Solid& solid) {
  TakeApart(solid);
  ColliderSpace& space = ColliderSpace::Shared();
  for (const Collider* collider : solid.colliders) space.Join(space.Of(*collider), nullptr);
  if (solid.body) {
    solid.body->solid_ = nullptr;
    std::erase_if(fallen_, [&](const auto& one) { return one.second == &solid; });
  }
  std::erase(solid.body ? falling_ : due_, &solid);
  const auto place =
      std::find_if(solids_.begin(), solids_.end(), [&](const auto& one) { return one.get() == &solid; });
  // Swapping with the last avoids shifting the rest; `solid` is destroyed by the next line.
  std::swap(*place, solids_.back());
  solids_.pop_back();
}

void Simulation::TakeApart(Solid& solid) {
  if (!solid.rigid) return;
  // Joints go first, because their links refer to the rigid body that is about to be deleted.
  for (BallJoint* joint : joints_) {
    if (joint->Holds(solid)) Unlink(*joint);
  }
  world_.Remove(solid);
  solid.rigid.reset();
}

// Bodies that were asleep on top of it must fall now.
void Simulation::WakeAround(const WorldShape& shape) {
  const Vec3 half = shape.HalfBounds() + 0.05f;
  ColliderSpace::Shared().SolidsIn(shape.centre, half, [](const ColliderSpace::Entry& entry) {
    // A falling solid may have been taken apart and not built yet, so `rigid` can be null.
    if (entry.solid->Falls() && entry.solid->rigid) entry.solid->rigid->activate();
  });
}
