// How the economy's files list their items:
//
//   [{"Prefix": "before each id", "All": {members of every item}, "Items": {"id": {members}, ...}}, ...]
#pragma once

#include "engine/base/json.h"

// Calls use(id, members) for each item of the sections.
void EachItem(const Json& sections, const std::function<void(const std::string& id, Json members)>& use);
