// A switch that is on or off. In a group, only one can be on.
#pragma once

#include "engine/ui/widget.h"

class Toggle;

class ToggleGroup : public Widget {
 public:
  ToggleGroup() : Widget(false) {}
  Toggle* On() const;  // the one that is on, or null
  const std::vector<Ref<Toggle>>& Toggles() const { return toggles_; }

 private:
  friend class Toggle;
  std::vector<Ref<Toggle>> toggles_;
};

class Toggle : public Widget {
 public:
  bool interactable = true;
  Event<bool> OnChanged;  // raised by any change, during the call that causes it

  bool IsOn() const { return on_; }
  void SetOn(bool on);  // true first turns off the others in the group
  ToggleGroup* Group() const { return group_.Get(); }
  void SetGroup(ToggleGroup* group);

 protected:
  bool Listens(Gesture gesture) const override {
    return gesture == Gesture::Press || Widget::Listens(gesture);
  }
  void WhenTapped(const PointerEvent& event) override;  // in a group, tapping the one that is on does nothing

 private:
  Ref<ToggleGroup> group_;
  bool on_ = false;
};
