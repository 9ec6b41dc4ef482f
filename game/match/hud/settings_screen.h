// The settings page of a match. Covers the pause screen, and returns to the page that opened it.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/ui_controller.h"

class OptionsControlsController;
class PauseController;
class ReplayKitInfo;

class SettingsView : public UIView {
 public:
  Ref<ReplayKitInfo> btnBroadcast, btnRecord;
  Ref<::OptionsControlsController> optionsControlsController;
  Ref<::PauseController> pauseController;  // null: the first one in the scene
  Event<> OnBackBtnClickEvent;

  ReplayKitInfo* BtnReplayKitBroadcast() const;
  ReplayKitInfo* BtnReplayKitRecord() const;
  ::OptionsControlsController* OptionsControlsController() const;
  ::PauseController* PauseController();  // may be null

  // Called by buttons.
  void OnBackBtnClick() { OnBackBtnClickEvent.Raise(); }
  void AutoAttack_On() { SetAutoAttack(true); }
  void AutoAttack_Off() { SetAutoAttack(false); }
  void AutoAim_On() { SetAutoAim(true); }
  void AutoAim_Off() { SetAutoAim(false); }

 private:
  static void SetAutoAttack(bool on);
  static void SetAutoAim(bool on);
};

class SettingsController : public UIController<SettingsView> {
 public:
  void SetPreviousPage(SceneObject* page) { _previousPage = page; }  // shown again when this one closes
  void OnBtnBack();

 protected:
  void _OnEnable() override;
  void _OnDisable() override;

 private:
  void OnBackKey();
  void ShowPauseScreen(bool show);
  Ref<SceneObject> _previousPage;
};
