// Synchronises a bot or monster between all games. In the master's game, its behaviour tree controls it, and
// this component sends its state to the others. Every game knows its name, team, look, gun and score.
#pragma once

#include "game/account/catalogue/morkin_settings.h"
#include "game/match/player/player_sync.h"
#include "game/match/weapons/gun.h"

class Animator;
class UnitBehaviorInitializer;

class kv_AISync : public kv_PlayerSync {
 public:
  // Its identity, set in every game when it is instantiated.
  std::string aiName = "AI";
  int MorkinLevel = -1;
  ::MorkinType MorkinType = ::MorkinType::None;
  ::Team Team() const { return team; }
  void SetTeam(::Team value);
  bool IsMorkin() const { return team == ::Team::Morkins; }
  static std::string MorkinName() { return "Morkin"; }  // the name of all monsters in the kill feed
  bool IsTeammate() const;                              // true if it is on the local player's side

  // Its results, counted in the master's game.
  int kills = 0, deaths = 0, assists = 0, score = 0;
  int level = -1;                             // -1: chosen near the master player's level
  std::string killSignKey, killSignColorKey;  // icon and colour of its kill sign
  void SendStats();                       // sends the results to all players, including those who join later
  const PlayerPtr& UpdatePhotonPlayer();  // represents it in lists; only known in this game
  // Call this when it has died. Replaces a bot after t_time seconds, and reports a monster's death to its
  // wave.
  void Respawn(float t_time);

  // Set by its behaviour.
  Ref<SceneObject> target;  // what it looks at
  Vec3 velocity{0};         // the speed that its walking animation shows

  // Its look: the name of a set, or a look as text. Setting an empty one does nothing.
  const std::string& CustomizationSet() const { return customizationSet; }
  void SetCustomizationSet(const std::string& value);
  void SetRandomCustomization();  // does nothing if it already has a look

  // Its guns. Each game creates them on first use. Without a body, there are none.
  std::vector<int> rifles;  // IDs in the catalogue, set by the template; the bot's name decides between them
  kv_Gun::weaponType WeaponType() const { return weaponType; }
  void SetWeaponType(kv_Gun::weaponType type);  // selects the first gun of this type
  std::string WeaponImage() const;
  kv_Gun* Gun();          // the current gun
  kv_Gun* HandGrenade();  // carried in addition to the gun, and invisible until thrown

  bool UseGrenade() const { return useGrenade; }  // setting this or the next two to true plays the animation
  void SetUseGrenade(bool value);
  bool ThrowGrenade() const { return throwGrenade; }
  void SetThrowGrenade(bool value);
  bool UseStab() const { return useStab; }
  void SetUseStab(bool value);
  void RPCUseGrenade();  // makes it take out a grenade, in all games

  Animator* HeatAnimator();  // the animator of the current character
  UnitBehaviorInitializer* BehaviorInitializer();

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void EachFrame() override;
  void WhenMasterSwitched(const PlayerPtr& master) override;
  void ListCalls(CallList& calls) override;
  void WriteStream(StreamWriter& out) override;
  void ReadStream(StreamReader& in) override;
  void FireSync(std::string m_type, float m_spread, Vec3 pos, Quat rot) override;

 private:
  struct StreamData;
  void AIUseGrenade(int viewID);
  void ShowCharacter(std::string name);
  void ReplaceByNewOne();

  // Animation and stream.
  bool IsAnimated() const;
  void AnimateOnMaster();
  void Apply(const StreamData& received);

  // Guns.
  void SetupLocalGun();
  kv_Gun* FindOrBuild(int gunId);
  kv_Gun* Build(int gunId);
  void SetUp(kv_Gun& made);
  void ShowHeldItem();
  void Trigger(const char* name);

  ::Team team = ::Team::Delta;
  PlayerPtr photonPlayer;
  std::string customizationSet, curCharacterName;
  bool isCustomize = false;
  Ref<Animator> _heatAnimator;
  Ref<UnitBehaviorInitializer> _behaviorInitializer;

  std::vector<Ref<kv_Gun>> Guns;
  int gunThatFailed_ = -1;  // has no template, so it isn't tried again
  Ref<kv_Gun> gun;
  kv_Gun::weaponType weaponType = kv_Gun::weaponType::Pistol;
  bool useGrenade = false, throwGrenade = false, useStab = false;
  bool meleeAttack = false;  // a received melee attack is being shown
  bool respawming = false;   // its death has been handled
};
