// Plays sounds from the position of its object.
#pragma once

#include "engine/scene/scene_object.h"
#include "engine/sound/audio_clip.h"
#include "engine/sound/mixer.h"

class AudioSource : public Component {
 public:
  std::shared_ptr<AudioClip> clip;
  float volume = 1, pitch = 1;
  bool loop = false;
  bool spatial = true;        // false: sounds the same everywhere
  float spread = 0;           // degrees between its left and right channels; the sound device ignores it
  float fullUpTo = 2;         // metres; it is played at full volume up to this distance
  bool playsAtStart = false;  // each time it is enabled
  std::shared_ptr<const MixerGroup> output;

  // Sounds play in real time and end after their clip's length, even without a sound device. On an inactive
  // object or while disabled, a source stays silent.
  void Play();                                                      // the clip, from the beginning
  void PlayOnce(std::shared_ptr<AudioClip> once, float share = 1);  // in addition to what is already playing
  void Stop();
  bool IsPlaying() const;

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  void Begin(std::shared_ptr<AudioClip> what, float share, bool once);
};
