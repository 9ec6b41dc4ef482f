// Plays the sounds of engine/sound in OpenAL's current context, which must outlive it.
#pragma once

#include <AL/al.h>

#include "engine/base/math.h"
#include "engine/window/sound/sound_limiter.h"

class AudioClip;
struct Voice;

class SoundPlayer {
 public:
  SoundPlayer();
  ~SoundPlayer();
  SoundPlayer(const SoundPlayer&) = delete;
  SoundPlayer& operator=(const SoundPlayer&) = delete;
  void Play();  // call it once per frame

 private:
  static constexpr std::size_t kMostAtOnce = 48;  // if there are more, the quietest aren't played

  struct Playing {
    std::uint64_t number = 0;  // of the voice; 0: free
    ALuint source = 0;
    std::optional<double> fadesUntil;  // by the clock; set once the voice is no longer played
  };
  struct Clip {
    ALuint buffer = 0;  // 0: can't be played
    SoundPeaks peaks;
  };
  Playing* Find(std::uint64_t number);
  float Heard(const Voice& voice) const;
  void FindLoudest();
  float Side(const Voice& voice) const;
  void Limit();
  void Begin(Playing& playing, const Voice& voice);
  void Adjust(Playing& playing, const Voice& voice);
  void FadeOut(Playing& playing);
  void PlaceListener();
  const Clip& Load(const std::shared_ptr<AudioClip>& clip);

  Vec3 ears_{0}, right_{1, 0, 0};
  SoundLimiter limiter_;
  float share_ = 1;                    // volume factor for all voices that aren't steady
  std::vector<const Voice*> loudest_;  // in this frame
  // Twice as many, because old voices fade out while new ones begin.
  std::array<Playing, 2 * kMostAtOnce> playing_;
  std::unordered_map<std::shared_ptr<AudioClip>, Clip> clips_;
};
