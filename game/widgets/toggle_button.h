// A button with two states, alone or in a group.
#pragma once

#include "engine/ui/button.h"

// A press toggles it and then raises OnClick, like any button.
class ToggleButton : public Button {
 public:
  Ref<SceneObject> isOnState, isOffState;  // the active one determines the state
  bool parentAsToggleGroup = true;  // turning it on by a press turns off the other buttons of its group
  bool allowSwitchOff = false;      // whether a press can turn it off
  Ref<SceneObject> parent;          // the root of the group; null: the button's own parent
  bool searchInChildren = true;     // false: the group is only the root's direct children
  bool alwaysRefresh = false;       // set this if the group changes while in use
  bool initialValue = false;        // set in WhenCreated, so change this if you call SetIsOn earlier
  bool resetInitialOnEnable = false;

  // Arguments: the new state, and the object that shows it.
  Event<bool, Ref<SceneObject>> OnToggleButtonClick;    // raised after a press that changed the state
  Event<bool, Ref<SceneObject>> OnToggleButtonChanged;  // raised after any change of the state

  static ToggleButton& Build(SceneObject& object);  // adds two empty state objects

  bool IsOn() const;
  void SetIsOn(bool on);  // doesn't affect the rest of the group
  Ref<SceneObject> ActiveState() const { return IsOn() ? isOnState : isOffState; }
  void Toggle();
  void Refresh();  // searches for the buttons of the group again

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenTapped(const PointerEvent& event) override;

 private:
  std::vector<Ref<ToggleButton>> allButtonsInGroup;
};
