// What spoils the game, most of it before it has begun. It is told in the window and in the terminal, and the
// program doesn't end as if all had gone well.
#pragma once

#include <filesystem>
#include <string>

namespace Troubles {

void WatchServer(
    const std::string& address);  // tells when it doesn't answer, until it does for the first time
void TellUnwritable(const std::filesystem::path& playerFolder);
void TellDamage();  // of the player's own account. Once he has read it, the game ends
bool Any();

}
