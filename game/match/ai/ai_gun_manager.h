// A gun manager with the bots' variants of guns, independent of the player's loadout. It still reacts to the
// player's buttons, so the bots of a match don't use it.
#pragma once

#include "game/match/weapons/gun_manager.h"

class kv_AIGunManager : public kv_GunManager {
 public:
  int CurrentGunID() const override { return _currentGunID; }
  void SetCurrentGunID(int id) override { _currentGunID = id; }
  float KnifeSwitchTime() const override { return SwichTime; }

 protected:
  std::shared_ptr<Template> ModelOf(int id) const override;
  void TellOthers(const kv_Gun&) override {}

 private:
  int _currentGunID = 0;
};
