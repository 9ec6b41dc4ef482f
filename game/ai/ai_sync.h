// The network face of every bot and monster. On the master client the brain moves it and this tells the
// others; on every client it holds the bot's name, team, look, gun and score.
#pragma once

#include "game/ai/morkin_settings.h"
#include "game/player/player_sync.h"
#include "game/weapons/gun.h"

class Animator;
class UnitBehaviorInitializer;

class kv_AISync : public kv_PlayerSync {
 public:
  // Who it is. Set as it is instantiated, on every client.
  std::string aiName = "AI";
  int MorkinLevel = -1;
  ::MorkinType MorkinType = ::MorkinType::None;
  ::Team Team() const { return team; }
  void SetTeam(::Team value);
  bool IsMorkin() const { return team == ::Team::Morkins; }
  static std::string MorkinName() { return "Morkin"; }  // of all monsters, in the kill feed
  bool IsTeammate() const;                              // of the local player

  // What it has done. Counted on the master client.
  int kills = 0, deaths = 0, assists = 0, score = 0;
  int level = -1;                             // -1: near the master player's
  std::string killSignKey, killSignColorKey;  // its icon and colour
  void SendStats();                           // to the others, later joiners included
  const PlayerPtr& UpdatePhotonPlayer();      // a player who stands for it in lists; known here only
  void Respawn(float t_time);  // it has died: a new one comes after these seconds; a monster's wave is told

  // What its brain wants.
  Ref<SceneObject> target;  // where it looks
  Vec3 velocity{0};         // with which it seems to walk

  // Its look: a set's name or a look as text. Empty changes nothing.
  const std::string& CustomizationSet() const { return customizationSet; }
  void SetCustomizationSet(const std::string& value);
  void SetRandomCustomization();  // unless it has a look

  // Its guns. Each client builds them when they are first needed; without a body there is none.
  std::vector<int> rifles;  // ids in the catalogue, set by the template: it carries one of them, by its name
  kv_Gun::weaponType WeaponType() const { return weaponType; }
  void SetWeaponType(kv_Gun::weaponType type);  // the first gun of the kind
  std::string WeaponImage() const;
  kv_Gun* Gun();          // the one in hand
  kv_Gun* HandGrenade();  // beside it, unseen until it is thrown

  bool UseGrenade() const { return useGrenade; }  // setting one of the three plays it
  void SetUseGrenade(bool value);
  bool ThrowGrenade() const { return throwGrenade; }
  void SetThrowGrenade(bool value);
  bool UseStab() const { return useStab; }
  void SetUseStab(bool value);
  void RPCUseGrenade();  // takes a grenade in hand, for everybody

  Animator* HeatAnimator();  // of the character that is shown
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
  int gunThatFailed_ = -1;  // has no template; asked for once
  Ref<kv_Gun> gun;
  kv_Gun::weaponType weaponType = kv_Gun::weaponType::Pistol;
  bool useGrenade = false, throwGrenade = false, useStab = false;
  bool meleeAttack = false;  // a received one runs
  bool respawming = false;   // its death has been dealt with
};
