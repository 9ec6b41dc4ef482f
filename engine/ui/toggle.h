// A switch that is on or off, alone or as the only one of a group.
#pragma once

#include "engine/ui/widget.h"

class Toggle;

class ToggleGroup : public Widget {
 public:
  ToggleGroup() : Widget(false) {}
  Toggle* On() const;  // the one that is on, or none
  const std::vector<Ref<Toggle>>& Toggles() const { return toggles_; }

 private:
  friend class Toggle;
  std::vector<Ref<Toggle>> toggles_;
};

class Toggle : public Widget {
 public:
  bool interactable = true;
  Event<bool> OnChanged;  // also when code changes it, inside the call

  bool IsOn() const { return on_; }
  void SetOn(bool on);  // turning on first turns the others of the group off
  ToggleGroup* Group() const { return group_.Get(); }
  void SetGroup(ToggleGroup* group);

 protected:
  bool Listens(Gesture gesture) const override {
    return gesture == Gesture::Press || Widget::Listens(gesture);
  }
  void WhenTapped(const PointerEvent& event) override;  // the one that is on in a group stays on

 private:
  Ref<ToggleGroup> group_;
  bool on_ = false;
};
