/*
 * Changes property tables in place, by overwriting and erasing keys or by adding amounts.
 */
#include "services/rooms/value.h"

void Merge(Properties& table, const Properties& changes) {
  for (const auto& [key, value] : changes) {
    if (std::holds_alternative<std::monostate>(value)) {
      table.Erase(key);
    } else {
      table.Set(key, value);
    }
  }
}

void Add(Properties& table, const Properties& amounts) {
  constexpr std::int64_t kMost = std::numeric_limits<int>::max();
  for (const auto& [key, amount] : amounts) {
    // Missing keys count as 0. The 64-bit sum can't overflow before it is clamped: 2147483647 + 1
    // stays 2147483647.
    const std::int64_t sum = std::int64_t{Property<int>(table, key)} + Property<int>(amounts, key);
    table.Set(key, static_cast<int>(std::clamp<std::int64_t>(sum, 0, kMost)));
  }
}
