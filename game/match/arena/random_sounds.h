// Random sounds with pauses between them, for a place or for a monster.
#pragma once

#include "engine/scene/component.h"
#include "engine/sound/audio_clip.h"

class AudioSource;
class kv_AISync;

struct AudioClipItem {
  std::shared_ptr<AudioClip> audioClip;
  std::uint8_t Roll = 50;  // how likely it is to be accepted when drawn, in percent
  bool isPlay = false;     // whether this clip was played last
};
using AudioClipItems = std::vector<AudioClipItem>;

// Decides when to play the next sound, and which one.
class RandomClips {
 public:
  enum class Acceptance { BelowRoll, UpToRoll };
  explicit RandomClips(Acceptance acceptance) : acceptance_(acceptance) {}

  float weitTime = 10;  // seconds; each pause lasts 1.5 to 2.5 times as long

  void Begin() { WaitAfter(0); }
  bool IsDue();  // call this in each frame; checks the time about 40 times per second
  // Returns a random clip and starts the pause that follows it. If `index` is 1 or more, returns the clip at
  // that index instead.
  std::shared_ptr<AudioClip> Next(AudioClipItems& clips, int index = -1);

 private:
  int Draw(const AudioClipItems& clips) const;
  void WaitAfter(float seconds);

  Acceptance acceptance_;
  float ambienceDistanceCurTime = 0, timer = 0;  // seconds
  std::size_t oldIndexClipPlay = 0;
};

class RandomSoundFxController : public Component {
 public:
  RandomClips pace{RandomClips::Acceptance::UpToRoll};
  Ref<AudioSource> audioSource;
  AudioClipItems ambienceClip;

 protected:
  void WhenCreated() override { pace.Begin(); }
  void AfterFrame() override;
};

// The same for monsters, with a set of clips for each kind.
class RandomSoundFxMFController : public Component {
 public:
  RandomClips pace{RandomClips::Acceptance::UpToRoll};
  Ref<AudioSource> audioSource;
  Ref<kv_AISync> AISync;               // null: always uses AmbienceClipDefault
  AudioClipItems AmbienceClipDefault;  // the current set
  AudioClipItems AmbienceMClips, AmbienceFClips, AmbienceMonserClips;

 protected:
  void WhenCreated() override { pace.Begin(); }
  void WhenStarted() override;
  void AfterFrame() override;

 private:
  Routine ChooseLater(float seconds);
  void ChooseSet();
};
