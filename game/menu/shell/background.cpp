/*
 * Switches the canvases behind the menu's pages. The view's click methods raise events, and the
 * controller handles them once it has been enabled. For home, equipment and common, the view
 * raises the event that hides everything and then the one that shows a canvas; for the main page,
 * the controller's handler does both.
 */
#include "game/menu/shell/background.h"

void BackgroundView::OnHomeShowClick() {
  // Must come first: raised afterwards, it would hide the canvas just shown.
  OnHideAllClick();
  OnBtnHomeShowClickEvent.Raise();
}
void BackgroundView::OnEquipmentShowClick() {
  OnHideAllClick();
  OnBtnEquipmentShowClickEvent.Raise();
}
void BackgroundView::OnCommonShowClick() {
  OnHideAllClick();
  OnBtnCommonShowClickEvent.Raise();
}

void BackgroundController::_OnEnable() {
  BackgroundView& view = View();
  view.OnBtnHideAllEvent.Hear(this, &BackgroundController::OnHideAllBtn);
  view.OnBtnHomeShowClickEvent.Hear(this, &BackgroundController::OnHomeShowBtn);
  view.OnBtnEquipmentShowClickEvent.Hear(this, &BackgroundController::OnEquipmentShowBtn);
  view.OnBtnCommonShowClickEvent.Hear(this, &BackgroundController::OnCommonShowBtn);
  view.OnBtnMainPageShowClickEvent.Hear(this, &BackgroundController::OnMainPageShowBtn);
}

void BackgroundController::SwitchTournamentBG(bool tournament) {
  View().bgCareer->SetActive(!tournament);
  View().bgTournament->SetActive(tournament);
}

void BackgroundController::OnHideAllBtn() {
  const BackgroundView& view = View();
  for (const auto& canvas :
       {view._canvasHome, view._canvasCommon, view._canvasEquipment, view._canvasMainPage})
    canvas->SetActive(false);
}

void BackgroundController::OnMainPageShowBtn() {
  OnHideAllBtn();
  View()._canvasMainPage->SetActive(true);
}
