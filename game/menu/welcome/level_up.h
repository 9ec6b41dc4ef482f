// Tells the player about a new level and its reward. Appears once for each level gained in a match. The last
// one also shows all items that these levels have unlocked.
#pragma once

#include "engine/base/fields.h"
#include "engine/base/ordered_map.h"
#include "game/framework/core/popup_manager.h"
#include "game/menu/parts/rows.h"
#include "game/menu/welcome/item_card.h"

class ScrollBar;
class ScrollView;
class Text;

class PopupNewExperienceLevelView : public HidingPopupView {
 public:
  Ref<Text> CurLevelText, CurTotalProgressText, NeededTotalProgressText, NextLevelText;
  Ref<ScrollBar> progressBar;
  Ref<ScrollView> scroll;
  float cardPitch = 0;             // distance between two cards; decides how wide the row is
  Ref<SceneObject> maskGradients;  // shows that the row continues
  Rows<ItemCardUnlock> cards;

  // Set by MenuNews.
  OrderedMap<std::string, int> vc;      // this level's reward: the amount for each currency
  int NewExperienceLevelCounter = 0;    // number of levels still to be shown after this one
  std::function<void()> LevelUpReward;  // requests the next level's reward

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
