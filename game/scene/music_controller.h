// The music of a match. In the monster mode it comes and goes with the monsters around the player.
#pragma once

#include "engine/scene/component.h"

class AudioClip;
class AudioSource;
class kv_GameManager;

class MusicController : public Component {
 public:
  // Set by the scene.
  Ref<AudioSource> audioSource;            // none: the one on the same object
  std::shared_ptr<AudioClip> GameMode_GV;  // the monster mode's
  float RadiusZone = 100;                  // the square of the metres within which a monster is near

 protected:
  void WhenStarted() override;
  void AfterFrame() override;

 private:
  void FollowMonsters(const SceneObject& camera);
  void Fade(float towards);

  Ref<kv_GameManager> gameManager;
  bool followsMonsters_ = false;
  float timeAction = 0;  // seconds of fighting that built up, 0 to 8
  bool activeAction = false;
};
