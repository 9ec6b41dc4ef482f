// Health, armour and death of an avatar or a bot. Each hit is sent to all games. Only the victim's game
// calculates the new health (for bots, the master's), and each game only adds to the score of its own player.
#pragma once

#include "engine/base/fields.h"
#include "engine/time/routine.h"
#include "game/match/rules/photon_helper.h"

class Armor;
class AudioClip;
class CharacterMover;
class DamageScreen;
class SkinnedMeshManager;
class Slots;
class Template;
class kv_AISync;
class kv_BodyPartManager;
struct WeaponState;
struct kv_OnDamageInfo;

class kv_PlayerDamageManager : public kv_PhotonHelper {
 public:
  static constexpr const char* FallMethod = "FallDown";  // names used instead of a weapon's
  static constexpr const char* FatalFallMethod = "FatalFallDown";

  // The data sent for a hit.
  struct Hit {
    float damage = 0;
    std::string from, weapon, weaponType;
    Vec3 direction{0};  // the attacker's position
    Vec3 hitPoint{0};   // (1, 1, 1) for hits by bots and explosions
    bool headShot = false;
    int weaponId = 0, rarity = 0, level = 0;
    bool flash = false;  // blinds instead of hurting
    PlayerPtr sender;
    FIELDS(Hit, damage, from, weapon, weaponType, direction, hitPoint, headShot, weaponId, rarity, level,
           flash, sender)
    bool IsFall() const { return weapon == FallMethod || weapon == FatalFallMethod; }
  };
  // The data sent for a death.
  struct Death {
    std::string from, weapon, weaponType;
    bool headShot = false;
    int weaponId = 0, rarity = 0, level = 0;
    FIELDS(Death, from, weapon, weaponType, headShot, weaponId, rarity, level)
  };

  // Set by the template.
  std::shared_ptr<Template> m_Ragdoll;
  Ref<kv_BodyPartManager> mBodyManager;
  Ref<Slots> slots;
  Ref<Armor> armor;
  Ref<SkinnedMeshManager> DecalScript;
  Ref<CharacterMover> m_charactercontroller;
  std::shared_ptr<Template> m_damageEffect;
  Ref<SceneObject> damageEffectTransform;
  std::shared_ptr<AudioClip> MedKitSound;
  std::vector<std::shared_ptr<AudioClip>> HitsSound;
  float m_FadeSpeed = 3;              // how fast the overlays fade, per second
  float m_UIIntensity = 0.2f;         // opacity of the red overlay per point of damage
  float multiKillComboThreshold = 3;  // seconds after a kill in which further kills count as a multikill

  float health = 100, maxHealth = 100;
  bool dead = false;
  bool killingSpreeActivated = false;
  std::string m_LastShot;                  // the last attacker
  OrderedMap<std::string, float> damages;  // total damage by attacker, for rewarding assists

  bool IsDead() const { return dead; }
  bool DamageEnabled() const { return damageEnabled; }  // false: the local player can't hurt this avatar
  void SetDamageEnabled(bool enabled) { damageEnabled = enabled; }

  // The function to call for all damage except falls. Returns false if this avatar can't be hurt now.
  bool GetDamage(const kv_OnDamageInfo& info);
  void GetFallDamage(float damage);  // a negative value is fatal
  void Suicide();
  void OnPickUp(float amount);
  void OnRoundEnd() { damageEnabled = false; }
  void OnKillEnemy();
  void SendShake(int) {}
  void UpdateMorkinMaxHealth();
  // The points for helping to kill this avatar: 0, 2 or 5.
  int GetAssistScore(const std::string& player, bool showEvent);
  void CheatKillSelf();
  // The local player's statistics for this weapon. Null in tournaments, where they don't count.
  static std::shared_ptr<WeaponState> GetPlayerWeaponState(int weaponId);

 protected:
  void WhenCreated() override;
  void WhenStarted() override;
  void WhenEnabled() override;
  void ListCalls(CallList& calls) override;

 private:
  // Damage. All games receive each hit and the new health, but only one calculates it.
  void SyncDamage(const Hit& hit, const CallInfo& info);
  void SyncHealth(float value);
  void SyncMaxHealth(float value);
  void BecomeLocalPlayer();
  float HarmOf(const Hit& hit) const;
  void CountHit(const Hit& hit);
  float HealthAfter(float damage);  // the armour absorbs as much as it can
  bool SetHealthAfter(const Hit& hit, float left);

  // Death, and the points for it.
  void SyncDie(const Death& death);
  void SyncKillingSpree(bool activated) { killingSpreeActivated = activated; }
  void Die(Death death);
  void FallDown();
  void EndLife(const Death& death);  // handles the death of the local player
  void LeaveRagdoll(const Death& death);
  Routine DestroyThis();
  void AddKill(const Death& death);
  void AddTeammateKill(const Death& death);
  void AddPenalty(const std::string& weaponType);
  Routine ShowMultikillEvent(float wait, int combo);
  void AddBotKill(const Death& death);
  void AddKillOf(kv_AISync& killer, const Death& death);
  void RewardHelpers(const std::string& killer);
  bool IsTeammate() const;  // whether this is a teammate of the local player, in a team match
  std::string NameInFeed() const;

  bool damageEnabled = true;
  Vec3 attackDirection{0};    // the direction and strength of the last hit's push
  Ref<kv_AISync> AISync;      // null for players
  Ref<DamageScreen> screen_;  // null on all avatars except the local player's

  int killingSpree = 0;
  int multiKillCombo = 0;              // kills after the first one
  double multiKillComboTimestamp = 0;  // when the first kill happened; 0: none yet
  RoutineHandle multiKill;
};
