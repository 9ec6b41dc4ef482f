// Squads of friends who are invited into the same room. Games may send outdated copies of their squad, so the
// service never stores those. It keeps one squad for each inviter, and only its places say who belongs to it.
#pragma once

#include "services/backend/call.h"

namespace Squads {

void Leave(Call& call, const std::string& guest);  // leaves the joined squad; invitations remain open
// Frees the guest's place, whether or not they have accepted it.
void Remove(Call& call, const std::string& inviter, const std::string& guest);
// Ends the account's own squad and leaves the joined one. Called when the player's game starts, because a
// crash leaves them behind.
void EndAll(Call& call, const std::string& account);
void TellRooms(BackendState& server);  // who is invited; call when the service starts

}
