/*
 * Adds nothing to the scene: each function ignores its argument and returns an empty Ref.
 */
#include "content/match_ui/boxes.h"

#include "engine/ui/widget_animator.h"

Ref<WidgetAnimator> AddAwardBoxes(SceneObject&) {
  return {};
}
Ref<WidgetAnimator> AddTournamentRewards(SceneObject&) {
  return {};
}
Ref<WidgetAnimator> AddMonsterRewards(SceneObject&) {
  return {};
}
