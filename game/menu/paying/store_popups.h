// The store's popups that others show.
#pragma once

#include "game/menu/paying/not_enough_currency.h"
#include "game/menu/paying/pack_info.h"
#include "game/menu/paying/your_reward.h"
