// The guns of a full figure, in the variants that bots carry, apart from the local player's loadout. It obeys
// his buttons all the same, so no bot of a match has one.
#pragma once

#include "game/weapons/gun_manager.h"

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
