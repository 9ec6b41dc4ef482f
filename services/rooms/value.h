// The values of properties, calls, events and streams.
#pragma once

#include "engine/base/math.h"
#include "engine/base/names.h"
#include "engine/base/ordered_map.h"

class Player;
using PlayerPtr = std::shared_ptr<Player>;

using Value = std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, std::string, Vec3, Quat,
                           PlayerPtr>;  // null if the player has left
using Values = std::vector<Value>;
using EventData = OrderedMap<std::uint8_t, Value>;
// How long an event is kept for late joiners: until its sender leaves, or for the room's lifetime.
enum class Cache : std::uint8_t { Sender, Room };

// The properties of a room or player: booleans, numbers and texts only. Writing an empty value removes the
// key.
using Properties = OrderedMap<std::string, Value>;

// Returns `otherwise` if the key is missing or its value has another type. Enums are stored by name.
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
void Add(Properties& table, const Properties& amounts);  // integers only; sums never fall below 0
