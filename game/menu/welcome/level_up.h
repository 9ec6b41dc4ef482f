// A new level, and what it has brought: once for each level that a match has won, one after the other. What
// the levels have opened comes with the last one.
#pragma once

#include "engine/base/fields.h"
#include "game/menu/parts/rows.h"
#include "game/menu/shell/shell_popups.h"
#include "game/menu/welcome/item_card.h"

class ScrollBar;
class ScrollView;

class PopupNewExperienceLevelView : public HidingPopupView {
 public:
  Ref<Text> CurLevelText, CurTotalProgressText, NeededTotalProgressText, NextLevelText;
  Ref<ScrollBar> progressBar;
  Ref<ScrollView> scroll;
  float cardPitch = 0;             // from card to card: the row is as wide as those that are seen at once
  Ref<SceneObject> maskGradients;  // tells that the row goes on
  Rows<ItemCardUnlock> cards;

  // Set by MenuNews.
  OrderedMap<std::string, int> vc;      // this level's reward: the currency's code and the amount
  int NewExperienceLevelCounter = 0;    // further levels that follow
  std::function<void()> LevelUpReward;  // asks for the next level's reward

  void Close() override;
  void ShowCards();

  FIELDS(PopupNewExperienceLevelView, CurLevelText, CurTotalProgressText, NeededTotalProgressText,
         NextLevelText, progressBar, scroll, maskGradients)

 protected:
  void WhenEnabled() override;

 private:
  void UpdateLevel();
  std::vector<ItemCardUnlock::Card> Cards() const;
  Routine ShowItemsAnimation();
};
