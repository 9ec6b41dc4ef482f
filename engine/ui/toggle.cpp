/*
 * Holds a switch's state and, when one in a group is turned on, turns the others off through their
 * own SetOn().
 */
#include "engine/ui/toggle.h"

Toggle* ToggleGroup::On() const {
  for (const Ref<Toggle>& toggle : toggles_) {
    if (toggle && toggle->IsOn()) return toggle.Get();
  }
  return nullptr;
}

void Toggle::SetGroup(ToggleGroup* group) {
  if (group_) std::erase(group_->toggles_, Ref<Toggle>(this));
  group_ = group;
  if (!group) return;
  std::erase(group->toggles_, nullptr);
  group->toggles_.emplace_back(this);
}

void Toggle::SetOn(bool on) {
  if (on == on_) return;
  on_ = on;
  if (on && group_) {
    // Loops over a copy, because a handler of OnChanged may call SetGroup() and change the list.
    for (const Ref<Toggle>& other : std::vector(group_->toggles_)) {
      if (other && other.Get() != this) other->SetOn(false);
    }
  }
  OnChanged.Raise(on);
}

void Toggle::WhenTapped(const PointerEvent&) {
  if (interactable && !(on_ && group_)) SetOn(!on_);
}
