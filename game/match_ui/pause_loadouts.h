// The loadout browser of the pause screen. The menu has screens of the same names.
#pragma once

#include "engine/scene/component.h"

namespace PauseLoadouts {

class EquipmentLoadoutController : public Component {};

}
