// The sounds that are playing. A sound device reads this list. Without a device, sounds still run and end.
#pragma once

#include "engine/base/math.h"
#include "engine/sound/audio_source.h"

void StartSound();  // called by StartWorld()

struct Voice {
  std::uint64_t number = 0;  // unique: the device starts sounds with a number that it doesn't know
  Ref<AudioSource> source;   // null: plays at `place`
  Vec3 place{0};
  std::shared_ptr<AudioClip> clip;
  float share = 1;      // multiplied by the source's volume
  bool once = false;    // plays in addition to the source's own clip and never loops
  double position = 0;  // seconds into the clip
};

namespace Sound {

void SetVolume(float volume);  // the overall volume, 0 to 1
float Volume();

// Plays a sound without a source.
void PlayAt(std::shared_ptr<AudioClip> clip, Vec3 position, float volume = 1);

const std::vector<Voice>& Voices();
// Includes the volumes of its source and mixer group, and the overall volume.
float Loudness(const Voice& voice);

// Used by AudioSource.
void Begin(Voice voice);
void End(const AudioSource& source, bool alsoOnce);

}
