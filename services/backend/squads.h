// Squads of friends who are invited into the same room. Games may send outdated copies of their squad, so the
// service never stores those. It keeps one squad for each inviter, and only its places say who belongs to it.
#pragma once

#include "services/backend/call.h"

namespace Squads {

std::string Invite(Call& call, const std::string& invitee, const std::string& room,
                   const std::string& region);
// An empty inviter means the squad that the player's game currently shows.
std::string Check(Call& call, const std::string& inviter);
std::string Accept(Call& call, const std::string& inviter);
std::string Reset(Call& call, const std::string& inviter, bool all, const std::array<bool, 3>& places);
void Leave(Call& call, const std::string& guest);  // leaves the joined squad; invitations remain open
// Frees the guest's place, whether or not they have accepted it.
void Remove(Call& call, const std::string& inviter, const std::string& guest);
// Ends the account's own squad, and leaves the one they have joined. Called when the player's game has
// started again: after a crash, the old squads are still there.
void EndAll(Call& call, const std::string& account);
void TellRooms(BackendState& server);  // who is invited; call when the service starts

}
