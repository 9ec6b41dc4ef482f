// Now and then an armed opponent throws a grenade at an enemy whom it sees at the right distance.
#pragma once

#include "game/ai/tasks/unit_attack.h"

class GrenadeAttack : public UnitAttack {
 public:
  float chance = 0.05f;              // each time the tree comes here
  float nearest = 8, farthest = 14;  // metres
  FIELDS_AFTER(UnitTask<Action>, GrenadeAttack, chance, nearest, farthest)

 protected:
  TaskResult EachTick() override;

 private:
  bool MayThrow() const;
};
