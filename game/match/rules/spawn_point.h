// A place where avatars and bots appear.
#pragma once

#include "game/match/rules/photon_helper.h"

class kv_SpawnPoint : public kv_PhotonHelper {
 public:
  Team m_Team = Team::All;
  float SpawnSpace = 1;  // metres around the point; reduced to 0.4 at the start

 protected:
  void WhenEnabled() override;
  void WhenStarted() override;
};
