// The music of a match. In the monster mode, it only plays while there are monsters around the player.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class AudioClip;
class AudioSource;
class kv_GameManager;

class MusicController : public Component {
 public:
  // Set by the scene.
  Ref<AudioSource> audioSource;            // null: the one on the same object
  std::shared_ptr<AudioClip> GameMode_GV;  // the music for the monster mode
  float RadiusZone = 100;                  // squared distance, in metres, within which monsters are near

  static void AddMorkins(SceneObject& morkin);  // the music follows these monsters
  // Counts only the living. `zone` is a squared distance.
  static std::uint8_t GetCountMorkinsInZone(Vec3 position, float zone);

 protected:
  void WhenStarted() override;
  void AfterFrame() override;

 private:
  void FollowMonsters(const SceneObject& camera);
  void Fade(float towards);

  inline static std::vector<Ref<SceneObject>> MorkinsList;
  Ref<kv_GameManager> gameManager;
  bool followsMonsters_ = false;
  float timeAction = 0;  // accumulated seconds of fighting, 0 to 8
  bool activeAction = false;
};
