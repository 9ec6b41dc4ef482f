// What a launcher launches and a hand throws. It explodes on a body at once, and a while after it has touched
// anything else.
#pragma once

#include "engine/scene/scene_object.h"
#include "game/weapons/damage_info.h"

class AudioClip;
class Template;

class kv_Grenade : public Component {
 public:
  // Set by the template.
  bool OnHit = true;                    // touches count
  float TimeToExploit = 10;             // seconds from the first touch
  std::shared_ptr<Template> explosion;  // with a kv_Blast
  bool flash = false;                   // blinds instead of hurting
  std::shared_ptr<AudioClip> BeepAudio;
  FIELDS(kv_Grenade, OnHit, TimeToExploit, explosion, flash, BeepAudio)

  void SetUp(const kv_BulletInitSettings& s);  // and off it flies
  void Detonation();                           // here and now
  void ConfigureBlast(SceneObject& blast) const;

 protected:
  void WhenStarted() override;
  void EachPhysicsStep() override;
  void WhenTouched(const Contact& contact) override;

 private:
  void Counter();  // the fuse's tick
  void Explode(Vec3 place, Quat rotation);

  kv_BulletInitSettings settings;
  bool isTimerEnabled = false;
  bool hasExploded = false;  // it is still there until its frame ends
};

// One that somebody else has launched with this gun, as his game tells it.
void ShowGrenade(const Template& grenade, SceneObject& gun, Vec3 place, Quat turn,
                 const kv_BulletInitSettings& settings);
