/*
 * Eases a bone's world rotation towards its rest pose, so that it trails behind its parent.
 */
#include "engine/animation/swing_bone.h"

#include "engine/time/time.h"

void SwingBone::WhenCreated() {
  rest_ = Owner().LocalRotation();
}
void SwingBone::WhenEnabled() {
  Reset();
}

Quat SwingBone::AtRest() const {
  const SceneObject* parent = Owner().Parent();
  return parent ? parent->Rotation() * rest_ : rest_;
}
void SwingBone::Reset() {
  if (!Created()) return;
  swung_ = AtRest();
  Owner().SetLocalRotation(rest_);
}

void SwingBone::AfterFrame() {
  const Quat atRest = AtRest();
  // The exponential makes the lag independent of the frame rate: two short frames close the same
  // share as one long one.
  swung_ = Slerp(swung_, atRest, 1 - std::exp(-follow * Time::FrameTime()));
  if (Angle(atRest, swung_) > furthest) swung_ = RotateTowards(atRest, swung_, furthest);
  Owner().SetRotation(swung_);
}
