// An explosion: hurts what stands around it, once, when it starts. Set it up before.
#pragma once

#include "engine/base/fields.h"
#include "game/match/photon_helper.h"

class Particles;
class Template;
class kv_GameManager;

class kv_Blast : public kv_PhotonHelper {
 public:
  // Set by the template.
  float DisappearIn = 3;             // seconds
  std::shared_ptr<Template> effect;  // what is seen of it
  std::vector<Ref<Particles>> mParticles;
  FIELDS(kv_Blast, DisappearIn, effect, mParticles)

  float explosionDamage = 50, explosionRadius = 50;  // at its centre; metres
  int WeaponID = 0, WeaponRarity = 0, WeaponLevel = 0;
  std::string WeaponName, WeaponType;
  std::string ownerName;   // who threw it; none: the local player
  bool isNetwork = false;  // somebody else's: it is only seen
  bool isFlash = false;    // blinds whoever looks at it
  Vec3 direction{0};       // where it was thrown from

  int CalculatePlayerDamage(const SceneObject& target) const;

 protected:
  void WhenStarted() override;

 private:
  void ApplyDamage();
  void ApplyShake();
  std::vector<Ref<SceneObject>> GetObjectsInRange() const;
  std::vector<Ref<SceneObject>> GetPlayersInRange() const;  // and all bots
  bool IsSeenFromHere(const SceneObject& avatar) const;
  bool IsOnThrowersSide(const SceneObject& victim) const;
  void Hurt(SceneObject& victim);
  bool isMyInRange() const;
  Routine Init();

  Ref<kv_GameManager> GM;
};
