// Sounds that come from afar, each from another point on the border of an area.
#pragma once

#include "engine/base/math.h"
#include "game/scene/random_sounds.h"

class AmbienceController : public Component {
 public:
  struct AmbienceDistance {
    RandomClips pace{RandomClips::Acceptance::BelowRoll};
    Ref<SceneObject> ambienceDistanceRoot;  // moves to where the sound comes from
    Ref<AudioSource> audioSource;
    AudioClipItems ambienceClip;
  };

  // Set by the scene.
  Vec3 AreaLevel{100, 10, 100};  // metres; the height doesn't matter
  AmbienceDistance _ambienceDistance;

  void PlayAmbienceClip(int place = -1);  // from 1 on: this one
  void PlayPositionUpate();

 protected:
  void WhenCreated() override { _ambienceDistance.pace.Begin(); }
  void AfterFrame() override;
};
