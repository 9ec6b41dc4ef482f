// Reads a few members of a large JSON object without building the others.
#pragma once

#include "engine/base/json.h"

// Returns an object with those of the named members that the text contains, or an empty one if it isn't
// valid.
Json ParseMembers(std::string_view text, std::span<const std::string_view> names);
