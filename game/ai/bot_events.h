// What all clients are told about bots: who one is as it comes to life, and later what it has done.
#pragma once

#include "engine/base/fields.h"

class kv_AISync;

// The data with which a bot is instantiated, monsters included.
struct BotData {
  std::string marker = "Bot", name;
  int settingsIndex = 0;
  int team = 0;  // by number
  int deaths = 0, kills = 0, assists = 0, score = 0;
  std::string killSignKey, killSignColorKey;
  std::string look;  // none or "Random": each client draws one, until the master's comes
  int morkinLevel = -1, morkinType = 0;
  FIELDS(BotData, marker, name, settingsIndex, team, deaths, kills, assists, score, killSignKey,
         killSignColorKey, look, morkinLevel, morkinType)
};

namespace BotEvents {

void Listen();  // holds for the process; bots call it as they are created
void SendStats(const kv_AISync& bot);

}
