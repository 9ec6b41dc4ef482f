// Settings that a studio could change remotely. Here they are fixed. Missing keys return the caller's
// default.
#pragma once

#include "engine/base/event.h"

namespace RemoteSettings {

int GetInt(const std::string& key, int byDefault = 0);
float GetFloat(const std::string& key, float byDefault = 0);

extern Event<> OnUpdated;
void Update();  // requests new values; OnUpdated follows in the next frame. Called once by the program

void Set(const std::string& key, double value);  // for tests; applies immediately
void Remove(const std::string& key);

}
