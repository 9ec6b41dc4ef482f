/*
 * Registers how clips and controllers are made from JSON, and adds the update of all animators to
 * the frame.
 */
#include "engine/animation/animation.h"

#include "engine/animation/animator_step.h"
#include "engine/scene/frame.h"
#include "engine/storage/json_kind.h"

void StartAnimation() {
  Resources::AddJsonKind<AnimationClip>({"length"}, AnimationClip::FromJson);
  Resources::AddJsonKind<AnimatorController>({"layers", "controller"}, AnimatorController::FromJson);
  Frame::At(Phase::Animation, AnimatorStep::RunAll);
}
