// Shows what an item needs for its next level or, during an upgrade, the remaining time and ways to shorten
// it.
#pragma once

#include "game/menu/equipment/info_panel.h"

class Button;

template <class Gear>
class UpgradePanel : public Component {
 public:
  // Only one of these is shown.
  Ref<SceneObject> progressSection, readySection, upgradingSection, maximumUpgradeLevel;
  Ref<Text> progressText;  // "31 / 50": the skill, which only weapons need
  Ref<LocalizationTextUI> upgradeValueText, readyUpgradeValueText;  // {0}: how much the next level adds
  Ref<Text> countDownText, upgradeNowPriceText;
  Ref<LocalizationTextUI> AccelerateForFreeTitle;  // {0}: how many minutes a video saves
  Ref<Button> AccelerateForFreeButton, UpgradeNowButton;

  void UpdateView(ItemInfoPanel<Gear>& panel);
  bool InProgress() const { return upgradingSection->ActiveSelf(); }
  bool CanUpgrade() const { return canUpgrade; }

  void OnUpgradeButtonClick();  // opens the popup that starts the upgrade, even if something is missing
  void OnAccelerateButtonClick();
  void OnUpgradeNowButtonClick();

 protected:
  void WhenEnabled() override;
  void EachFrame() override;

 private:
  void ShowSection(const Ref<SceneObject>& section);  // hides the others; null hides all
  template <class Upgrade>
  void ShowRunning(const BaseItemState& state, const Upgrade& next);
  void OnRewardedVideoIsNotReady();

  Ref<ItemInfoPanel<Gear>> curInfoPanel;
  bool canUpgrade = false;
};

using WeaponGeneralInfoUpgradePanel = UpgradePanel<WeaponGear>;
using ArmorGeneralInfoUpgradePanel = UpgradePanel<ArmorGear>;
