// The rewards that a player has won but not collected yet: one private text of the account.
//
// After a match, the player may open some of nine boxes, each of them once. Unused openings are added to
// those of the next match, which adds nine new boxes. Nine new ones also appear when all nine are open.
#pragma once

#include "services/backend/player.h"

struct Winnings {
  int boxes = 0;                          // how many may still be opened
  std::vector<int> opened;                // numbers of the open boxes, out of nine
  bool hasBlueprints = false;             // one of the open boxes had blueprints
  bool mayWatch = false, mayPay = false;  // whether a video and Golds can still add more boxes
  int trainingAnswered = 0;               // number of matches when the player last chose to continue training
  FIELDS(Winnings, boxes, opened, hasBlueprints, mayWatch, mayPay, trainingAnswered)

  static Winnings Of(const BackendPlayer& player) {
    const std::string text = player.PrivateText(kName);
    return text.empty() ? Winnings() : ReadJson<Winnings>(text, kName).value_or(Winnings());
  }
  void Store(BackendPlayer& player) const { player.SetPrivateText(kName, JsonText(*this)); }

 private:
  static constexpr const char* kName = "winnings";
};
