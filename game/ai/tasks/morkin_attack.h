// What the monsters' two ways of getting at somebody share: their pace, which grows with the waves, and their
// blows.
#pragma once

#include "game/ai/morkin_settings.h"
#include "game/ai/tasks/unit_attack.h"

class MorkinAttack : public UnitAttack {
 protected:
  static const MorkinSettingsData& Settings();
  void TakePace();             // of the present wave
  void SetSpeed(float speed);  // at most the wave's highest
  void ShowLeap(int type);     // how it leaps, to everybody
  void Atack();                // one blow, which hits

  static constexpr float kWalk = 4;  // metres a second, as are the two below
  int curWave = 0;
  float _speed = kWalk, _maxSpeed = kWalk;
};
