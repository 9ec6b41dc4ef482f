// A weapon in somebody's hands.
#pragma once

#include "engine/scene/component.h"

class kv_Gun : public Component {
 public:
  enum class weaponType {
    Shotgun,
    Machinegun,
    Sniper,
    Pistol,
    Burst,
    Launcher,
    Knife,
    Count
  };  // names travel

  weaponType typeOfGun = weaponType::Shotgun;  // set by the weapon's template
};
