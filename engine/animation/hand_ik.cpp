/*
 * Bends a limb of two bones so that its end reaches a goal. BendArm first sets the angle at the
 * elbow, which fixes the distance from shoulder to hand, then swings the whole arm towards the
 * goal. ReachFor turns the hand last, because its rotation is blended from where the arm has left
 * it.
 */
#include "engine/animation/hand_ik.h"

namespace {

// Share of the arm's length: a completely straight arm would lose the direction of its elbow.
constexpr float kNeverStraight = 0.999f;

// The law of cosines, in degrees: sides 3 and 4 with 5 opposite give 90. Rounding can push the
// cosine past 1, where acos has no result, hence the clamp.
float AngleBetweenSides(float one, float other, float opposite) {
  const float cosine = (one * one + other * other - opposite * opposite) / (2 * one * other);
  return std::acos(std::clamp(cosine, -1.0f, 1.0f)) * 180 / kPi;
}

// The axis around which the elbow bends. The lower part of a straight arm is raised forwards.
Vec3 ElbowAxis(const SceneObject& upper, Vec3 toShoulder, Vec3 toHand) {
  const Vec3 axis = glm::cross(toShoulder, toHand);
  if (Length(axis) > 1e-3f * Length(toShoulder) * Length(toHand)) return Normalize(axis);
  const Vec3 along = Normalize(toHand);
  const Vec3 side = ProjectOnPlane(upper.Right(), along);
  return Normalize(Length(side) > 0.1f ? side : ProjectOnPlane(upper.Up(), along));
}

void BendArm(SceneObject& upper, SceneObject& lower, const SceneObject& hand, Vec3 goal) {
  const Vec3 shoulder = upper.Position(), elbow = lower.Position();
  const Vec3 toShoulder = shoulder - elbow, toHand = hand.Position() - elbow;
  const float upperLength = Length(toShoulder), lowerLength = Length(toHand);
  if (upperLength <= 0 || lowerLength <= 0) return;
  const float distance = std::min(Distance(shoulder, goal), (upperLength + lowerLength) * kNeverStraight);
  const float bend = AngleBetweenSides(upperLength, lowerLength, distance) - Angle(toShoulder, toHand);
  lower.SetRotation(AngleAxis(bend, ElbowAxis(upper, toShoulder, toHand)) * lower.Rotation());
  // Reads the hand's position again, because turning the lower bone has just moved it.
  upper.SetRotation(FromTo(hand.Position() - shoulder, goal - shoulder) * upper.Rotation());
}

}

void ReachFor(SceneObject& hand, const HandGoal& goal) {
  SceneObject* lower = hand.Parent();
  SceneObject* upper = lower ? lower->Parent() : nullptr;
  if (upper && goal.positionWeight > 0 && IsFinite(goal.position)) {
    BendArm(*upper, *lower, hand, Lerp(hand.Position(), goal.position, goal.positionWeight));
  }
  if (goal.rotationWeight > 0) hand.SetRotation(Slerp(hand.Rotation(), goal.rotation, goal.rotationWeight));
}
