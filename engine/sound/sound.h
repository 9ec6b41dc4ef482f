// What sounds now. A device reads it; without one, sounds run and end all the same.
#pragma once

#include "engine/base/math.h"
#include "engine/sound/audio_source.h"

void StartSound();  // called by StartWorld()

struct Voice {
  std::uint64_t number = 0;  // counts the sounds ever begun: a device starts those that it doesn't know
  Ref<AudioSource> source;   // none: it sounds at its place
  Vec3 place{0};
  std::shared_ptr<AudioClip> clip;
  float share = 1;      // of the source's volume
  bool once = false;    // begun beside the source's own clip; never loops
  double position = 0;  // seconds into the clip
};

namespace Sound {

void SetVolume(float volume);  // 0 to 1, of everything
float Volume();

// A sound that needs no source.
void PlayAt(std::shared_ptr<AudioClip> clip, Vec3 position, float volume = 1);

const std::vector<Voice>& Voices();
float Loudness(const Voice& voice);  // with its source, its mixer group and the volume of everything

// For sources.
void Begin(Voice voice);
void End(const AudioSource& source, bool alsoOnce);

}
