// The game's own rules for player names. The backend checks the length, and whether the name is available.
#pragma once

#include <string>

class SceneObject;

// False for insults, and for the names of bots: hits and kills are counted by name.
bool IsAllowedName(const std::string& name);

// Writes the reason into the hint. `error` is the backend's error code, or 0.
void TellWhyRefused(SceneObject& hint, const std::string& name, int error);
