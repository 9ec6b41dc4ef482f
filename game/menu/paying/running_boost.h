// Which boosts run, and the first page's sign of one.
#pragma once

#include "game/framework/core/ui_controller.h"
#include "services/backend/records.h"
#include "services/backend/records/item_settings.h"

class Image;
class MenuHUDView;

// The player's boost of this kind that runs longest; Temp: of any kind. None: no such boost runs.
const InventoryItem* RunningBoost(BoostTypes type);

class BoostsMainView : public UIView {
 public:
  BoostTypes _boostType = BoostTypes::Exp;  // or Dmg
  Ref<MenuHUDView> _menuHUD;
  Ref<Image> _progress;                 // the share of its time that is left
  Ref<SceneObject> _inactive, _active;  // one of them is shown
};

class BoostsMainController : public UIController<BoostsMainView> {
 public:
  void OnMoveToBoosts();  // where the shop sells them

 protected:
  void _OnEnable() override;

 private:
  void CheckBoostTime();
};
