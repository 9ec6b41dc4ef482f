// The kinds of monsters, and the settings of the monster mode from the catalogue.
#pragma once

#include "engine/base/json.h"

enum class MorkinType { Male, Female, Monster1, BossCorran, None };

struct MorkinSettingsData {
  struct MorkinData {
    int Health = 0, MinDamage = 0, MaxDamage = 0;
    float SpeedRatio = 0, MinSpeedRatio = 0, MaxSpeedRatio = 0;
    FIELDS(MorkinData, Health, MinDamage, MaxDamage, SpeedRatio, MinSpeedRatio, MaxSpeedRatio)
  };
  // The waves after which the monsters change their behaviour.
  int CanAllJumpAfterWave = 4, GoOnBackAfterWave = 5, CantGoOnWallWave = 6, MaxSpeedAfterWave = 6,
      JumpOnPlayerAfterWave = 7;
  std::vector<MorkinData> Morkins;  // strength of the monsters of each level
  FIELDS(MorkinSettingsData, CanAllJumpAfterWave, GoOnBackAfterWave, CantGoOnWallWave, MaxSpeedAfterWave,
         JumpOnPlayerAfterWave, Morkins)
};

struct MorkinsWaveData {
  struct MorkinData {
    MorkinType Type = MorkinType::Male;
    int Count = 0, MinLevel = 0, MaxLevel = 0;
    FIELDS(MorkinData, Type, Count, MinLevel, MaxLevel)
  };
  int RepeatCount = 0;
  std::vector<MorkinData> Morkins;
  FIELDS(MorkinsWaveData, RepeatCount, Morkins)
};

struct MorkinBosses {  // the behaviour tree for a kind of boss
  MorkinType Type = MorkinType::None;
  std::string Tree;  // path of the tree's template
};
