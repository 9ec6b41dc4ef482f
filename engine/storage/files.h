// Reads and writes whole files, and knows the game's folders.
#pragma once

#include <filesystem>

namespace Files {

using Path = std::filesystem::path;

Path PlayerFolder();   // for data that belongs to the player and must be kept
Path CacheFolder();    // for data that can be created again
Path ContentFolder();  // for everything that comes with the game

bool Exists(const Path& path);
std::optional<std::string> Read(const Path& path);
// Writes a new file next to the old one and then renames it, so that readers always find a complete file.
// Creates missing folders. Like the functions below, it returns false and logs a warning if it fails.
bool Write(const Path& path, std::string_view bytes);
bool Delete(const Path& path);
bool Rename(const Path& from, const Path& to);
bool MakeFolder(const Path& path);

// Turns outside input into the name of a single file. Replaces everything that could lead to another folder.
std::string PlainName(std::string_view text);

// Appends the mark, and the first number that isn't in use yet.
Path FreeName(const Path& path, const std::string& mark);

// Renames a damaged file, so that a new one can take its place. Returns the new name.
Path SetAside(const Path& path);

// Set by Stores.
void SetFolders(const Path& player, const Path& cache);

}
