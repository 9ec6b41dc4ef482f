// The menu's first page.
#pragma once

#include "game/framework/core/ui_controller.h"

class Text;

class HomeView : public UIView {
 public:
  Ref<Text> regionText;
};

class HomeController : public UIController<HomeView> {
 public:
  void UpdateRegionText();  // the region that the player prefers
};
