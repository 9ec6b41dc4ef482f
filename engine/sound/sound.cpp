/*
 * Keeps the list of playing voices, moves them forward in real time and removes those that have
 * ended. AudioSource and PlayAt() add voices through Begin(), and End() removes those of one
 * source. Pitch, loop and volume are read from the source while it plays, so changes to them
 * affect running sounds.
 */
#include "engine/sound/sound.h"

#include "engine/base/log.h"
#include "engine/scene/frame.h"
#include "engine/storage/files.h"
#include "engine/storage/json_kind.h"
#include "engine/time/time.h"

namespace {

std::vector<Voice> voices;
float volumeOfAll = 1;

// Returns false once the clip has ended.
bool Advance(Voice& voice, float seconds) {
  const AudioSource* source = voice.source.Get();
  const double length = voice.clip->Length();
  // A negative pitch counts as 0, which holds the position.
  voice.position += seconds * (source ? std::max(source->pitch, 0.0f) : 1);
  if (voice.position < length) return true;
  // A clip of length 0 ends here even if it should loop, because fmod() by 0 gives no number.
  if (!source || !source->loop || voice.once || !(length > 0)) return false;
  // Keeps the overshoot, so that loops stay in time: 2.3 seconds into a clip of 2 seconds goes on
  // at 0.3.
  voice.position = std::fmod(voice.position, length);
  return true;
}

void AdvanceAll() {
  const float seconds = Time::RealFrameTime();
  std::erase_if(voices, [&](Voice& voice) { return !Advance(voice, seconds); });
}

std::shared_ptr<AudioClip> LoadClip(const std::string& path) {
  const auto bytes = Files::Read(Files::ContentFolder() / (path + ".wav"));
  auto clip = bytes ? AudioClip::FromWav(*bytes) : nullptr;
  if (bytes && !clip) Log::Warning("Not a sound file: " + path);
  return clip;
}

}

void StartSound() {
  Resources::AddKind<AudioClip>(LoadClip);
  Resources::AddJsonKind<Mixer>({"groups"}, Mixer::FromJson);
  // Run this early in the frame, so that sounds started later in it keep their whole length.
  Frame::At(Phase::Messages, AdvanceAll);
}

void Sound::SetVolume(float volume) {
  volumeOfAll = Clamp01(volume);
}
float Sound::Volume() {
  return volumeOfAll;
}

void Sound::PlayAt(std::shared_ptr<AudioClip> clip, Vec3 position, float volume) {
  if (!clip) return;
  if (!IsFinite(position)) return Log::Warning("The position of a sound isn't finite: " + clip->Path());
  Voice voice;
  voice.clip = std::move(clip);
  voice.place = position, voice.share = volume, voice.once = true;
  Begin(std::move(voice));
}

const std::vector<Voice>& Sound::Voices() {
  return voices;
}

float Sound::Loudness(const Voice& voice) {
  const AudioSource* source = voice.source.Get();
  const float own = source ? source->volume * (source->output ? source->output->Gain() : 1) : 1;
  // For example, a share of 0.5, a source volume of 0.8 and an overall volume of 0.5 give 0.2
  // without a mixer group.
  return std::max(voice.share * own, 0.0f) * volumeOfAll;
}

void Sound::Begin(Voice voice) {
  static std::uint64_t begun = 0;
  voice.number = ++begun;
  voices.push_back(std::move(voice));
}
void Sound::End(const AudioSource& source, bool alsoOnce) {
  std::erase_if(
      voices, [&](const Voice& voice) { return voice.source.Get() == &source && (alsoOnce || !voice.once); });
}
