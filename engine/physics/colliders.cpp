/*
 * Keeps colliders in the shared ColliderSpace while they are enabled and works out their shapes in
 * the world. A collider enters when enabled and leaves when disabled or destroyed. Each call of
 * Shape() starts afresh: Placing walks from the owner up to the root, and the subclass turns the
 * resulting point, rotation and scale into a WorldShape.
 */
#include "engine/physics/colliders.h"

#include "engine/physics/collider_space.h"

namespace {

std::uint64_t NextAge() {
  static std::uint64_t made = 0;
  return ++made;
}

// A point on an object in world space, and the object's rotation and scale there. Hundreds of colliders move
// in each frame, so all three are found in one pass up the tree.
struct Placing {
  Vec3 point;
  Quat turn = kNoTurn;
  Vec3 stretch{1};

  Placing(const SceneObject& object, Vec3 localPoint) : point(localPoint) {
    for (const SceneObject* above = &object; above; above = above->Parent()) {
      // Goes outwards from the object: the point is in this object's space before the line and in
      // its parent's space after it.
      point = above->LocalPosition() + above->LocalRotation() * (above->LocalScale() * point);
      turn = above == &object ? above->LocalRotation() : above->LocalRotation() * turn;
      stretch *= above->LocalScale();
    }
    // Mirrored objects have negative scales, which would otherwise lead to negative sizes.
    stretch = glm::abs(stretch);
  }
};

}

Collider::Collider() : age_(NextAge()) {}

Collider::~Collider() {
  ColliderSpace::Shared().Leave(*this);
}

void Collider::WhenEnabled() {
  ++wakings_;
  ColliderSpace::Shared().Enter(*this);
}

void Collider::WhenDisabled() {
  ColliderSpace::Shared().Leave(*this);
}

RigidBody* Collider::Body() const {
  for (const SceneObject* object = &Owner(); object; object = object->Parent()) {
    if (RigidBody* body = object->Get<RigidBody>(); body && body->Enabled()) return body;
  }
  return nullptr;
}

void Collider::TellEntered(Component& listener, Collider& other) {
  listener.WhenTriggerEntered(other);
}
void Collider::TellLeft(Component& listener, Collider& other) {
  listener.WhenTriggerLeft(other);
}
void Collider::TellTouched(Component& listener, const Contact& contact) {
  listener.WhenTouched(contact);
}

void Physics::Ignore(Collider& one, Collider& other) {
  // Only the younger one keeps the note, as an age and not a pointer. Ages aren't reused, so an
  // entry can't come to mean a later collider.
  Collider& younger = one.age_ > other.age_ ? one : other;
  const Collider& older = &younger == &one ? other : one;
  if (std::find(younger.ignored_.begin(), younger.ignored_.end(), older.age_) != younger.ignored_.end())
    return;
  younger.ignored_.push_back(older.age_);
}

Vec3 BoxCollider::Sizes() const {
  return size;
}

WorldShape BoxCollider::Shape() const {
  const Placing now(Owner(), centre);
  return {now.point, glm::mat3_cast(now.turn), glm::abs(*size) * 0.5f * now.stretch, 0};
}

Vec3 SphereCollider::Sizes() const {
  return {radius, 0, 0};
}

WorldShape SphereCollider::Shape() const {
  const Placing now(Owner(), centre);
  return {now.point, glm::mat3{1}, Vec3{0},
          std::abs(radius) * std::max({now.stretch.x, now.stretch.y, now.stretch.z})};
}

Vec3 CapsuleCollider::Sizes() const {
  return {radius, height, static_cast<float>(*along)};
}

WorldShape CapsuleCollider::Shape() const {
  const Placing now(Owner(), centre);
  const int axis = static_cast<int>(*along);
  const float round = std::abs(radius) * std::max(now.stretch[(axis + 1) % 3], now.stretch[(axis + 2) % 3]);
  Vec3 half{0};
  // The caps take up part of the height: unscaled, radius 0.5 and height 2 leave 1 - 0.5 = 0.5. A
  // height of 1 or less leaves 0, which makes it a sphere.
  half[axis] = std::max(0.0f, std::abs(height) * 0.5f * now.stretch[axis] - round);
  return {now.point, glm::mat3_cast(now.turn), half, round};
}
