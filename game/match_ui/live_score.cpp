#include "game/match_ui/live_score.h"

#include "engine/ui/widget_animator.h"

void ResultsView::WhenCreated() {
  animator = Get<WidgetAnimator>();
}
void ResultsView::SwitchView(bool gameplayView) {
  if (animator) animator->SetTrigger(gameplayView ? "StartGameplay" : "StartMenu");
}

void ResultsController::ShowPopupResults() {
  View().PopupResults->SetActive(true);
}
void ResultsController::HidePopupResults() {
  View().PopupResults->SetActive(false);
}
void ResultsController::_OnEnable() {}
void ResultsController::_OnDisable() {}
void ResultsController::OnUpdate() {}
void ResultsController::ShowPopupResultsHideResultsDM() {}
