#include "engine/physics/colliders.h"

#include "engine/physics/collider_space.h"

namespace {

std::uint64_t NextAge() {
  static std::uint64_t made = 0;
  return ++made;
}

Vec3 Stretch(const SceneObject& object) {
  return glm::abs(object.WorldScale());
}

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
  const SceneObject& object = Owner();
  return {object.ToWorld(centre), glm::mat3_cast(object.Rotation()), glm::abs(*size) * 0.5f * Stretch(object),
          0};
}

Vec3 SphereCollider::Sizes() const {
  return {radius, 0, 0};
}

WorldShape SphereCollider::Shape() const {
  const Vec3 stretch = Stretch(Owner());
  return {Owner().ToWorld(centre), glm::mat3{1}, Vec3{0},
          std::abs(radius) * std::max({stretch.x, stretch.y, stretch.z})};
}

Vec3 CapsuleCollider::Sizes() const {
  return {radius, height, static_cast<float>(*along)};
}

WorldShape CapsuleCollider::Shape() const {
  const SceneObject& object = Owner();
  const int axis = static_cast<int>(*along);
  const Vec3 stretch = Stretch(object);
  const float round = std::abs(radius) * std::max(stretch[(axis + 1) % 3], stretch[(axis + 2) % 3]);
  Vec3 half{0};
  half[axis] = std::max(0.0f, std::abs(height) * 0.5f * stretch[axis] - round);
  return {object.ToWorld(centre), glm::mat3_cast(object.Rotation()), half, round};
}
