/*
 * Stores entered lines and steps through them; a step past either end stops browsing and returns
 * the line shown last.
 */
#include "game/framework/console/console_history.h"

void ConsoleHistory::Add(std::string item) {
  current = item;
  history.push_back(std::move(item));
  index = 0;
}

std::string ConsoleHistory::Fetch(const std::string& cur, bool next) {
  if (index == 0) current = cur;
  if (history.empty()) return current;
  index += next ? -1 : 1;
  // With three lines, the first step back gives index -1 and place 2, the newest line.
  const int place = static_cast<int>(history.size()) + index;
  if (place >= 0 && place < static_cast<int>(history.size())) {
    current = history[place];
  } else {
    index = 0;
  }
  return current;
}
