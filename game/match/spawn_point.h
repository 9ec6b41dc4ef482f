// Where somebody comes to life.
#pragma once

#include "game/match/photon_helper.h"

class kv_SpawnPoint : public kv_PhotonHelper {
 public:
  Team m_Team = Team::All;
  float SpawnSpace = 1;  // metres around it; 0.4 once it has started

 protected:
  void WhenEnabled() override;
  void WhenStarted() override;
};
