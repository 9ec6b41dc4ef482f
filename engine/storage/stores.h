// Opens everything that the game stores between runs: settings, secrets and the player's files.
#pragma once

#include <filesystem>

namespace Stores {

// Creates the folder if it is missing. Returns false if settings or secrets can't be stored there: they are
// then lost when the program ends.
bool Open(const std::filesystem::path& playerFolder);
// For tests: empty settings and secrets, and a temporary player folder that is deleted when the program ends.
void OpenInMemory();
void Write();     // writes all changes since the last call; called at the end of each frame
void KeepCopy();  // of both databases, see Database::KeepCopy; call it at a quiet moment
void Close();     // writes all changes and closes the files

}
