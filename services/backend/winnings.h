// What a player's matches have brought him and he hasn't had yet: one private text of his account.
//
// A claim takes one of the boxes that he may open, and each of the nine pays once. What he leaves adds up
// with the next match, which puts nine new ones there; so do boxes that are left when all nine stand open.
#pragma once

#include "services/backend/core.h"

struct Winnings {
  int boxes = 0;                          // that he may still open
  std::vector<int> opened;                // of the nine, by their numbers
  bool hasBlueprints = false;             // out of one of them
  bool mayWatch = false, mayPay = false;  // for more boxes: once each after a match
  int trainingAnswered = 0;               // after so many matches
  FIELDS(Winnings, boxes, opened, hasBlueprints, mayWatch, mayPay, trainingAnswered)

  static Winnings Of(const BackendPlayer& player) {
    const std::string text = player.PrivateText(kName);
    return text.empty() ? Winnings() : ReadJson<Winnings>(text, kName).value_or(Winnings());
  }
  void Store(BackendPlayer& player) const { player.SetPrivateText(kName, JsonText(*this)); }

 private:
  static constexpr const char* kName = "winnings";
};
