// Places where players may not stay in a match. They are warned, and die after a few seconds.
#pragma once

#include "game/match/rules/photon_helper.h"

class Collider;

// Kills the local player if they stay inside its collider.
class kv_DeathZone : public kv_PhotonHelper {
 public:
  int TimeToDeat = 5;  // seconds until death when it is first entered; from then on, 5
  std::string CustomMessage = "gp_forbidden_zone";  // a text key, or the text itself
  Ref<SceneObject> KillZoneUI;                      // the warning; null: the one shared by the match

 protected:
  void WhenCreated() override;
  void WhenTriggerEntered(Collider& other) override;
  void WhenTriggerLeft(Collider& other) override;

 private:
  void CountDown();
  void ShowWarning();
  void Stop();
  Ref<SceneObject> inside;  // the avatar inside
};

// Kills the local player if they stay where no monster can reach them.
class Refuge : public Component {
 protected:
  void EachFrame() override;

 private:
  void Warn(int secondsLeft);  // 0: hides the warning
  bool isInside_ = false;      // out of the monsters' reach; doesn't change while the player is in the air
  // Seconds spent out of reach. Counts down again elsewhere, and no faster, so that players can't reset it by
  // hopping between two such places.
  float spent_ = 0;
  int warnedOf_ = 0;
};
