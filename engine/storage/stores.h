// Opens what the game keeps between runs: settings, secrets and the player's files.
#pragma once

#include <filesystem>

namespace Stores {

void Open(const std::filesystem::path& playerFolder);  // made if missing
void OpenInMemory();  // for tests: empty settings and secrets, and a player's folder that goes with the
                      // program
void Write();         // what has changed since the last time; the end of each frame does it
void Close();         // writes and lets go of the files

}
