/*
 * Keeps the match results and the number of available boxes that callers hand over, and counts the
 * closed boxes.
 */
#include "game/match_ui/award_boxes.h"

#include "game/match_ui/lootbox.h"

AwardBox::AwardBox(int id, MatchResultsRewardsController& controller)
    : BoxId(id), rewardsController(&controller) {
  FillBox();
}
void AwardBox::FillBox() {}

void MatchResultsRewardsController::UpdateView(std::shared_ptr<MatchResultsInfo> matchResults) {
  mri = std::move(matchResults);
}
void MatchResultsRewardsController::SetAvailableBoxes(int value) {
  availableBoxes = value;
}
// Asks each box anew on every call, so no separate count has to be kept. The entries must not be
// null; an empty list gives 0.
int MatchResultsRewardsController::ClosedBoxesNumber() const {
  return static_cast<int>(std::ranges::count_if(boxes, [](const auto& box) { return box->Closed(); }));
}
void MatchResultsRewardsController::_OnEnable() {}
void MatchResultsRewardsController::_OnDisable() {}
