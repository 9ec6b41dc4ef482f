/*
 * Formats errors for display and converts script results to integers.
 */
#include "services/backend/records.h"

std::string BackendError::Text() const {
  std::string text = message;
  for (const auto& [field, problems] : details) {
    for (const std::string& problem : problems) text += "\n" + field + ": " + problem;
  }
  return text;
}

int AsInt(const ScriptResult& result) {
  if (const auto* number = std::get_if<double>(&result)) {
    // Clamped first, because casting a double outside the range of int is undefined: 1e12 becomes
    // INT_MAX, 3.9 becomes 3.
    return static_cast<int>(std::clamp<double>(*number, INT_MIN, INT_MAX));
  }
  if (const auto* flag = std::get_if<bool>(&result)) return *flag ? 1 : 0;
  return 0;
}
