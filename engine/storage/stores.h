// Opens what the game keeps between runs: settings, secrets and the player's files.
#pragma once

#include <filesystem>

namespace Stores {

void Open(const std::filesystem::path& playerFolder);  // made if missing
// For tests: empty settings and secrets, and a player's folder that is gone when the program ends.
void OpenInMemory();
void Write();  // what has changed since the last time; the end of each frame does it
void Close();  // writes and lets go of the files

}
