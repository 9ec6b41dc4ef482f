/*
 * Switches between the table of players and the result pages. While the controller is enabled it
 * listens for the end of the round, which closes the table and opens the pages.
 */
#include "game/match_ui/live_score.h"

#include "engine/ui/widget_animator.h"
#include "game/match/event_handler.h"

void ResultsView::WhenCreated() {
  animator = Get<WidgetAnimator>();
}
void ResultsView::SwitchView(bool gameplayView) {
  // Without an animator on the same object the switch is silently skipped.
  if (animator) animator->SetTrigger(gameplayView ? "StartGameplay" : "StartMenu");
}

void ResultsController::ShowPopupResults() {
  View().PopupResults->SetActive(true);
}
void ResultsController::HidePopupResults() {
  View().PopupResults->SetActive(false);
}
void ResultsController::_OnEnable() {
  kv_EventHandler::OnRoundEnd.Add(this, &ResultsController::ShowPopupResultsHideResultsDM);
}
void ResultsController::_OnDisable() {
  // Must name the same object and method as the Add in _OnEnable.
  kv_EventHandler::OnRoundEnd.Remove(this, &ResultsController::ShowPopupResultsHideResultsDM);
}
void ResultsController::OnUpdate() {}
void ResultsController::ShowPopupResultsHideResultsDM() {
  HidePopupResults();
  View().MatchResults->SetActive(true);
}
