// Shows on the first page whether a boost is active, and leads to those on sale.
#pragma once

#include "game/framework/core/ui_controller.h"
#include "services/backend/records/item_settings.h"

class Image;
class MenuHUDView;

class BoostsMainView : public UIView {
 public:
  BoostTypes _boostType = BoostTypes::Exp;  // only Exp or Dmg
  Ref<MenuHUDView> _menuHUD;
  Ref<Image> _progress;                 // shows how much of the boost's time is left
  Ref<SceneObject> _inactive, _active;  // only one of them is shown
};

class BoostsMainController : public UIController<BoostsMainView> {
 public:
  void OnMoveToBoosts();  // opens the shop's tab for boosts

 protected:
  void _OnEnable() override;

 private:
  void CheckBoostTime();
};
