// A notice below the bar that disappears by itself. While active, this component also watches running
// upgrades and trials, ends them when their time is up, and tells the player.
#pragma once

#include "engine/scene/scene_object.h"
#include "game/menu/upgrades/item_progress.h"

class Customization;
class LocalizationTextUI;
class MenuHUDController;
class PreviewIcon;
class Text;

class NotificationPanel : public Component {
 public:
  enum class Type { None, Warning, Upgrade, Trial, System };
  // The widgets of one kind of notice. Those that it doesn't have are null.
  struct Notice {
    Ref<SceneObject> object;
    Ref<LocalizationTextUI> desc{}, itemName{};
    Ref<PreviewIcon> itemIcon{};
    Ref<Text> curLevelText{};
  };
  Notice warning, upgrade, trial, system;
  Ref<MenuHUDController> menuHUD;  // its characters take off items whose trial has ended; may be null
  float hideAfterTime = 7;         // seconds

  // All texts are text keys. Does nothing but log a warning while the panel is inactive.
  void ShowWarning(const std::string& desc);
  void ShowSystem(const std::string& desc);
  void ShowUpgrade(const std::string& desc, const std::string& itemName, const std::string& iconName,
                   int level, bool weapon);
  void ShowTrial(const std::string& desc, const std::string& itemName, const std::string& iconName,
                 bool weapon);

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  void Switch(Type type);
  Notice* Show(Type type, const std::string& desc);
  Routine HidePanel();
  void CheckStatus();
  void OnUpgradeEnded(const ItemProgress::Id& id);
  Routine TellOfUpgrade(ItemProgress::Id id);
  void OnTrialEnded(const ItemProgress::Id& id);
  void UpdateCharacter(const Ref<Customization>& customization);
};
