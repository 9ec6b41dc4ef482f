// A place from which sounds come.
#pragma once

#include "engine/scene/scene_object.h"
#include "engine/sound/audio_clip.h"
#include "engine/sound/mixer.h"

class AudioSource : public Component {
 public:
  std::shared_ptr<AudioClip> clip;
  float volume = 1, pitch = 1;
  bool loop = false;
  bool spatial = true;        // else it sounds the same everywhere
  float spread = 0;           // degrees between its left and right
  float fullUpTo = 2;         // metres from it where it still has its whole loudness
  bool playsAtStart = false;  // whenever it is switched on
  std::shared_ptr<const MixerGroup> output;

  // Sounds run on real time and end after their clip's length, with or without a device. On an inactive
  // object they are silence.
  void Play();                                                      // the clip, from the beginning
  void PlayOnce(std::shared_ptr<AudioClip> once, float share = 1);  // beside what sounds already
  void Stop();
  bool IsPlaying() const;

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  void Begin(std::shared_ptr<AudioClip> what, float share, bool once);
};
