/*
 * Parses a dotted version, giving nothing unless it has two to four parts that are all numbers
 * from 0 up.
 */
#include "engine/base/version.h"

#include "engine/base/text.h"

std::optional<Version> Version::From(std::string_view text) {
  const std::vector<std::string> pieces = Split(Trim(text), ".");
  Version version;
  if (pieces.size() < 2 || pieces.size() > version.numbers_.size()) return {};
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    const std::optional<int> number = ToInt(pieces[i]);
    if (!number || *number < 0) return {};
    // Positions that the text doesn't reach keep their default of -1.
    version.numbers_[i] = *number;
  }
  return version;
}
