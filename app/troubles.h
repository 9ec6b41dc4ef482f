// Problems that make the game unplayable, mostly found at startup. They are shown in the window and the
// terminal, and the program then ends with an error code.
#pragma once

#include <filesystem>
#include <string>

namespace Troubles {

// Reports if the server doesn't answer from the start, or if its certificate isn't trusted.
void WatchServer(const std::string& address);
void TellUnwritable(const std::filesystem::path& playerFolder);
void TellDamage();  // to the player's own account. Ends the game once the player has closed the message
bool Any();

}
