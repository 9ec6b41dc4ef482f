// Removes idle players from the match.
#pragma once

#include "game/match/rules/photon_helper.h"

class kv_AFKDectect : public kv_PhotonHelper {
 public:
  float m_AFKTime = 40;  // seconds without input until the player is removed; the last ten show a warning

 protected:
  void WhenStarted() override;
  void EachFrame() override;

 private:
  bool HasInput();
  bool CanOnlyWait() const;
  double m_lastInputTime = 0;
  Vec2 oldMousePosition{0};
};
