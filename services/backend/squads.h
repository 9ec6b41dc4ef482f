// Squads of friends who are invited into one room. Games send back old copies of them, so no text from a game
// is ever stored: there is one squad for each inviter, and each player points to one squad.
#pragma once

#include "services/backend/core.h"

namespace Squads {

std::string Invite(Call& call, const std::string& invitee, const std::string& room,
                   const std::string& region);
std::string Accept(Call& call);
std::string Check(Call& call);
std::string Reset(Call& call, bool all, const std::array<bool, 3>& places);
void Apply(Call& call, const std::string& inviter);  // empty: leaves the squad

}
