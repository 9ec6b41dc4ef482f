// Sends data about bots to all games: their identity when they are created, and later their results.
#pragma once

#include "engine/base/fields.h"

class kv_AISync;

// The data with which a bot or a monster is instantiated.
struct BotData {
  std::string marker = "Bot", name;
  int settingsIndex = 0;
  int team = 0;  // the number of a ::Team value
  int deaths = 0, kills = 0, assists = 0, score = 0;
  std::string killSignKey, killSignColorKey;
  std::string look;  // empty or "Random": each game chooses one until it receives the master's
  int morkinLevel = -1, morkinType = 0;
  FIELDS(BotData, marker, name, settingsIndex, team, deaths, kills, assists, score, killSignKey,
         killSignColorKey, look, morkinLevel, morkinType)
};

namespace BotEvents {

void Listen();  // subscribes once per process; each bot calls this when created
void SendStats(const kv_AISync& bot);

}
