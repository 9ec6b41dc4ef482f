/*
 * Shifts the left hand's weight each time the animator reports OnHandIk; without an IKRoot, the
 * weight still changes but the hand isn't touched.
 */
#include "game/match/player/ik_control.h"

#include "engine/animation/animator.h"
#include "engine/time/time.h"

void IKControl::WhenStarted() {
  animator = Get<Animator>();
  if (animator) animator->OnHandIk.Add(this, &IKControl::ReachForGrip);
}

void IKControl::ReachForGrip() {
  if (!ikActive) return;
  Weight = MoveTowards(Weight, AttackTarget ? 1.0f : 0.0f, Time::FrameTime());
  if (!IKRoot) return;
  animator->leftHand.position = IKRoot->Position();
  animator->leftHand.positionWeight = Weight;
}
