// The panel that slides in below the menu button.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/ui_controller.h"

// Turns button presses into events, so that the listeners decide what happens; only quitting is
// carried out by the view itself.
class SidebarMenuView : public UIView {
 public:
  Ref<SceneObject> replayKitController;  // the recorder's settings
  Ref<SceneObject> btnReplayKit;
  Event<> OnBtnDailyBonusClickEvent, OnBtnSettingsClickEvent, OnBtnTutorClickEvent, OnBtnReplayKitClickEvent;

  void OnBtnDailyBonusClick() { OnBtnDailyBonusClickEvent.Raise(); }
  void OnBtnSettingsClick() { OnBtnSettingsClickEvent.Raise(); }
  void OnBtnTutorClick() { OnBtnTutorClickEvent.Raise(); }
  void OnBtnReplayKitClick() { OnBtnReplayKitClickEvent.Raise(); }
  void OnBtnQuitClick();
};

class SidebarMenuController : public UIController<SidebarMenuView> {
 public:
  void Close() { Owner().SetActive(false); }

 protected:
  // Checks for screen recording each time the panel is enabled, so a change in availability shows
  // at the next opening.
  void _OnEnable() override;
};
