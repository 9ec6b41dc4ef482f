#include "game/match_ui/match_results.h"

void MatchResultsController::OnStartAnimationFinished() {}
void MatchResultsController::OnBtnPreviosClick() {}
void MatchResultsController::OnBtnNextClick() {}
void MatchResultsController::OnBtnQuitClick() {}
void MatchResultsController::OnBtnNextMatchClick() {}
void MatchResultsController::OnBtnShareClick() {}
void MatchResultsController::OnPaginatorValueChanged(bool) {}
void MatchResultsController::ShowRewardsBottomButton() {}
void MatchResultsController::OnShowGreenQuitButton() {}
bool MatchResultsController::MarkJustUnlocked(int, int) {
  return false;
}
void MatchResultsController::OnCreate() {}
void MatchResultsController::_OnEnable() {}
void MatchResultsController::_OnDisable() {}
