// A projectile fired by a launcher or thrown by hand. Explodes immediately when it hits a body, and some time
// after it has touched anything else.
#pragma once

#include "engine/scene/scene_object.h"
#include "game/match/damage_info.h"

class AudioClip;
class Template;

class kv_Grenade : public Component {
 public:
  // Set by the template.
  bool OnHit = true;                    // false: ignores everything that it touches
  float TimeToExploit = 10;             // seconds from the first contact to the explosion
  std::shared_ptr<Template> explosion;  // contains a kv_Blast
  bool flash = false;                   // blinds instead of hurting
  std::shared_ptr<AudioClip> BeepAudio;
  FIELDS(kv_Grenade, OnHit, TimeToExploit, explosion, flash, BeepAudio)

  void SetUp(const kv_BulletInitSettings& s);  // also launches it
  void Detonation();                           // explodes immediately
  void ConfigureBlast(SceneObject& blast) const;
  bool IsShownFor(const std::string& thrower) const;  // displays a grenade of another game

 protected:
  void WhenStarted() override;
  void EachPhysicsStep() override;
  void WhenTouched(const Contact& contact) override;

 private:
  void Counter();  // called regularly to check the time
  void Explode(Vec3 place, Quat rotation);

  kv_BulletInitSettings settings;
  bool isTimerEnabled = false;
  bool hasExploded = false;  // the grenade still exists until the end of the frame
};

// Displays a grenade that another game has reported for this gun.
void ShowGrenade(const Template& grenade, SceneObject& gun, Vec3 place, Quat turn,
                 kv_BulletInitSettings settings);

// Call this when another game reports that an explosion at `place` has hit somebody. The displayed grenade
// explodes there, too, even if the victim is elsewhere in this game.
void ExplodeShownGrenade(const std::string& thrower, Vec3 place);
