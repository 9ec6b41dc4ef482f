// Sounds that come now and then, drawn from a set: of a place, or of a monster by its kind.
#pragma once

#include "engine/scene/component.h"
#include "engine/sound/audio_clip.h"

class AudioSource;
class kv_AISync;

struct AudioClipItem {
  std::shared_ptr<AudioClip> audioClip;
  std::uint8_t Roll = 50;  // how readily it is taken when it is drawn, of 100
  bool isPlay = false;     // it was the last one
};
using AudioClipItems = std::vector<AudioClipItem>;

// When the next sound comes, and which one it is.
class RandomClips {
 public:
  enum class Acceptance { BelowRoll, UpToRoll };
  explicit RandomClips(Acceptance acceptance) : acceptance_(acceptance) {}

  float weitTime = 10;  // seconds; each pause lasts 1.5 to 2.5 times as long

  void Begin() { WaitAfter(0); }
  bool IsDue();  // in each frame; looks some 40 times a second
  // The drawn one; its pause has begun then. A place from 1 on is taken instead of a drawn one.
  std::shared_ptr<AudioClip> Next(AudioClipItems& clips, int place = -1);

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

// With a set for each kind of monster.
class RandomSoundFxMFController : public Component {
 public:
  RandomClips pace{RandomClips::Acceptance::UpToRoll};
  Ref<AudioSource> audioSource;
  Ref<kv_AISync> AISync;               // none: the default set is what counts
  AudioClipItems AmbienceClipDefault;  // in use
  AudioClipItems AmbienceMClips, AmbienceFClips, AmbienceMonserClips;

 protected:
  void WhenCreated() override { pace.Begin(); }
  void WhenStarted() override;
  void AfterFrame() override;

 private:
  Routine ChooseLater(float seconds);
  void ChooseSet();
};
