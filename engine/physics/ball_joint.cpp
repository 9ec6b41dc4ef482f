#include "engine/physics/ball_joint.h"

#include "engine/physics/simulation.h"

// How the two bodies are connected, and the library's joint while both fall.
struct BallJoint::Link {
  Vec3 anchorOnOther{0};
  Quat rest = kNoTurn;  // this object's rotation relative to the other one
  Solid *one = nullptr, *other = nullptr;
  std::unique_ptr<btConeTwistConstraint> constraint;
};

BallJoint::BallJoint() = default;

BallJoint::~BallJoint() {
  Simulation::Shared().Leave(*this);
}

void BallJoint::WhenEnabled() {
  Simulation::Shared().Enter(*this);
}

void BallJoint::WhenDisabled() {
  Simulation::Shared().Leave(*this);
}

bool BallJoint::Holds(const Solid& solid) const {
  return link_ && link_->constraint && (link_->one == &solid || link_->other == &solid);
}

namespace {

// Share of the excess angle that is corrected per step; more makes limbs tremble.
constexpr float kPushBack = 0.05f;

// The joint's frame in a solid: the point around which it turns, and the axis around which it twists.
btTransform FrameIn(const Solid& solid, Vec3 place, Quat turn) {
  const Quat back = glm::conjugate(solid.turn);
  return btTransform(ToBullet(glm::normalize(back * turn)), ToBullet(back * (place - solid.middle)));
}

}

void Simulation::Enter(BallJoint& joint) {
  joints_.push_back(&joint);
  newJoints_.push_back(&joint);
}

void Simulation::Leave(BallJoint& joint) {
  std::erase(newJoints_, &joint);
  if (std::erase(joints_, &joint) > 0) Unlink(joint);
}

// Stores the pose in which the two bodies are connected. Returns false if there is no other body yet.
bool Simulation::Pose(BallJoint& joint) {
  RigidBody* other = joint.other.Get();
  if (joint.link_ || !other) return joint.link_ != nullptr;
  joint.link_ = std::make_unique<BallJoint::Link>();
  other->jointed_ = true;
  if (RigidBody* body = joint.Get<RigidBody>()) body->jointed_ = true;
  const SceneObject& object = joint.Owner();
  joint.link_->anchorOnOther =
      other->Owner().DirectionToLocal(object.ToWorld(joint.anchor) - other->Owner().Position());
  joint.link_->rest = glm::conjugate(other->Owner().Rotation()) * object.Rotation();
  return true;
}

void Simulation::Link(BallJoint& joint) {
  RigidBody *body = joint.Get<RigidBody>(), *otherBody = joint.other.Get();
  if (!joint.link_ || joint.link_->constraint || !body || !otherBody) return;
  Solid *one = body->solid_, *other = otherBody->solid_;
  if (!one || !other) return;

  const SceneObject& object = joint.Owner();
  const Vec3 anchor = object.DirectionToLocal(object.ToWorld(joint.anchor) - object.Position());
  const Vec3 along = one->middle - anchor;  // it twists around the line to the middle of the body
  const Quat twist = Length(along) > 1e-4f ? FromTo(kRight, along) : kNoTurn;
  BallJoint::Link& link = *joint.link_;
  link.one = one, link.other = other;
  link.constraint =
      std::make_unique<btConeTwistConstraint>(*one->rigid, *other->rigid, FrameIn(*one, anchor, twist),
                                              FrameIn(*other, link.anchorOnOther, link.rest * twist));
  const float cone = glm::radians(joint.coneLimit);
  link.constraint->setLimit(cone, cone, glm::radians(joint.twistLimit), 1, kPushBack);
  world_.Add(*link.constraint);
}

void Simulation::Unlink(BallJoint& joint) {
  if (!joint.link_ || !joint.link_->constraint) return;
  world_.Remove(*joint.link_->constraint);
  joint.link_->constraint.reset();
}
