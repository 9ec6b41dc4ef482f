// Sends the waves of the monster mode. It sits on the match's root; every client knows how far they are, so
// that any can go on as master.
#pragma once

#include "game/ai/morkin_settings.h"
#include "game/match/photon_helper.h"

class AudioSource;
class kv_AISync;
class kv_GameManager;
class kv_RoomMenu;

class MorkinSpawnManager : public kv_PhotonHelper {
 public:
  struct MorkinGroupData {  // one monster of a wave
    MorkinType Type = MorkinType::Male;
    int Level = 0;  // of MorkinSettingsData::Morkins
    FIELDS(MorkinGroupData, Type, Level)
  };
  static constexpr int kMostMonsters = 40;  // in a wave

  Ref<AudioSource> spawnSound;  // at the start of each wave

  int WavesCount = 0;       // begun so far
  int Left() const;         // of the wave, those still to come included
  bool IsSpawning() const;  // the wave isn't complete yet
  std::string FreeName();   // of a dead monster, or a new one

  void Spawn();                        // the next wave; master only, and only in the monster mode
  void MorkinDied(kv_AISync& morkin);  // the last ones of a wave call the next

 protected:
  void WhenCreated() override;
  void WhenMasterSwitched(const PlayerPtr& master) override;
  void WhenRoomLeft() override;
  void ListCalls(CallList& calls) override;

 private:
  void GenerateGroup();
  void AdvanceWaves();
  Routine StartSpawning();

  void SyncNewWave();
  void SyncCountLiveMorkins(int newValue);
  void SyncMorkinsGroup(std::string json);
  void SyncCountSpawnMorkins(int value);

  Ref<kv_GameManager> gameManager;
  Ref<kv_RoomMenu> roomMenu;
  std::vector<MorkinsWaveData> morkinsWaves;  // the first defines the next wave
  std::vector<MorkinGroupData> morkinsGroup;  // of the current wave, in the order of spawning
  int liveMorkinsCount = 0, spawnMorkinsCount = 0;
  int maxMorkinLevel = 0;              // -1 without tuning
  std::vector<std::string> freeNames;  // the last one first
};
