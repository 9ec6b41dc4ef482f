/*
 * Turns calls on a source into voices in the list that Sound keeps. The source holds no playing
 * state of its own, so IsPlaying() searches that list.
 */
#include "engine/sound/audio_source.h"

#include "engine/sound/sound.h"

void AudioSource::Play() {
  // Ends only the source's own clip; sounds from PlayOnce() go on. This happens even if Begin()
  // then starts nothing.
  Sound::End(*this, false);
  Begin(clip, 1, false);
}
void AudioSource::PlayOnce(std::shared_ptr<AudioClip> once, float share) {
  Begin(std::move(once), share, true);
}
void AudioSource::Begin(std::shared_ptr<AudioClip> what, float share, bool once) {
  if (!what || !ActiveAndEnabled()) return;
  Voice voice;
  voice.source = this;
  voice.clip = std::move(what);
  voice.share = share, voice.once = once;
  Sound::Begin(std::move(voice));
}
void AudioSource::Stop() {
  Sound::End(*this, true);
}

bool AudioSource::IsPlaying() const {
  const auto& voices = Sound::Voices();
  return std::any_of(voices.begin(), voices.end(),
                     [&](const Voice& voice) { return voice.source.Get() == this; });
}

void AudioSource::WhenEnabled() {
  if (playsAtStart) Play();
}
void AudioSource::WhenDisabled() {
  Stop();
}
