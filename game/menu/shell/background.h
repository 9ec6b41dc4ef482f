// The pictures behind the menu's pages: one for the first page, one for equipment, one for the store's first
// page, and one for all others. Each page requests its own when it opens.
#pragma once

#include "engine/base/event.h"
#include "engine/base/fields.h"
#include "game/framework/core/ui_controller.h"

class BackgroundView : public UIView {
 public:
  Event<> OnBtnEquipmentShowClickEvent, OnBtnCommonShowClickEvent, OnBtnHomeShowClickEvent;
  Event<> OnBtnMainPageShowClickEvent, OnBtnHideAllEvent;
  Ref<SceneObject> _canvasHome, _canvasEquipment, _canvasCommon, _canvasMainPage;
  Ref<SceneObject> bgCareer, bgTournament;  // shown in the career or in tournaments

  // Each of these hides the other backgrounds.
  void OnHomeShowClick();
  void OnEquipmentShowClick();
  void OnCommonShowClick();
  void OnMainPageShowClick() { OnBtnMainPageShowClickEvent.Raise(); }
  void OnHideAllClick() { OnBtnHideAllEvent.Raise(); }

  FIELDS(BackgroundView, _canvasHome, _canvasEquipment, _canvasCommon, _canvasMainPage, bgCareer,
         bgTournament)
};

class BackgroundController : public UIController<BackgroundView> {
 public:
  void SwitchTournamentBG(bool tournament);

 protected:
  void _OnEnable() override;

 private:
  void OnHideAllBtn();
  void OnHomeShowBtn() { View()._canvasHome->SetActive(true); }
  void OnEquipmentShowBtn() { View()._canvasEquipment->SetActive(true); }
  void OnCommonShowBtn() { View()._canvasCommon->SetActive(true); }
  void OnMainPageShowBtn();
};
