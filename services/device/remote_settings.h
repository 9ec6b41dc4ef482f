// Settings that the makers can change from afar. Here they are fixed ones; a missing key gives the caller's
// default.
#pragma once

#include "engine/base/event.h"

namespace RemoteSettings {

int GetInt(const std::string& key, int byDefault = 0);
float GetFloat(const std::string& key, float byDefault = 0);

extern Event<> OnUpdated;
void Update();  // asks for the newest ones; the event follows on the next frame. The program asks once

void Set(const std::string& key, double value);  // for tests; counts from now on
void Remove(const std::string& key);

}
