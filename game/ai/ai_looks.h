// The random looks of bots and monsters, as the text that looks travel as.
#pragma once

#include "game/ai/morkin_settings.h"

namespace AILooks {

std::string Kestrun();  // a bot's
std::string Monster(MorkinType kind);

}
