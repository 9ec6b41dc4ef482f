// A game writes whole records, and names the text that it has changed. So the service finds out what the
// player changed, and keeps what was granted meanwhile.
#pragma once

#include "engine/base/json.h"

// The stored text after a write: one-sided changes win, whole numbers add up, unless merge.cpp lists them,
// and weapons are matched by gun.
Json MergeUserData(std::string_view key, const Json& base, const Json& stored, const Json& written);
bool SameValue(const Json& a, const Json& b);  // whatever the order of members
