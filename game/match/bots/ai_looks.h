// Random looks for bots and monsters, in the text format that is sent to other players.
#pragma once

#include "game/account/catalogue/morkin_settings.h"

namespace AILooks {

std::string Kestrun();  // a look for a bot
std::string Monster(MorkinType kind);

}
