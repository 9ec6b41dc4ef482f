// A few members of a long record, without building the rest.
#pragma once

#include "engine/base/json.h"

// An object with those of these members that the text has; an empty one when it can't be read.
Json ParseMembers(std::string_view text, std::span<const std::string_view> names);
