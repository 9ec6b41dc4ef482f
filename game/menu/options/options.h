// The options. The first page leads to those for controls, sound and display, language and more.
#pragma once

#include "game/menu/shell/menu_page.h"
#include "game/widgets/on_off.h"
#include "game/widgets/options_page.h"

class OptionsView : public MenuPageView {
 public:
  Ref<SceneObject> optionsMainController;
  std::vector<Ref<OptionsPageView>> pages;
};

class OptionsController : public MenuPageController<OptionsView> {
 protected:
  void _OnEnable() override;
  void OnBackBtn() override;  // closes the open options page or, on the first one, the options
};

// The first page.
class OptionsMainView : public UIView {
 public:
  Ref<OptionsController> optionsController;
  OnOff notification;

  Event<Ref<SceneObject>> OnBtnPageClickEvent;
  Event<> OnBtnPlayerProfileClickEvent, OnBtnTutorClickEvent, OnBtnCustomerClickEvent;
  Event<bool> OnSwitchNotificationEvent;

  void OnBtnPageClick(Ref<SceneObject> page) { OnBtnPageClickEvent.Raise(page); }
  void OnBtnPlayerProfileClick() { OnBtnPlayerProfileClickEvent.Raise(); }
  void OnBtnTutorClick() { OnBtnTutorClickEvent.Raise(); }
  void OnBtnCustomerClick() { OnBtnCustomerClickEvent.Raise(); }
  void OnSwitchNotification(bool state) { OnSwitchNotificationEvent.Raise(state); }
};

class OptionsMainController : public UIController<OptionsMainView> {
 protected:
  void _OnEnable() override;

 private:
  void OnBtnPageClick(const Ref<SceneObject>& page);
  void OnBtnPlayerProfileClick();
  void OnBtnTutorClick();
  void OnBtnCustomerClick();  // opens an e-mail to the support
  void OnSwitchNotification(bool state);
};
