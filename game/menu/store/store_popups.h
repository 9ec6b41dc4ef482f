// The store's popups that others show.
#pragma once

#include "game/menu/store/not_enough_currency.h"
#include "game/menu/store/pack_info.h"
#include "game/menu/store/your_reward.h"
