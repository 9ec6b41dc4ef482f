// A button with two states, alone or as one of a group.
#pragma once

#include "engine/ui/button.h"

// A press toggles it and then raises OnClick, as with any button.
class ToggleButton : public Button {
 public:
  Ref<SceneObject> isOnState, isOffState;  // the one that is shown tells the state
  bool parentAsToggleGroup = true;         // a press that turns it on turns the others of its group off
  bool allowSwitchOff = false;             // by a press
  Ref<SceneObject> parent;                 // the group's root; none: the button's own parent
  bool searchInChildren = true;            // all shown ones below the root; off: its direct children's alone
  bool alwaysRefresh = false;              // the group changes while it is in use
  bool initialValue = false;               // taken on at the first waking; a row filled before sets it, too
  bool resetInitialOnEnable = false;

  // The new state, and the object that shows it.
  Event<bool, Ref<SceneObject>> OnToggleButtonClick;    // by a press that changes it
  Event<bool, Ref<SceneObject>> OnToggleButtonChanged;  // by anything

  static ToggleButton& Build(SceneObject& object);  // with two empty state objects

  bool IsOn() const;
  void SetIsOn(bool on);  // leaves the group alone
  Ref<SceneObject> ActiveState() const { return IsOn() ? isOnState : isOffState; }
  void Toggle();
  void Refresh();  // finds the group's buttons anew

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenTapped(const PointerEvent& event) override;

 private:
  std::vector<Ref<ToggleButton>> allButtonsInGroup;
};
