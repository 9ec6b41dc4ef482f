/*
 * Parses with a filter that rejects unwanted keys of the outermost object, which have depth 1;
 * deeper keys pass.
 */
#include "engine/base/json_members.h"

Json ParseMembers(std::string_view text, std::span<const std::string_view> names) {
  const auto isWanted = [names](int depth, Json::parse_event_t event, const Json& parsed) {
    if (event != Json::parse_event_t::key || depth != 1) return true;
    return std::find(names.begin(), names.end(), parsed.get_ref<const std::string&>()) != names.end();
  };
  Json members = Json::parse(text, isWanted, false);
  // Invalid text gives a discarded value, which isn't an object either.
  return members.is_object() ? members : Json::object();
}
