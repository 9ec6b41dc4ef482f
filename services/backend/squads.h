// Squads of friends who are invited into one room. Games send back old copies of them, so no text from a game
// is ever stored: there is one squad for each inviter, and its places alone tell who is in which.
#pragma once

#include "services/backend/core.h"

namespace Squads {

std::string Invite(Call& call, const std::string& invitee, const std::string& room,
                   const std::string& region);
// An empty inviter stands for the squad that the player's game shows him.
std::string Check(Call& call, const std::string& inviter);
std::string Accept(Call& call, const std::string& inviter);
std::string Reset(Call& call, const std::string& inviter, bool all, const std::array<bool, 3>& places);
void Leave(Call& call, const std::string& guest);  // the one that he has joined; invitations go on waiting
void GameBegins(Call& call, const std::string& account);  // his last one may have crashed in a squad
void TellRooms(BackendState& server);                     // of all who are invited, when the service starts

}
