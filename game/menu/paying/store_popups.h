// The store's popups that other parts of the game open.
#pragma once

#include "game/menu/parts/your_reward.h"
#include "game/menu/paying/not_enough_currency.h"
#include "game/menu/paying/pack_info.h"
