// The values for creating a bot.
#pragma once

#include "game/account/catalogue/morkin_settings.h"
#include "game/framework/rooms/game_modes.h"
#include "game/match/weapons/gun.h"

struct NewBot {
  Team team = Team::All;
  std::string customizationSet = {};  // empty: the look that belongs to the drawn name
  std::string name = "AI";            // "AI", or a name that is already taken: draws a free one
  int deaths = 0, kills = 0, assists = 0, score = 0;
  kv_Gun::weaponType weaponType = kv_Gun::weaponType::Count;  // Count: the template's weapon
  std::string killSignKey = {}, killSignColorKey = {};        // both empty: chosen at random
  int morkinLevel = -1;
  MorkinType morkinType = MorkinType::None;
};
