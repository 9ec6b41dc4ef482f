// Shows how many of a consumable item are left. Each slot has two states with a counter each: one for
// available items, one for none. The hidden counter receives no events, so the visible one passes the new
// number on when the state changes.
#pragma once

#include "engine/scene/component.h"

class Text;

class SlotView : public Component {
 public:
  Ref<Text> labelValue;
  std::string slotName;                        // "MedKit" or "Grenade"
  Ref<SceneObject> enableState, disableState;  // the two states; may be null

  int CurrentValue() const { return currentValue; }
  // A negative value hides all counters, regardless of their name.
  void OnUpdateSlot(const std::string& name, int value);

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  void Listen(bool listen);
  static void HandOver(SceneObject& look, const std::string& name, int value);

  int currentValue = 0;
  bool isSubscribedOnUpdateSlot = false;
};
