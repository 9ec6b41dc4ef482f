// Converts records to JSON and back. A record needs only a list of its FIELDS:
//
//   Json json = loadout;      fields in order of declaration, enums as numbers, empty optionals as null
//   json.get_to(loadout);     ignores unknown members; fields without a member keep their value
//
// Enums can also be read from their names. Templates set the fields of components in the same way: a resource
// is given by its path, a scene object or component by its path below the template's root.
//
// Reading throws Json::exception if a member has the wrong type, or a number is too large for its field. Null
// clears optional, shared, text, list and map fields; other fields keep their value.
#pragma once

#include "engine/base/date_time.h"
#include "engine/base/fields.h"
#include "engine/base/log.h"
#include "engine/base/math.h"
#include "engine/base/names.h"
#include "engine/base/ordered_map.h"
#include "engine/base/ref.h"

// ParseJson refuses objects with more than 1,000 members, because filling one takes quadratic time.
using Json = nlohmann::ordered_json;

std::string JsonText(const Json& value);  // compact; replaces invalid UTF-8
Json WithoutNulls(Json value);            // removes null members at every depth
// Empty if the text isn't valid JSON. In that case, logs a warning unless `origin` is empty.
std::optional<Json> ParseJson(std::string_view text, std::string_view origin);

// Empty if the text isn't valid JSON or doesn't fit the type. In that case, logs a warning that names the
// origin.
template <class T>
std::optional<T> ReadJson(std::string_view text, std::string_view origin);

#include "engine/base/json_binding.h"
