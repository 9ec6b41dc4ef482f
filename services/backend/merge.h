// Merges the records that a game writes into the stored ones. The game also sends the text on which its
// change is based. So the service can tell what the player has changed, and keeps what was granted in the
// meantime.
#pragma once

#include "engine/base/json.h"

// Returns the record to store. If only one side has changed a value, that change wins. If both have, counts
// add up both differences, levels keep the higher value, and other values are overwritten. Weapons are
// matched by GunID.
Json MergeUserData(std::string_view key, const Json& base, const Json& stored, const Json& written);
bool SameValue(const Json& a, const Json& b);  // ignores the order of members
