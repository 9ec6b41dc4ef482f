// What the views of the menu's pages share. A page opens by activating its controller's object, and only its
// own back handler closes it.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/ui_controller.h"

class BackgroundView;
class HomeController;

class MenuPageView : public UIView {
 public:
  Event<> OnBtnBackClickEvent;
  void OnBtnBackClick() { OnBtnBackClickEvent.Raise(); }

  Ref<BackgroundView> _backgroundCanvas;  // behind all pages
  Ref<::HomeController> _homeController;  // the first page
};
