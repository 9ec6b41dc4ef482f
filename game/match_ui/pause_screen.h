// The match's pause screen.
#pragma once

#include "engine/ui/canvas_group.h"
#include "game/framework/core/ui_controller.h"

class EquipmentLoadoutController : public Component {};  // the loadout browser on it

class PauseView : public UIView {
 public:
  Ref<::CanvasGroup> canvasGroup;  // none: the one on the view's own object
  Ref<::EquipmentLoadoutController> equipmentLoadoutController;

  ::CanvasGroup* CanvasGroup() {
    if (!canvasGroup) canvasGroup = Get<::CanvasGroup>();
    return canvasGroup.Get();
  }
  ::EquipmentLoadoutController* EquipmentLoadoutController() const {
    return equipmentLoadoutController.Get();
  }
};

class PauseController : public UIController<PauseView> {};
