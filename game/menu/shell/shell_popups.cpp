#include "game/menu/shell/shell_popups.h"

void PopupsRegistrator::WhenCreated() {
  for (PopupView* popup : Owner().GetAllBelow<PopupView>(true)) {
    if (!popup->Owner().ActiveSelf()) PopupManager::Instance()->RegisterPopup(popup);
  }
}
