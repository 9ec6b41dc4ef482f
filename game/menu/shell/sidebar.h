// The panel that slides in below the menu button.
#pragma once

#include "game/framework/core/ui_controller.h"

class SidebarMenuView : public UIView {};

class SidebarMenuController : public UIController<SidebarMenuView> {
 public:
  void Close() { Owner().SetActive(false); }
};
