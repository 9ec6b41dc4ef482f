// Tells the player that the connection is lost, and restores it.
#pragma once

#include "game/account/connection_popups.h"
#include "game/framework/core/ui_controller.h"

class MainSceneConnection;

class PopupLostConnectionController : public UIController<PopupLostConnectionView> {
 public:
  Ref<MainSceneConnection> mainSceneConnection;

 protected:
  void _OnEnable() override;

 private:
  void OnBtnReconnectClick();
};
