/*
 * Plays random clips with pauses in between. RandomClips keeps the time and the choice: Begin()
 * sets the first pause, IsDue() counts it down in each frame, and Next() picks a clip and sets the
 * pause after it. The two controllers only connect this to an audio source; the one for monsters
 * also picks the set of clips by kind.
 */
#include "game/match/arena/random_sounds.h"

#include "engine/base/random.h"
#include "engine/sound/audio_source.h"
#include "engine/time/time.h"
#include "game/account/catalogue/morkin_settings.h"
#include "game/match/bots/ai_sync.h"

namespace {

constexpr float kLookEvery = 0.024f;  // seconds
constexpr float kKindKnownAfter = 4;  // seconds

void PlayNext(RandomClips& pace, AudioClipItems& clips, const Ref<AudioSource>& source) {
  if (!pace.IsDue() || clips.empty() || !source) return;
  source->clip = pace.Next(clips);
  source->Play();
}

}

void RandomClips::WaitAfter(float seconds) {
  // With a weitTime of 10 and a clip of 3 seconds, the wait is 3 + 10 + 5 to 15, so 18 to 28
  // seconds.
  ambienceDistanceCurTime = seconds + weitTime + Random::Shared().Between(0.5f * weitTime, 1.5f * weitTime);
}

bool RandomClips::IsDue() {
  const float frame = Time::FrameTime();
  if (ambienceDistanceCurTime >= 0) ambienceDistanceCurTime -= frame;
  timer -= frame;
  // In frames of 0.016 s, every second call gets past this. Once the pause is over, each check
  // returns true until Next() starts another.
  if (timer > 0) return false;
  timer = kLookEvery;
  return ambienceDistanceCurTime <= 0;
}

// Avoids the clip that was played last. If no other is accepted after several tries, returns any clip.
int RandomClips::Draw(const AudioClipItems& clips) const {
  Random& random = Random::Shared();
  const int count = static_cast<int>(clips.size());
  for (int tries = 0; tries < count; ++tries) {
    const int drawn = random.Below(0, count);
    const AudioClipItem& clip = clips[static_cast<std::size_t>(drawn)];
    if (clip.isPlay) continue;
    // A Roll of 50 accepts rolls below 50, and with UpToRoll also 50 itself.
    const int roll = random.Between(0, 100);
    if (roll < clip.Roll || (roll == clip.Roll && acceptance_ == Acceptance::UpToRoll)) return drawn;
  }
  // Ignores both Roll and isPlay, so a list with a single clip can repeat it.
  return random.Below(0, count);
}

std::shared_ptr<AudioClip> RandomClips::Next(AudioClipItems& clips, int index) {
  // Index 0 or one past the end leads to a random clip. The list must not be empty.
  const bool given = index >= 1 && index < std::ssize(clips);
  const auto chosen = static_cast<std::size_t>(given ? index : Draw(clips));
  // The list may be another, shorter one than last time, since ChooseSet can replace it.
  if (oldIndexClipPlay < clips.size()) clips[oldIndexClipPlay].isPlay = false;
  clips[chosen].isPlay = true;
  oldIndexClipPlay = chosen;
  const auto& clip = clips[chosen].audioClip;
  WaitAfter(clip ? clip->Length() : 0);
  return clip;
}

void RandomSoundFxController::AfterFrame() {
  PlayNext(pace, ambienceClip, audioSource);
}

void RandomSoundFxMFController::WhenStarted() {
  if (!AISync) return;
  ChooseSet();
  // The kind may not be known yet. Until the second choice, the set for other monsters is used.
  if (AISync->MorkinType == MorkinType::None) StartRoutine(ChooseLater(kKindKnownAfter));
}

Routine RandomSoundFxMFController::ChooseLater(float seconds) {
  co_await Seconds(seconds);
  // AISync may have disappeared during the wait.
  if (AISync) ChooseSet();
}

void RandomSoundFxMFController::ChooseSet() {
  const MorkinType kind = AISync->MorkinType;
  AmbienceClipDefault = kind == MorkinType::Male     ? AmbienceMClips
                        : kind == MorkinType::Female ? AmbienceFClips
                                                     : AmbienceMonserClips;
}

void RandomSoundFxMFController::AfterFrame() {
  PlayNext(pace, AmbienceClipDefault, audioSource);
}
