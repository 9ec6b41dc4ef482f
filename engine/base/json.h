// JSON texts and records. A record lists its FIELDS and is then converted both ways:
//
//   Json text = loadout;      members in order of declaration, none as null, enumerations as numbers
//   text.get_to(loadout);     absent members keep their defaults, unknown ones are passed over
//
// An enumeration may stand as its number or its name. What a template sets on a component is read the same
// way: a resource stands as its path, a scene object or a component as the child's path below the template.
//
// Reading throws Json::exception on a member of the wrong kind or a number too large for its field. Null
// empties optional, shared, text, list and map fields and leaves numbers, flags and dates as they were.
#pragma once

#include "engine/base/date_time.h"
#include "engine/base/fields.h"
#include "engine/base/log.h"
#include "engine/base/math.h"
#include "engine/base/names.h"
#include "engine/base/ordered_map.h"
#include "engine/base/ref.h"

// Keep single objects below some 3,000 members: they fill in square time.
using Json = nlohmann::ordered_json;

std::string JsonText(const Json& value);  // compact; bytes that are no UTF-8 are replaced
Json WithoutNulls(Json value);            // without the members that are null, at every depth
std::optional<Json> ParseJson(std::string_view text, std::string_view origin);  // none; warns with an origin

// None and one warning, which names the origin, when the text is no JSON or doesn't fit.
template <class T>
std::optional<T> ReadJson(std::string_view text, std::string_view origin);

#include "engine/base/json_binding.h"
