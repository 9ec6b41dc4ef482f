/*
 * Hands out and replaces the figure's animator and hands out its root node. Both are held as
 * references, so callers must expect null; the hooks around them do nothing.
 */
#include "game/player/player_animator.h"

#include "engine/animation/animator.h"

void kv_PlayerAnimator::WhenEnabled() {}
void kv_PlayerAnimator::WhenStarted() {}
void kv_PlayerAnimator::WhenDisabled() {}
void kv_PlayerAnimator::EachFrame() {}
void kv_PlayerAnimator::AfterFrame() {}
void kv_PlayerAnimator::SetupSegments() {}
void kv_PlayerAnimator::OnCharacterChanged(const std::string&) {}

SceneObject* kv_PlayerAnimator::RootNode() {
  return rootNode.Get();
}
Animator* kv_PlayerAnimator::Anim() {
  return anim.Get();
}
void kv_PlayerAnimator::SetAnim(Animator* animator) {
  anim = animator;
}
