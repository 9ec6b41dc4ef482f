// Where nobody may stay in a match: he is warned, and dies after some seconds.
#pragma once

#include "game/match/photon_helper.h"

class Collider;

// Kills the local player who stays in it.
class kv_DeathZone : public kv_PhotonHelper {
 public:
  int TimeToDeat = 5;                               // seconds, for the first time; then 5 again
  std::string CustomMessage = "gp_forbidden_zone";  // a text's key, or the text itself
  Ref<SceneObject> KillZoneUI;                      // none: the match's own

 protected:
  void WhenCreated() override;
  void WhenTriggerEntered(Collider& other) override;
  void WhenTriggerLeft(Collider& other) override;

 private:
  void CountDown();
  void ShowWarning();
  void Stop();
  Ref<SceneObject> inside;  // the avatar that entered
};

// Kills the local player who stays where no monster can strike him.
class Refuge : public Component {
 protected:
  void EachFrame() override;

 private:
  void Warn(int secondsLeft);  // 0: no more
  bool isInside_ = false;      // who jumps is still where he jumped from
  float spent_ = 0;            // seconds; they wear off as slowly, or he would hop between two such places
  int warnedOf_ = 0;
};
