// The common part of the options pages. Each hides the options' first page while it is open, and leads back
// to it.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/ui_controller.h"

class OptionsPageView : public UIView {
 public:
  Ref<SceneObject> optionsMainController;  // the first page; may be null
  Event<> OnBtnBackClickEvent;
  void OnBtnBackClick() { OnBtnBackClickEvent.Raise(); }
};

template <std::derived_from<OptionsPageView> View>
class OptionsPageController : public UIController<View> {
 public:
  void Close() { this->Owner().SetActive(false); }

 protected:
  void _OnEnable() override {
    View& view = this->View();
    if (view.optionsMainController) view.optionsMainController->SetActive(false);
    view.OnBtnBackClickEvent.Hear(this, &OptionsPageController::Close);
  }
  void _OnDisable() override {
    if (const auto& main = this->View().optionsMainController) main->SetActive(true);
  }
};
