// The pose of a scene object.
#include "engine/base/log.h"
#include "engine/scene/scene_object.h"

bool SceneObject::Accepts(bool sound, std::string_view what) const {
  if (!sound) Log::Warning(Description() + ": its " + std::string(what) + " would not be finite");
  return sound;
}

// All objects share one counter. An object's newest version, including those of its parents, therefore
// changes whenever its world pose does.
void SceneObject::PoseChanged() {
  // If a child has version 5 and its parent 3, PoseVersion() gives 5. When the parent moves, it
  // gets 6, and so does the child's result. With separate counters the parent would only reach 4,
  // and the move would go unnoticed.
  ownPoseVersion_ = ++newestPose_;
  NoteMove();
}
std::uint64_t SceneObject::PoseVersion() const {
  std::uint64_t version = ownPoseVersion_;
  for (const SceneObject* above = parent_; above; above = above->parent_)
    version = std::max(version, above->ownPoseVersion_);
  return version;
}

void SceneObject::Follow() {
  // Marks the parents as well, so that moving one of them is noted. It can stop at a marked
  // object, since those above it are marked already.
  for (SceneObject* object = this; object && !object->followed_; object = object->parent_)
    object->followed_ = true;
}
std::vector<const SceneObject*>& SceneObject::MovedRoots() {
  static std::vector<const SceneObject*> roots;
  return roots;
}
void SceneObject::NoteMove() const {
  if (!followed_) return;
  const SceneObject* root = this;
  while (root->parent_) root = root->parent_;
  auto& moved = MovedRoots();
  // Keeps each root in the list once. Searching from the back is quick when the same root moves
  // several times in a row.
  if (std::find(moved.rbegin(), moved.rend(), root) == moved.rend()) moved.push_back(root);
}

void SceneObject::SetLocalPosition(Vec3 position) {
  if (!Accepts(IsFinite(position), "position")) return;
  // Keep the rotation exactly: agents detect whether other code has turned their object.
  localPosition_ = position;
  PoseChanged();
}
void SceneObject::SetLocalRotation(Quat rotation) {
  SetLocalPose(localPosition_, rotation);
}
void SceneObject::SetLocalPose(Vec3 position, Quat rotation) {
  // Both values are checked before either is stored, so a refused rotation leaves the position
  // unchanged, too.
  if (!Accepts(IsFinite(position), "position") || !Accepts(IsRotation(rotation), "rotation")) return;
  localPosition_ = position;
  localRotation_ = glm::normalize(rotation);
  PoseChanged();
}
void SceneObject::SetLocalScale(Vec3 scale) {
  if (!Accepts(IsFinite(scale), "scale")) return;
  localScale_ = scale;
  PoseChanged();
}

Vec3 SceneObject::Position() const {
  // A local position is given in the parent's space, so the object's own rotation and scale play
  // no part.
  return parent_ ? parent_->ToWorld(localPosition_) : localPosition_;
}
Quat SceneObject::Rotation() const {
  Quat rotation = localRotation_;
  // Parents multiply from the left, so that the innermost rotation is applied first.
  for (const SceneObject* above = parent_; above; above = above->parent_)
    rotation = above->localRotation_ * rotation;
  return rotation;
}
Vec3 SceneObject::WorldScale() const {
  Vec3 scale = localScale_;
  // Multiplies axis by axis and ignores rotations, so below turned objects with uneven scales it
  // can differ from the stretching that ToWorld() applies.
  for (const SceneObject* above = parent_; above; above = above->parent_) scale *= above->localScale_;
  return scale;
}

void SceneObject::SetPosition(Vec3 position) {
  SetLocalPosition(parent_ ? parent_->ToLocal(position) : position);
}
void SceneObject::SetRotation(Quat rotation) {
  // For a unit quaternion the conjugate is the inverse, so this takes the parent's rotation out
  // again.
  SetLocalRotation(parent_ ? glm::conjugate(parent_->Rotation()) * rotation : rotation);
}
void SceneObject::SetPose(Vec3 position, Quat rotation) {
  if (!parent_) return SetLocalPose(position, rotation);
  SetLocalPose(parent_->ToLocal(position), glm::conjugate(parent_->Rotation()) * rotation);
}

Vec3 SceneObject::ToWorld(Vec3 localPoint) const {
  Vec3 point = localPoint;
  // Scales, turns and then shifts, from this object up to the root. Without a turn, point 1 at
  // scale 2 and position 3 becomes 5. ToLocal() undoes the steps in reverse, from the root down:
  // (5 - 3) / 2 = 1.
  for (const SceneObject* object = this; object; object = object->parent_)
    point = object->localPosition_ + object->localRotation_ * (object->localScale_ * point);
  return point;
}
Vec3 SceneObject::ToLocal(Vec3 worldPoint) const {
  const Vec3 point = parent_ ? parent_->ToLocal(worldPoint) : worldPoint;
  const Vec3 turned = glm::conjugate(localRotation_) * (point - localPosition_);
  // A scale of 0 flattens the axis, so 0 stands for every point on it. Dividing would give a
  // non-finite value, which the setters refuse.
  const auto divide = [](float length, float scale) { return scale == 0 ? 0 : length / scale; };
  return {divide(turned.x, localScale_.x), divide(turned.y, localScale_.y), divide(turned.z, localScale_.z)};
}

void SceneObject::Turn(Vec3 angles) {
  // Multiplying on the right turns around the object's own axes. TurnAround() multiplies on the
  // left, for world axes.
  SetLocalRotation(localRotation_ * Euler(angles));
}
void SceneObject::TurnAround(Vec3 point, Vec3 axis, float degrees) {
  const Quat turn = AngleAxis(degrees, axis);
  SetPose(point + turn * (Position() - point), turn * Rotation());
}
void SceneObject::Move(Vec3 localOffset) {
  // The offset is turned but not scaled, so its length counts in world units.
  SetPosition(Position() + Rotation() * localOffset);
}
void SceneObject::LookAt(Vec3 point, Vec3 up) {
  const Vec3 direction = point - Position();
  // At the object's own position there is no direction to look in, so the rotation stays.
  if (direction != Vec3(0)) SetRotation(LookRotation(direction, up));
}
