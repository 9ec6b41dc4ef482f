// Shared by the shots of bots and the blows of monsters.
#pragma once

#include "game/match/ai/tasks/unit_task.h"
#include "game/match/damage_info.h"

class UnitAttack : public UnitAction {
 protected:
  // Damages the enemy, unless it is on the same side, and lets the gun show the shot. `hit` needs the damage,
  // the hit point and the weapon's icon. Afterwards, either of them may be dead, and its behaviour tree may
  // already belong to another unit.
  void Hit(const kv_OnDamageInfo& hit);
};
