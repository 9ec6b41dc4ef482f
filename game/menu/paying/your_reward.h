// Shows what the player has just received, one tile after the other.
#pragma once

#include "game/menu/paying/reward_item_data.h"
#include "game/menu/shell/shell_popups.h"

class OpeningCrate;
class ScrollView;
class Template;
struct CrateInitSettings;

class PopupYourRewardView : public HidingPopupView {
 public:
  std::vector<CrateOptionItem> DropedItems;  // set before it is shown

  std::shared_ptr<Template> tile;  // carries a RewardItemData
  float tilePitch = 0;             // from one to the next
  Ref<ScrollView> tiles;
  Ref<SceneObject> defaultTitle, tournamentSkinTitle;

  void ActivateDefaultTitle() { ShowTitle(false); }
  void ActivateTournamentSkinTitle() { ShowTitle(true); }  // until it is closed
  void Close() override;

 protected:
  void WhenEnabled() override;

 private:
  void ShowTitle(bool isTournamentSkin);
  Routine Reveal();
};

void ShowRewards(std::vector<CrateOptionItem> items);  // none: shows nothing

// A crate opens before one sees what was in it. A press anywhere goes on at once.
class PopupCrateView : public HidingPopupView {
 public:
  Ref<OpeningCrate> crate;
  std::vector<CrateOptionItem> DropedItems;  // set before it is shown

  void Close() override;  // shows them
};

void OpenCrate(const CrateInitSettings& crate, std::vector<CrateOptionItem> items);  // none: shows nothing
