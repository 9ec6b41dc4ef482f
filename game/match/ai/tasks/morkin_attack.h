// Shared by the two ways in which monsters attack, chasing and fighting: their speed, which increases with
// the waves, and their blows.
#pragma once

#include "game/account/catalogue/morkin_settings.h"
#include "game/match/ai/tasks/unit_attack.h"

class MorkinAttack : public UnitAttack {
 protected:
  static const MorkinSettingsData& Settings();
  void TakePace();             // sets the speeds for the current wave
  void SetSpeed(float speed);  // limited to the wave's maximum
  void ShowLeap(int type);     // sets its jump animation in all games
  void Atack();                // strikes once, and always hits

  static constexpr float kWalk = 4;  // metres per second, like the two speeds below
  int curWave = 0;
  float _speed = kWalk, _maxSpeed = kWalk;
};
