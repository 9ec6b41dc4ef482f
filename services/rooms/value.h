// What rooms, players, calls and streams carry.
#pragma once

#include "engine/base/math.h"
#include "engine/base/names.h"
#include "engine/base/ordered_map.h"

class Player;
using PlayerPtr = std::shared_ptr<Player>;

using Value = std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, std::string, Vec3, Quat,
                           PlayerPtr>;  // a player who has left since reads as none
using Values = std::vector<Value>;
using EventData = OrderedMap<std::uint8_t, Value>;
enum class Cache : std::uint8_t { Sender, Room };  // who keeps an event for later joiners: until he leaves

// The table of a room or a player: flags, numbers and texts only. Writing none takes the key away.
using Properties = OrderedMap<std::string, Value>;

// The default is given for a missing key and for a value of another type. Enumerations travel by name.
template <class T>
T Property(const Properties& table, std::string_view key, T otherwise = {}) {
  if constexpr (std::is_enum_v<T>) {
    return EnumFrom<T>(Property<std::string>(table, key)).value_or(otherwise);
  } else {
    const Value* value = table.Find(key);
    const T* held = value ? std::get_if<T>(value) : nullptr;
    return held ? *held : otherwise;
  }
}

void Merge(Properties& table, const Properties& changes);
void Add(Properties& table, const Properties& amounts);  // whole numbers; no sum falls below 0
