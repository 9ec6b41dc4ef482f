// The way to the next level: what it needs, the time that it takes, and how to shorten it.
#pragma once

#include "game/menu/equipment/info_panel.h"

class Button;

template <class Gear>
class UpgradePanel : public Component {
 public:
  // One of these four is shown.
  Ref<SceneObject> progressSection, readySection, upgradingSection, maximumUpgradeLevel;
  Ref<Text> progressText;                                           // "31 / 50"; weapons alone need skill
  Ref<LocalizationTextUI> upgradeValueText, readyUpgradeValueText;  // what the next level adds, as {0}
  Ref<Text> countDownText, upgradeNowPriceText;
  Ref<LocalizationTextUI> AccelerateForFreeTitle;  // the minutes that a video saves, as {0}
  Ref<Button> AccelerateForFreeButton, UpgradeNowButton;

  void UpdateView(ItemInfoPanel<Gear>& panel);
  bool InProgress() const { return upgradingSection->ActiveSelf(); }
  bool CanUpgrade() const { return canUpgrade; }

  void OnUpgradeButtonClick();  // to the popup that starts it, also while something lacks
  void OnAccelerateButtonClick();
  void OnUpgradeNowButtonClick();

 protected:
  void WhenEnabled() override;
  void EachFrame() override;

 private:
  void ShowSection(const Ref<SceneObject>& section);  // or none
  template <class Upgrade>
  void ShowRunning(const BaseItemState& state, const Upgrade& next);
  void OnRewardedVideoIsNotReady();

  Ref<ItemInfoPanel<Gear>> curInfoPanel;
  bool canUpgrade = false;
};

using WeaponGeneralInfoUpgradePanel = UpgradePanel<WeaponGear>;
using ArmorGeneralInfoUpgradePanel = UpgradePanel<ArmorGear>;
