// Sometimes makes an armed bot throw a grenade at an enemy that it sees at the right distance.
#pragma once

#include "game/match/ai/tasks/unit_attack.h"

class GrenadeAttack : public UnitAttack {
 public:
  float chance = 0.05f;              // probability each time the tree runs this task
  float nearest = 8, farthest = 14;  // metres
  FIELDS_AFTER(UnitTask<Action>, GrenadeAttack, chance, nearest, farthest)

 protected:
  TaskResult EachTick() override;

 private:
  bool MayThrow() const;
};
