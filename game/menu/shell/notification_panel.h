// A notice below the bar that goes by itself. While it can be seen, it also watches the upgrades and trials
// that run, ends them when their time is up, and says so.
#pragma once

#include "engine/scene/scene_object.h"
#include "game/menu/parts/item_progress.h"

class Customization;
class LocalizationTextUI;
class MenuHUDController;
class PreviewIcon;
class Text;

class NotificationPanel : public Component {
 public:
  enum class Type { None, Warning, Upgrade, Trial, System };
  // What each kind shows; what it lacks is none.
  struct Notice {
    Ref<SceneObject> object;
    Ref<LocalizationTextUI> desc{}, itemName{};
    Ref<PreviewIcon> itemIcon{};
    Ref<Text> curLevelText{};
  };
  Notice warning, upgrade, trial, system;
  Ref<MenuHUDController> menuHUD;  // whose figures give back what was on trial; may be none
  float hideAfterTime = 7;         // seconds

  // All texts are keys. Nothing is shown while the panel's page is closed.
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
