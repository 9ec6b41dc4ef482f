// The match's event hub.
#pragma once

#include "engine/base/event.h"

class kv_EventHandler {
 public:
  inline static Event<std::string, int> OnUpdateSlot;  // a consumable's name and its uses left

  static void UpdateSlotEvent(const std::string& name, int count) { OnUpdateSlot.Raise(name, count); }
};
