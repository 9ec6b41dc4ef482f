// Plays the local avatar as a person would: he sees, turns, fights and hunts. He works the same controls as
// fingers on a touch screen, so that keys and mouse stay free for whoever sits there.
#pragma once

#include "engine/base/math.h"
#include "engine/base/ref.h"

class NavAgent;
class SceneObject;
class kv_GameManager;
class kv_Gun;

class Fighter {
 public:
  explicit Fighter(kv_GameManager& match);
  ~Fighter();  // lets go of all controls
  Fighter(const Fighter&) = delete;
  Fighter& operator=(const Fighter&) = delete;

  // One frame, before the avatar's own.
  void Play(float seconds);

 private:
  // Whom he fights.
  std::vector<SceneObject*> Enemies() const;  // those alive
  SceneObject* Nearest(bool inSight) const;   // of them
  bool Sees(const SceneObject& enemy) const;
  SceneObject* Attacker();  // who has just hit him
  void ChooseEnemy(float seconds);

  // What he does then.
  void Fight(float seconds);
  void Hunt(float seconds);
  void TakeCare(float seconds);  // of his health and his gun
  bool IsHurt() const;
  const kv_Gun* Gun() const;
  void ChooseGoal(float seconds);
  void RunOn(float seconds);
  void Walk(Vec3 way) const;
  float TurnTo(Vec3 point, float seconds) const;  // gives how many degrees are left
  Vec3 Feet() const;

  Ref<kv_GameManager> match_;
  Ref<NavAgent> guide_;           // knows the way and runs ahead
  Ref<SceneObject> eyes_, body_;  // of this life

  Ref<SceneObject> enemy_;
  float seenFor_ = 0, unseenFor_ = 0;  // seconds
  float health_ = 0;                   // in the last frame
  Vec3 aim_{0}, error_{0};
  float steady_ = 0, keepsSide_ = 0;  // seconds until the error or the side changes
  float side_ = 1;                    // to the right, or -1

  float heals_ = 0;                  // seconds until he uses another kit
  float keepsGoal_ = 0, waits_ = 0;  // seconds; the latter of his guide
  Vec3 spot_{0};
  float held_ = 0;  // seconds near that spot
};
