// A page of the menu. It opens when its object is activated and closes when that is deactivated. The page
// below it is inactive in the meantime, and returns afterwards.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/ui_controller.h"
#include "game/menu/shell/background.h"
#include "game/menu/shell/menu_pages.h"

class MenuPageView : public UIView {
 public:
  Event<> OnBtnBackClickEvent;
  void OnBtnBackClick() { OnBtnBackClickEvent.Raise(); }

  void (BackgroundView::*background)() = &BackgroundView::OnCommonShowClick;  // shown behind the page
};

template <class TView>
class MenuPageController : public UIController<TView> {
 protected:
  virtual void OnBackBtn() { this->Owner().SetActive(false); }

  void WhenEnabled() override {
    this->View().OnBtnBackClickEvent.Hear(this, &MenuPageController::OnBackBtn);
    if (auto* pages = MenuPages::Of(*this)) pages->Enter(this->View());
    this->_OnEnable();
  }
  void WhenDisabled() override {
    this->_OnDisable();
    if (auto* pages = MenuPages::Of(*this)) pages->Leave(this->View());
  }
};
