// Health, armour and death of an avatar or a bot. A hit is told to everybody; the victim's game reckons what
// it costs, the master's for bots, and each game scores for its own player alone.
#pragma once

#include "engine/base/fields.h"
#include "engine/time/routine.h"
#include "game/match/photon_helper.h"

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
  static constexpr const char* FallMethod = "FallDown";  // weapon names
  static constexpr const char* FatalFallMethod = "FatalFallDown";

  // What everybody is told of a hit.
  struct Hit {
    float damage = 0;
    std::string from, weapon, weaponType;
    Vec3 direction{0};  // the attacker's place
    Vec3 hitPoint{0};   // (1, 1, 1): a bot or a blast
    bool headShot = false;
    int weaponId = 0, rarity = 0, level = 0;
    bool flash = false;  // it blinds
    PlayerPtr sender;
    FIELDS(Hit, damage, from, weapon, weaponType, direction, hitPoint, headShot, weaponId, rarity, level,
           flash, sender)
    bool IsFall() const { return weapon == FallMethod || weapon == FatalFallMethod; }
  };
  // And of a death.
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
  float m_FadeSpeed = 3;              // of the overlays, a second
  float m_UIIntensity = 0.2f;         // of the red overlay, for each point of damage
  float multiKillComboThreshold = 3;  // seconds

  float health = 100, maxHealth = 100;
  bool dead = false;
  bool killingSpreeActivated = false;
  std::string m_LastShot;                  // the last attacker
  OrderedMap<std::string, float> damages;  // by attacker, for the assists

  bool IsDead() const { return dead; }
  bool DamageEnabled() const { return damageEnabled; }  // false: the local player can't hurt this one
  void SetDamageEnabled(bool enabled) { damageEnabled = enabled; }

  void GetDamage(const kv_OnDamageInfo& info);  // everybody's way to do harm
  void GetFallDamage(float damage);             // negative: fatal
  void Suicide();
  void OnPickUp(float amount);
  void OnRoundEnd() { damageEnabled = false; }
  void OnKillEnemy();
  void SendShake(int) {}
  void UpdateMorkinMaxHealth();
  int GetAssistScore(const std::string& player, bool showEvent);  // 0, 2 or 5
  void CheatKillSelf();

 protected:
  void WhenCreated() override;
  void WhenStarted() override;
  void WhenEnabled() override;
  void ListCalls(CallList& calls) override;

 private:
  // Harm. Everybody hears of a hit and of what it has cost; in between one game alone reckons.
  void SyncDamage(const Hit& hit, const CallInfo& info);
  void SyncHealth(float value);
  void SyncMaxHealth(float value);
  void BecomeLocalPlayer();
  float HarmOf(const Hit& hit) const;
  void CountHit(const Hit& hit);
  float HealthAfter(float damage);  // the armour takes what it can
  bool SetHealthAfter(const Hit& hit, float left);
  std::shared_ptr<WeaponState> GetPlayerWeaponState(int weaponId) const;  // the local player's, as it counts

  // Death and what it is worth.
  void SyncDie(const Death& death);
  void SyncKillingSpree(bool activated) { killingSpreeActivated = activated; }
  void Die(Death death);
  void FallDown();
  void EndLife(const Death& death);  // the local player's
  void LeaveRagdoll(const Death& death);
  Routine DestroyThis();
  void AddKill(const Death& death);
  void AddTeammateKill(const Death& death);
  void AddPenalty(const std::string& weaponType);
  Routine ShowMultikillEvent(float wait, int combo);
  void AddBotKill(const Death& death);
  void AddKillOf(kv_AISync& killer, const Death& death);
  void RewardHelpers(const std::string& killer);
  bool IsTeammate() const;  // of the local player, in a match of two teams
  std::string NameInFeed() const;

  bool damageEnabled = true;
  Vec3 attackDirection{0};    // how the last hit pushes
  Ref<kv_AISync> AISync;      // none on humans
  Ref<DamageScreen> screen_;  // the local player's alone

  int killingSpree = 0;
  int multiKillCombo = 0;              // after the first kill
  double multiKillComboTimestamp = 0;  // of the first kill; 0: none
  RoutineHandle multiKill;
};
