#include "engine/physics/solid.h"

#include "engine/physics/ball_joint.h"

namespace {

constexpr float kSmallest = 0.001f;  // metres; a thinner box has no inertia
constexpr float kBareRadius = 0.1f;  // metres; a body without colliders gets the inertia of a ball this large
// Slows down rotation, so that fallen objects come to rest; movement has no drag.
constexpr float kTurningDrag = 0.05f;
// Limbs slower than this lose half their speed in each step; otherwise, they would tremble forever. It must
// be less than the speed that they gain by falling for one step.
constexpr float kTremble = 0.19f, kTurningTremble = 4;  // metres and radians per second
constexpr float kFriction = 0.6f;                       // friction of everything that doesn't fall
constexpr float kJump = 1;                              // metres in one step; more is a jump

std::unique_ptr<btCollisionShape> MakeShape(const WorldShape& shape) {
  if (shape.radius == 0) return std::make_unique<btBoxShape>(ToBullet(glm::max(shape.half, Vec3{kSmallest})));
  const float length = 2 * (shape.half.x + shape.half.y + shape.half.z);
  if (length == 0) return std::make_unique<btSphereShape>(shape.radius);
  if (shape.half.x > 0) return std::make_unique<btCapsuleShapeX>(shape.radius, length);
  if (shape.half.z > 0) return std::make_unique<btCapsuleShapeZ>(shape.radius, length);
  return std::make_unique<btCapsuleShape>(shape.radius, length);
}

float Volume(const WorldShape& shape) {
  const Vec3 sides = (shape.half + shape.radius) * 2.0f;
  return sides.x * sides.y * sides.z;
}

btTransform Pose(Vec3 place, Quat turn) {
  return btTransform(ToBullet(turn), ToBullet(place));
}

const WorldShape& ShapeOf(const Collider& collider) {
  return ColliderSpace::Shared().Of(collider).shape;
}

// The centre of mass, if all were boxes of the same material.
Vec3 CentreOf(const std::vector<Collider*>& colliders) {
  float volume = 0;
  Vec3 sum{0};
  for (const Collider* collider : colliders) {
    const WorldShape& shape = ShapeOf(*collider);
    volume += Volume(shape), sum += shape.centre * Volume(shape);
  }
  return volume > 0 ? sum / volume : ShapeOf(*colliders.front()).centre;
}

}

const SceneObject& Solid::Object() const {
  return body ? body->Owner() : colliders.front()->Owner();
}

void Solid::Build() {
  rigid.reset();
  mass = body ? std::max(body->mass, 1e-3f) : 0;
  reshaped = false;
  const btTransform now = BuildShape();

  const SceneObject& object = Object();
  const Quat back = glm::conjugate(object.Rotation());
  middle = back * (FromBullet(now.getOrigin()) - object.Position());
  turn = back * FromBullet(now.getRotation());
  pose = object.PoseVersion();

  btVector3 inertia(0, 0, 0);
  if (body) shapes.back()->calculateLocalInertia(mass, inertia);
  btRigidBody::btRigidBodyConstructionInfo info(mass, nullptr, shapes.back().get(), inertia);
  info.m_startWorldTransform = now;
  info.m_angularDamping = kTurningDrag;
  info.m_friction = kFriction;
  info.m_additionalDamping = body && body->Get<BallJoint>();
  info.m_additionalDampingFactor = 0.5f;
  info.m_additionalLinearDampingThresholdSqr = kTremble * kTremble;
  info.m_additionalAngularDampingThresholdSqr = kTurningTremble * kTurningTremble;
  rigid = std::make_unique<btRigidBody>(info);
  rigid->setUserPointer(this);
  if (colliders.empty())
    rigid->setCollisionFlags(rigid->getCollisionFlags() | btCollisionObject::CF_NO_CONTACT_RESPONSE);
}

btTransform Solid::BuildShape() {
  shapes.clear();
  if (colliders.empty()) {
    shapes.push_back(std::make_unique<btSphereShape>(kBareRadius));
    return Pose(Object().Position(), Object().Rotation());
  }
  if (colliders.size() == 1) {
    const WorldShape& shape = ShapeOf(*colliders.front());
    shapes.push_back(MakeShape(shape));
    return Pose(shape.centre, glm::quat_cast(shape.axes));
  }
  const btTransform now = Pose(CentreOf(colliders), Object().Rotation());
  auto whole = std::make_unique<btCompoundShape>();
  for (const Collider* collider : colliders) {
    const WorldShape& shape = ShapeOf(*collider);
    shapes.push_back(MakeShape(shape));
    whole->addChildShape(now.inverse() * Pose(shape.centre, glm::quat_cast(shape.axes)), shapes.back().get());
  }
  shapes.push_back(std::move(whole));
  return now;
}

bool Solid::Outdated() const {
  return !rigid || reshaped || (body && mass != std::max(body->mass, 1e-3f));
}

void Solid::Place() {
  const SceneObject& object = Object();
  const Quat rotation = object.Rotation();
  const btTransform now = Pose(object.Position() + rotation * middle, glm::normalize(rotation * turn));
  rigid->setWorldTransform(now);
  rigid->setInterpolationWorldTransform(now);
  pose = object.PoseVersion();
}

// The library calculates the speed of objects that code moves from the distance between these two poses.
void Solid::MoveAlong() {
  const btTransform before = rigid->getWorldTransform();
  Place();
  const float way = (rigid->getWorldTransform().getOrigin() - before.getOrigin()).length();
  if (way < kJump) rigid->setInterpolationWorldTransform(before);
}

bool Solid::HasFallen() const {
  return rigid && rigid->isActive() && pose == body->Owner().PoseVersion();
}

std::pair<Vec3, Quat> Solid::ObjectPose(float share) const {
  const btTransform& now = rigid->getWorldTransform();
  Vec3 place = FromBullet(now.getOrigin());
  Quat rotation = FromBullet(now.getRotation());
  if (share < 1) {
    place = Lerp(FromBullet(before.getOrigin()), place, share);
    rotation = Slerp(FromBullet(before.getRotation()), rotation, share);
  }
  rotation = glm::normalize(rotation * glm::conjugate(turn));
  return {place - rotation * middle, rotation};
}

void Solid::WriteBack(float share) {
  const auto [place, rotation] = ObjectPose(share);
  body->Owner().SetPose(place, rotation);
}
