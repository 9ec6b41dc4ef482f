// What a bot's shots and a monster's blows have in common.
#pragma once

#include "game/ai/tasks/unit_task.h"
#include "game/weapons/damage_info.h"

class UnitAttack : public UnitAction {
 protected:
  bool HasFreeLine(float reach) const;  // to the enemy, over so many metres

  // Does the enemy harm and lets the gun show it. The record says how much, where and with what icon; nobody
  // hurts a bot of his own side. Afterwards anyone may be dead, and his tree another's.
  void Hit(const kv_OnDamageInfo& hit);
};
