/*
 * Keeps a box's state in two independent flags, closed and locked. Init shuts the box but leaves
 * the lock as it was.
 */
#include "game/match_ui/lootbox.h"

void LootboxView::UpdateView(const AwardBox::AwardItem&, const std::string&, bool) {}
void LootboxView::HideAll() {}

void LootboxController::Init(int id, MatchResultsRewardsController& controller) {
  currentId = id;
  rewardsController = &controller;
  SetClosed(true);
}
void LootboxController::SetClosed(bool value) {
  closed = value;
}
void LootboxController::SetLocked(bool value) {
  locked = value;
}
void LootboxController::OnUnlockMorePressed() {
  // An opened box, or one already unlocked, ignores the press.
  if (locked && closed) SetLocked(false);
}
void LootboxController::OnLootboxClick() {}
void LootboxController::Reward() {}
