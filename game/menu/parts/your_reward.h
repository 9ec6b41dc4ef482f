// Shows what the player has just received. The tiles appear one after another.
#pragma once

#include "game/framework/core/popup_manager.h"
#include "game/menu/parts/reward_item_data.h"

class OpeningCrate;
class ScrollView;
class Template;
struct CrateInitSettings;

class PopupYourRewardView : public HidingPopupView {
 public:
  std::vector<CrateOptionItem> DropedItems;  // set this before showing the popup

  std::shared_ptr<Template> tile;  // must have a RewardItemData
  float tilePitch = 0;             // distance between two tiles
  Ref<ScrollView> tiles;
  Ref<SceneObject> defaultTitle, tournamentSkinTitle;

  void ActivateDefaultTitle() { ShowTitle(false); }
  void ActivateTournamentSkinTitle() { ShowTitle(true); }  // shows this title until the popup closes
  void Close() override;

 protected:
  void WhenEnabled() override;

 private:
  void ShowTitle(bool isTournamentSkin);
  Routine Reveal();
};

void ShowRewards(std::vector<CrateOptionItem> items);  // does nothing if there are no items

// Shows a crate that opens before its contents are shown. Pressing anywhere skips the animation.
class PopupCrateView : public HidingPopupView {
 public:
  Ref<OpeningCrate> crate;
  std::vector<CrateOptionItem> DropedItems;  // set this before showing the popup

  void Close() override;  // then shows the contents
};

// Does nothing if there are no items.
void OpenCrate(const CrateInitSettings& crate, std::vector<CrateOptionItem> items);
