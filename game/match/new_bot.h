// What a bot is made of, or made anew.
#pragma once

#include "game/ai/morkin_settings.h"
#include "game/match/game_modes.h"
#include "game/weapons/gun.h"

struct NewBot {
  Team team = Team::All;
  std::string customizationSet = {};  // none: that of the name drawn
  std::string name = "AI";            // draws a free one, as does a name that somebody bears
  int deaths = 0, kills = 0, assists = 0, score = 0;
  kv_Gun::weaponType weaponType = kv_Gun::weaponType::Count;  // Count: the template's
  std::string killSignKey = {}, killSignColorKey = {};        // none: drawn
  int morkinLevel = -1;
  MorkinType morkinType = MorkinType::None;
};
