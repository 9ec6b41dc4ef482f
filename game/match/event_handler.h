// The match's event hub. It lets code announce events without knowing who listens.
#pragma once

#include "engine/base/event.h"
#include "engine/base/math.h"

struct kv_OnDamageInfo;

class kv_EventHandler {
 public:
  inline static Event<float> OnFall;
  inline static Event<std::string, std::string, std::string, std::string, int, float, bool>
      OnKillFeed;                     // has the arguments of KillEvent
  inline static Event<> OnKillEnemy;  // the local player has killed an enemy
  inline static Event<float> OnPickUp;
  inline static Event<Vec3, int> OnKitAir;  // the position and type of a kit
  inline static Event<int> OnKitAmmo;       // number of clips
  inline static Event<> OnRoundEnd;
  inline static Event<std::string> OnRoundTime;  // the time to display, such as "09:59"
  inline static Event<> OnSmallImpact;
  inline static Event<kv_OnDamageInfo> OnDamage;
  inline static Event<> OnLocalPlayerDeath;
  inline static Event<std::string> OnLocalPlayerSpawn;  // the name of the player's team
  inline static Event<std::string, int> OnUpdateSlot;  // the name of a consumable item, and how many are left
  inline static Event<> OnShowPlayerWeapon;

  // Values of gunId for events without a weapon. TeammateKilled is also the knife's id.
  enum Feed { TeammateKilled = 3, Streak = 666, Joined = 777, Left = 888, OwnFault = 999 };

  static void EventFall(float amount) { OnFall.Raise(amount); }
  // `how` is the weapon's name or a text key. `gunId` is the weapon's id or a value of Feed.
  static void KillEvent(const std::string& killer, const std::string& killed, const std::string& how,
                        const std::string& team, int gunId, float time = -1, bool killedTeammate = false) {
    OnKillFeed.Raise(killer, killed, how, team, gunId, time, killedTeammate);
  }
  static void KillEnemyEvent() { OnKillEnemy.Raise(); }
  static void PickUpEvent(float amount) { OnPickUp.Raise(amount); }
  static void KitAirEvent(Vec3 position, int kind) { OnKitAir.Raise(position, kind); }
  static void OnAmmo(int clips) { OnKitAmmo.Raise(clips); }
  static void OnRoundEndEvent() { OnRoundEnd.Raise(); }
  static void OnRoundTimeEvent(const std::string& time) { OnRoundTime.Raise(time); }
  static void OnSmallImpactEvent() { OnSmallImpact.Raise(); }
  static void eDamage(const kv_OnDamageInfo& damage) { OnDamage.Raise(damage); }
  static void PlayerLocalDeathEvent() { OnLocalPlayerDeath.Raise(); }
  static void PlayerLocalSpawnEvent(const std::string& team) { OnLocalPlayerSpawn.Raise(team); }
  static void UpdateSlotEvent(const std::string& name, int count) { OnUpdateSlot.Raise(name, count); }
  static void ShowPlayerWeaponEvent() { OnShowPlayerWeapon.Raise(); }
};
