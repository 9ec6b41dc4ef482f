// The match's manager: who comes to life where and on which side, and how many bots there are.
#pragma once

#include "engine/base/date_time.h"
#include "game/ai/morkin_settings.h"
#include "game/match/photon_helper.h"

class Camera;
class MorkinSpawnManager;
class Template;
class WeatherController;
class kv_SpawnPoint;
struct NewBot;

enum class PullManagers {
  BulletHoles,
  BulletOnHitParticles,
  BulletAudio,
  FootStepAudio,
  EjectedShells
};  // pools

class kv_GameManager : public kv_PhotonHelper {
 public:
  using PullManagers = ::PullManagers;
  using Points = std::vector<Ref<SceneObject>>;
  using BotList = std::vector<Ref<SceneObject>>;

  inline static int m_view = -1;            // the local avatar's
  inline static bool isAlive = false;       // the local avatar is
  inline static Ref<SceneObject> KillZone;  // the warning that all death zones share

  // Set when the scene is put together; templates by their paths.
  bool IsTutor = false;
  std::string Player_Team_1 = "Player_Team_1", Player_Team_2 = "Player_Team_2";
  std::string Bot_Easy_Team_1 = "Bot_Easy_Team_1", Bot_Easy_Team_2 = "Bot_Easy_Team_2",
              Bot_Morkin = "Bot_Morkin";  // below "Prefabs/AI/"
  std::string BehaviorTreesPrefab = "Prefabs/AI/BotTree", BehaviorTreesMorkinPrefab = "Prefabs/AI/MorkinTree";
  std::vector<MorkinBosses> BehaviorTreesBossPrefabs{{MorkinType::BossCorran, "Prefabs/AI/BossTree"}};
  Ref<Camera> m_RoomCamera;  // the overview
  Ref<SceneObject> KillZoneUI;
  std::shared_ptr<Template> FootStepSounds, BulletSounds;  // the AudioSource of each step and impact
  Ref<::MorkinSpawnManager> MorkinSpawnManager;
  float BoostDamageCoef = 1.5f, BoostExperienceCoef = 2;

  Points AllSpawnPoints, ReconSpawnPoint, DeltaSpawnPoint, MorkinSpawnPoint, PlayerSpawnPoint;
  Ref<SceneObject> OurPlayer;          // the local avatar
  std::vector<PlayerPtr> PlayersLeft;  // copies of those who left the monster mode
  bool CanDrawNames = true;

  void RegisterSpawnPoint(kv_SpawnPoint& point);
  struct SpawnPlace {
    Vec3 position{0};
    Quat rotation = kNoTurn;
  };
  SpawnPlace GetSpawn(const Points& points) const;  // near one of them

  void SetPlayerTeam(const PlayerPtr& player);  // the smaller one
  void SpawnPlayer(Team team);                  // in place of his last avatar
  void DestroyPlayer(Ref<SceneObject> avatar = {});
  void RoomCameraActivated(bool active);
  ::WeatherController* WeatherController();  // none: the scene has no weather
  bool BoostDamageActivated();
  bool BoostExperienceActivated();

  // Bots. Only the master makes them and takes them away.
  BotList& Bots();  // those that are left
  int botCount() const;
  int MaxBotCount() const { return maxBotCount; }
  void SetMaxBotCount(int count);
  int AvailableBotCount() const;  // seats for them
  bool BotCanSpawn() const { return botCanSpawn; }
  void SetBotCanSpawn(bool can);  // makes them all anew, or takes them all away
  void SpawnBots();
  Ref<SceneObject> SpawnBot(const NewBot& bot);
  Ref<SceneObject> SpawnMorkin();
  Ref<SceneObject> RespawnBot(Ref<SceneObject> bot);  // with all that he has reached
  void DestroyBot(Ref<SceneObject> bot, bool removeFromList);
  void DestroyBots();
  void DestroyBotAsTeam(Team team);  // one, as soon as there is one; All: of any team

 protected:
  void WhenCreated() override;
  void WhenPaused(bool paused) override;
  void WhenPlayerJoined(const PlayerPtr& player) override;
  void WhenPlayerLeft(const PlayerPtr& player) override;
  void WhenMasterSwitched(const PlayerPtr& master) override;
  void WhenConnectionFailed(int cause) override;
  void WhenDisconnected() override;

 private:
  Points& PointsOf(Team team);
  static Points FreeOnes(const Points& points);
  static bool HasSecondLook(Team team) { return team == Team::Delta || team == Team::Players; }
  static Team SmallerSide(int delta, int recon);  // either when they are equal
  void PlayerConnected(const PlayerPtr& player);
  void HandOverMaster() const;
  bool BoostActivated(const std::string& key) const;
  void GetItemsFromInventory();

  void EnableBot();
  void SpawnNewBot(Team team);
  void SpawnAdditionalBotsForTDM();
  Routine SpawnBotAfterTime(float delay, Team team);
  Routine DestroyBotAsTeamC(Team team);
  Routine ReplaceDeadBots(BotList dead);
  void PlayerDisconnected(const PlayerPtr& player);

  BotList bots;
  bool botCanSpawn = true;
  bool hasLookedForWeather = false;  // one arena has none
  int maxBotCount = 7;
  Ref<::WeatherController> weatherController;
  std::optional<DateTime> boostDmgEnd, boostExpEnd;  // of the latest boosts seen in the inventory
  double restoreGameTimestamp = 0;                   // when the application last came back, since the load
};
