// The count of a consumable. Each slot has two looks, one for none left, and a counter on each; the one that
// is hidden hears nothing, so the other hands over.
#pragma once

#include "engine/scene/component.h"

class Text;

class SlotView : public Component {
 public:
  Ref<Text> labelValue;
  std::string slotName;                        // "MedKit", "Grenade"
  Ref<SceneObject> enableState, disableState;  // may be absent: the two looks

  int CurrentValue() const { return currentValue; }
  void OnUpdateSlot(const std::string& name, int value);  // below 0: all counters hide, whatever the name

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  void Listen(bool listen);
  static void HandOver(SceneObject& look, const std::string& name, int value);

  int currentValue = 0;
  bool isSubscribedOnUpdateSlot = false;
};
