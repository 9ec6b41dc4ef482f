// Whole files, and the folders in which the game may look.
#pragma once

#include <filesystem>

namespace Files {

using Path = std::filesystem::path;

Path PlayerFolder();   // what belongs to the player and stays
Path CacheFolder();    // what can be made again
Path ContentFolder();  // what the game is filled with

bool Exists(const Path& path);
std::optional<std::string> Read(const Path& path);
// Beside the old file and renamed over it, so that a reader finds one of the two whole. Makes the folders.
// False and a warning when it fails, here and below.
bool Write(const Path& path, std::string_view bytes);
bool Delete(const Path& path);
bool Rename(const Path& from, const Path& to);
bool MakeFolder(const Path& path);

// A text from outside as the name of one file: without what could lead to another folder.
std::string PlainName(std::string_view text);

// The path with the mark and the first number that no file has yet.
Path FreeName(const Path& path, const std::string& mark);

// Renames a file that can't be read, so that a new one may take its place. Gives the new name.
Path SetAside(const Path& path);

// Set by Stores.
void SetFolders(const Path& player, const Path& cache);

}
