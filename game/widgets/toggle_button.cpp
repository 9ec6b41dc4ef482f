/*
 * Keeps the state in which of two objects is active, and lets a press turn off the rest of a
 * group. A tap runs Toggle, which changes this button through SetIsOn, raises the click event and
 * then turns off the others. Refresh collects the group in WhenCreated, so buttons added later are
 * missing until it runs again.
 */
#include "game/widgets/toggle_button.h"

ToggleButton& ToggleButton::Build(SceneObject& object) {
  auto& button = object.Add<ToggleButton>();
  button.isOffState = &object.AddChild("Off");
  button.isOnState = &object.AddChild("On");
  button.isOnState->SetActive(false);
  return button;
}

void ToggleButton::WhenCreated() {
  SetIsOn(initialValue);
  Refresh();
}

void ToggleButton::WhenEnabled() {
  if (resetInitialOnEnable) SetIsOn(initialValue);
}

void ToggleButton::WhenTapped(const PointerEvent& event) {
  // Comes before the base call, so OnClick handlers already see the new state.
  if (interactable) Toggle();
  Button::WhenTapped(event);
}

bool ToggleButton::IsOn() const {
  return isOnState && isOnState->ActiveSelf();
}

void ToggleButton::SetIsOn(bool on) {
  // Without a change there is no event, so turning off a group notifies only the buttons that were
  // on.
  if (on == IsOn()) return;
  if (isOnState) isOnState->SetActive(on);
  if (isOffState) isOffState->SetActive(!on);
  OnToggleButtonChanged.Raise(on, ActiveState());
}

void ToggleButton::Refresh() {
  // Kept from the first call on: moving the button later doesn't change its group.
  if (!parent) parent = Owner().Parent();
  allButtonsInGroup.clear();
  if (!parent) return;
  if (searchInChildren) {
    for (ToggleButton* button : parent->GetAllBelow<ToggleButton>()) allButtonsInGroup.push_back(button);
  } else {
    for (const SceneObject* child : parent->Children()) {
      if (auto* button = child->Get<ToggleButton>()) allButtonsInGroup.push_back(button);
    }
  }
}

void ToggleButton::Toggle() {
  if (IsOn() && !allowSwitchOff) return;
  SetIsOn(!IsOn());
  OnToggleButtonClick.Raise(IsOn(), ActiveState());
  if (!parentAsToggleGroup) return;
  if (alwaysRefresh) Refresh();
  const auto group = allButtonsInGroup;  // a copy, because a handler may call Refresh
  for (const auto& button : group) {
    if (button && button.Get() != this) button->SetIsOn(false);
  }
}
