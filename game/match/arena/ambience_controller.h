// Plays distant sounds, each from a random point on the border of an area.
#pragma once

#include "engine/base/math.h"
#include "game/match/arena/random_sounds.h"

class AmbienceController : public Component {
 public:
  struct AmbienceDistance {
    RandomClips pace{RandomClips::Acceptance::BelowRoll};
    Ref<SceneObject> ambienceDistanceRoot;  // moved to where the sound comes from
    Ref<AudioSource> audioSource;
    AudioClipItems ambienceClip;
  };

  // Set by the scene.
  Vec3 AreaLevel{100, 10, 100};  // metres; the height is ignored
  AmbienceDistance _ambienceDistance;

  void PlayAmbienceClip(int index = -1);  // from 1: the index of the clip to play, else a random one
  void PlayPositionUpate();

 protected:
  void WhenCreated() override { _ambienceDistance.pace.Begin(); }
  void AfterFrame() override;
};
