// An explosion. Damages everything around it once, when it starts, so set its values before.
#pragma once

#include "engine/base/fields.h"
#include "engine/time/time.h"
#include "game/match/rules/photon_helper.h"

class Particles;
class Template;
class kv_GameManager;

class kv_Blast : public kv_PhotonHelper {
 public:
  // Set by the template.
  float DisappearIn = 3;             // seconds until it disappears
  std::shared_ptr<Template> effect;  // the visible effect
  std::vector<Ref<Particles>> mParticles;
  FIELDS(kv_Blast, DisappearIn, effect, mParticles)

  float explosionDamage = 50, explosionRadius = 50;  // damage at the centre; radius in metres
  int WeaponID = 0, WeaponRarity = 0, WeaponLevel = 0;
  std::string WeaponName, WeaponType;
  std::string ownerName;   // the attacker's name; empty: the local player
  bool isNetwork = false;  // displays an explosion of another game; causes no damage
  bool isFlash = false;    // blinds players who look at it
  Vec3 direction{0};       // where it was thrown from; later, the direction to the latest victim

  int CalculatePlayerDamage(const SceneObject& target) const;
  double Age() const { return Time::Now() - createdAt_; }  // seconds

 protected:
  void WhenStarted() override;

 private:
  void ApplyDamage();
  void ApplyShake();
  std::vector<Ref<SceneObject>> GetObjectsInRange() const;
  std::vector<Ref<SceneObject>> GetPlayersInRange() const;  // includes all bots
  bool IsSeenFromHere(const SceneObject& avatar) const;
  bool IsOnThrowersSide(const SceneObject& victim) const;
  bool Hurt(SceneObject& victim);  // returns true if this counts as a hit of the local player's weapon
  bool isMyInRange() const;
  Routine Init();

  Ref<kv_GameManager> GM;
  double createdAt_ = Time::Now();
};
