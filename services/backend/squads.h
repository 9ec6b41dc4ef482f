// Squads of friends who are invited into one room. Games send back old copies of them, so no text from a game
// is ever stored: there is one squad for each inviter, and each player points to one squad.
#pragma once

#include "services/backend/core.h"

namespace Squads {

std::string Invite(Call& call, const std::string& invitee, const std::string& room,
                   const std::string& region);
std::string Check(Call& call);
// An empty inviter stands for the squad to which the player points.
std::string Accept(Call& call, const std::string& inviter);
std::string Reset(Call& call, const std::string& inviter, bool all, const std::array<bool, 3>& places);
void Apply(Call& call, const std::string& inviter);  // empty: leaves the squad
void TellRooms(BackendState& server);                // of all who are invited, when the service starts

}
