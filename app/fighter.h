// Plays the local avatar like a person: looks, turns, fights and hunts. It uses the on-screen controls, so
// that a person can take over with keys and mouse at any time.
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
  ~Fighter();  // releases all controls
  Fighter(const Fighter&) = delete;
  Fighter& operator=(const Fighter&) = delete;

  // Call it once per frame, before the avatar's components run.
  void Play(float seconds);

 private:
  // Choosing an enemy.
  std::vector<SceneObject*> Enemies() const;  // only living ones
  SceneObject* Nearest(bool inSight) const;   // null if there is none
  bool Sees(const SceneObject& enemy) const;
  SceneObject* Attacker();  // the enemy who has just hit the avatar, or null
  void ChooseEnemy(float seconds);

  // Actions.
  void Fight(float seconds);
  void Hunt(float seconds);
  void TakeCare(float seconds);  // heals and reloads
  bool IsHurt() const;
  const kv_Gun* Gun() const;
  void ChooseGoal(float seconds);
  void RunOn(float seconds);
  void Walk(Vec3 way) const;
  float TurnTo(Vec3 point, float seconds) const;  // returns how many degrees are left
  Vec3 Feet() const;

  Ref<kv_GameManager> match_;
  Ref<NavAgent> guide_;           // finds the way, and runs ahead
  Ref<SceneObject> eyes_, body_;  // of the current life

  Ref<SceneObject> enemy_;
  float seenFor_ = 0, unseenFor_ = 0;  // seconds
  float health_ = 0;                   // in the last frame
  Vec3 aim_{0}, error_{0};
  float steady_ = 0, keepsSide_ = 0;  // seconds until error_ and side_ change
  float side_ = 1;                    // 1: right, -1: left

  float heals_ = 0;                  // seconds until the next med kit may be used
  float keepsGoal_ = 0, waits_ = 0;  // seconds; waits_: how long the guide has been waiting
  Vec3 spot_{0};
  float held_ = 0;  // seconds near spot_
};
