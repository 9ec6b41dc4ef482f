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
