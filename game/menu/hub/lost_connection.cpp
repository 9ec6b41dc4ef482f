#include "game/menu/hub/lost_connection.h"

#include "engine/base/text.h"
#include "engine/ui/text.h"
#include "game/menu/hub/main_scene_connection.h"

void PopupLostConnectionController::_OnEnable() {
  View().OnBtnReconnectClickEvent.Hear(this, &PopupLostConnectionController::OnBtnReconnectClick);
  View().Title->text = Format("ERROR {0} .", MainSceneConnection::LastDisconnectCause);
}

void PopupLostConnectionController::OnBtnReconnectClick() {
  mainSceneConnection->Reconnection(0);
  View().Owner().SetActive(false);
}
