// Creates the waves of the monster mode. Belongs on the match's root object. Every game knows their progress,
// so that any of them can continue as master.
#pragma once

#include "game/account/catalogue/morkin_settings.h"
#include "game/match/rules/photon_helper.h"

class AudioSource;
class kv_AISync;
class kv_GameManager;
class kv_RoomMenu;

class MorkinSpawnManager : public kv_PhotonHelper {
 public:
  struct MorkinGroupData {  // one monster of a wave
    MorkinType Type = MorkinType::Male;
    int Level = 0;  // index in MorkinSettingsData::Morkins
    FIELDS(MorkinGroupData, Type, Level)
  };
  static constexpr int kMostMonsters = 40;  // per wave

  Ref<AudioSource> spawnSound;  // played at the start of each wave

  int WavesCount = 0;       // number of waves begun so far
  int Left() const;         // monsters left in this wave, including those still to be created
  bool IsSpawning() const;  // some monsters of this wave still have to be created
  std::string FreeName();   // the name of a dead monster, or a new one

  void Spawn();                        // starts the next wave; only for the master, in the monster mode
  void MorkinDied(kv_AISync& morkin);  // also starts the next wave if few monsters are left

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
  std::vector<MorkinGroupData> morkinsGroup;  // monsters of the current wave, in the order of spawning
  int liveMorkinsCount = 0, spawnMorkinsCount = 0;
  int maxMorkinLevel = 0;              // -1 without settings
  std::vector<std::string> freeNames;  // names of dead monsters, reused from the end
};
