// Opens what the game keeps between runs: settings, secrets and the player's files.
#pragma once

#include <filesystem>

namespace Stores {

// The folder is made if missing. False when what the player chooses and earns can't be kept there: it then
// lasts until the program ends.
bool Open(const std::filesystem::path& playerFolder);
// For tests: empty settings and secrets, and a player's folder that is gone when the program ends.
void OpenInMemory();
void Write();     // what has changed since the last time; the end of each frame does it
void KeepCopy();  // of both files, at a quiet moment, see Database
void Close();     // writes and lets go of the files

}
