// Manages who takes part in a match: spawns avatars, assigns teams and controls the number of bots.
#pragma once

#include "engine/base/date_time.h"
#include "game/account/catalogue/morkin_settings.h"
#include "game/match/rules/photon_helper.h"

class Camera;
class MorkinSpawnManager;
class Template;
class WeatherController;
class kv_SpawnPoint;
struct NewBot;

// The names of the match's object pools.
enum class PullManagers { BulletHoles, BulletOnHitParticles, BulletAudio, FootStepAudio, EjectedShells };

class kv_GameManager : public kv_PhotonHelper {
 public:
  using PullManagers = ::PullManagers;
  using Points = std::vector<Ref<SceneObject>>;
  using BotList = std::vector<Ref<SceneObject>>;

  inline static int m_view = -1;            // the view id of the local avatar
  inline static bool isAlive = false;       // whether the local avatar is alive
  inline static Ref<SceneObject> KillZone;  // the warning shared by all death zones

  // Set when the scene is built. Templates are given by their paths.
  bool IsTutor = false;  // the tutorial has its own profile, and changes nothing in the player's
  std::string Player_Team_1 = "Player_Team_1", Player_Team_2 = "Player_Team_2";
  std::string Bot_Easy_Team_1 = "Bot_Easy_Team_1", Bot_Easy_Team_2 = "Bot_Easy_Team_2",
              Bot_Morkin = "Bot_Morkin";  // paths below "Prefabs/AI/"
  std::string BehaviorTreesPrefab = "Prefabs/AI/BotTree", BehaviorTreesMorkinPrefab = "Prefabs/AI/MorkinTree";
  std::vector<MorkinBosses> BehaviorTreesBossPrefabs{{MorkinType::BossCorran, "Prefabs/AI/BossTree"}};
  Ref<Camera> m_RoomCamera;  // shows the arena while the player isn't in play
  Ref<SceneObject> KillZoneUI;
  // Templates of an AudioSource, for footsteps and bullet impacts.
  std::shared_ptr<Template> FootStepSounds, BulletSounds;
  Ref<::MorkinSpawnManager> MorkinSpawnManager;
  float BoostDamageCoef = 1.5f, BoostExperienceCoef = 2;

  Points AllSpawnPoints, ReconSpawnPoint, DeltaSpawnPoint, MorkinSpawnPoint, PlayerSpawnPoint;
  Ref<SceneObject> OurPlayer;          // the local avatar
  std::vector<PlayerPtr> PlayersLeft;  // copies of the players who have left; only used against monsters
  bool CanDrawNames = true;

  void RegisterSpawnPoint(kv_SpawnPoint& point);
  struct SpawnPlace {
    Vec3 position{0};
    Quat rotation = kNoTurn;
  };
  // Returns a random place near one of the points, free if possible.
  SpawnPlace GetSpawn(const Points& points) const;

  void SetPlayerTeam(const PlayerPtr& player);  // in team matches, chooses the team with fewer members
  void SpawnPlayer(Team team);                  // replaces the player's previous avatar
  void DestroyPlayer(Ref<SceneObject> avatar = {});
  void RoomCameraActivated(bool active);
  ::WeatherController* WeatherController();  // null if the scene has no weather
  bool BoostDamageActivated();
  bool BoostExperienceActivated();

  // Bots. Only the master creates and destroys them.
  BotList& Bots();  // removes destroyed bots from the list first
  int botCount() const;
  int MaxBotCount() const { return maxBotCount; }
  void SetMaxBotCount(int count);
  int AvailableBotCount() const;  // how many bots the room has space for
  bool BotCanSpawn() const { return botCanSpawn; }
  void SetBotCanSpawn(bool can);  // true: replaces all bots with new ones; false: destroys them all
  void SpawnBots();
  Ref<SceneObject> SpawnBot(const NewBot& bot);
  Ref<SceneObject> SpawnMorkin();
  Ref<SceneObject> RespawnBot(Ref<SceneObject> bot);  // creates it again, with the same name, look and score
  void DestroyBot(Ref<SceneObject> bot, bool removeFromList);
  void DestroyBots();
  // Destroys one bot of the team (Team::All: of any team). If only other teams have bots, waits for one.
  void DestroyBotAsTeam(Team team);

 protected:
  void WhenCreated() override;
  void WhenDestroyed() override;
  void WhenPaused(bool paused) override;
  void WhenPlayerJoined(const PlayerPtr& player) override;
  void WhenPlayerLeft(const PlayerPtr& player) override;
  void WhenMasterSwitched(const PlayerPtr& master) override;
  void WhenConnectionFailed(int cause) override;
  void WhenDisconnected() override;

 private:
  Points& PointsOf(Team team);
  static Points FreeOnes(const Points& points);
  Points OwnShare(const Points& points, Team team) const;
  static bool HasSecondLook(Team team) { return team == Team::Delta || team == Team::Players; }
  // Returns the team with fewer members, or a random one if they are equal.
  static Team SmallerSide(int delta, int recon);
  Team ChooseTeam(const PlayerPtr& player) const;
  Team ExpectedTeam(const PlayerPtr& player) const;  // the player's team, or their next one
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
  bool hasLookedForWeather = false;  // whether the scene was searched for weather; some arenas have none
  int maxBotCount = 7;
  Ref<::WeatherController> weatherController;
  std::optional<DateTime> boostDmgEnd, boostExpEnd;  // when the latest boosts in the inventory expire
  double restoreGameTimestamp = 0;  // when the application last resumed, in Time::SinceLoad()
};
