#include "engine/window/sound/sound_player.h"

#include <AL/alext.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/picture/camera.h"
#include "engine/sound/sound.h"
#include "engine/storage/files.h"
#include "engine/time/time.h"

namespace {

constexpr double kFadeOut = 0.05;     // seconds; stopping immediately would make a click
constexpr double kLoopSkips = 0.001;  // seconds that a loop skips when it starts
constexpr float kFullUpTo = 2;        // metres, for sounds without a source
constexpr float kFarthest = 90;       // metres; beyond this distance, sounds don't get quieter
constexpr float kFallOff = 1.2f;
constexpr float kWidth = 1.5f;  // metres; sounds closer than this are heard on both sides

// On the device, the z axis points towards the listener.
std::array<float, 3> ForDevice(Vec3 v) {
  return {v.x, v.y, -v.z};
}

// Empty: it isn't in the world, and sounds the same everywhere.
std::optional<Vec3> PlaceOf(const Voice& voice) {
  const AudioSource* source = voice.source.Get();
  if (!source) return voice.place;
  return source->spatial ? std::optional(source->Owner().Position()) : std::nullopt;
}

bool Loops(const Voice& voice) {
  const AudioSource* source = voice.source.Get();
  return source && source->loop && !voice.once;
}

// Music and weather. Changes in their volume would be noticeable.
bool IsSteady(const Voice& voice) {
  return Loops(voice) && !PlaceOf(voice);
}

}

SoundPlayer::SoundPlayer() {
  alDistanceModel(AL_NONE);  // Heard() calculates it
  alListenerf(AL_GAIN, SoundLimiter::kLoudness);
  for (Playing& playing : playing_) {
    alGenSources(1, &playing.source);
    alSourcef(playing.source, AL_SOURCE_RADIUS, kWidth);
  }
}

SoundPlayer::~SoundPlayer() {
  for (const Playing& playing : playing_) alDeleteSources(1, &playing.source);
  for (const auto& [clip, loaded] : clips_) alDeleteBuffers(1, &loaded.buffer);
}

SoundPlayer::Playing* SoundPlayer::Find(std::uint64_t number) {
  const auto found = std::find_if(playing_.begin(), playing_.end(),
                                  [&](const Playing& playing) { return playing.number == number; });
  return found == playing_.end() ? nullptr : &*found;
}

// The volume at the listener's position. It never exceeds that of the clip, but a voice that is mixed louder
// can be heard from farther away.
float SoundPlayer::Heard(const Voice& voice) const {
  const AudioSource* source = voice.source.Get();
  float loudness = Sound::Loudness(voice);
  if (const auto place = PlaceOf(voice)) {
    const float full = source ? std::max(source->fullUpTo, 0.1f) : kFullUpTo;
    const float away = std::min(Distance(*place, ears_), kFarthest);
    loudness *= full / (full + kFallOff * std::max(away - full, 0.0f));
  }
  return std::min(loudness, 1.0f);
}

void SoundPlayer::FindLoudest() {
  loudest_.clear();
  for (const Voice& voice : Sound::Voices()) loudest_.push_back(&voice);
  if (loudest_.size() <= kMostAtOnce) return;
  std::nth_element(loudest_.begin(), loudest_.begin() + kMostAtOnce, loudest_.end(),
                   [&](const Voice* one, const Voice* other) { return Heard(*one) > Heard(*other); });
  loudest_.resize(kMostAtOnce);
}

// From -1 (left) to 1 (right).
float SoundPlayer::Side(const Voice& voice) const {
  const Vec3 towards = PlaceOf(voice).value_or(ears_) - ears_;
  return glm::dot(towards, right_) / std::max(Length(towards), kWidth);
}

void SoundPlayer::Limit() {
  for (const Voice* voice : loudest_) {
    const float highest = Load(voice->clip).peaks.After(voice->position) * Heard(*voice);
    limiter_.Add(highest, Side(*voice), IsSteady(*voice));
  }
  share_ = limiter_.Share(Time::RealFrameTime());
}

void SoundPlayer::Play() {
  PlaceListener();
  FindLoudest();
  Limit();
  for (Playing& playing : playing_) {
    const auto isIt = [&](const Voice* voice) { return voice->number == playing.number; };
    if (playing.number != 0 && std::ranges::none_of(loudest_, isIt)) FadeOut(playing);
  }
  for (const Voice* voice : loudest_) {
    if (Playing* playing = Find(voice->number)) {
      Adjust(*playing, *voice);
    } else if (Playing* free = Find(0)) {
      Begin(*free, *voice);
    }
  }
}

void SoundPlayer::Begin(Playing& playing, const Voice& voice) {
  const ALuint buffer = Load(voice.clip).buffer;
  if (!buffer) return;
  playing.number = voice.number;
  alSourcei(playing.source, AL_BUFFER, static_cast<ALint>(buffer));
  // A loop may not begin with silence. The device avoids a click by fading in, but only if it starts after
  // the first sample.
  const double from = std::max(voice.position, Loops(voice) ? kLoopSkips : 0);
  alSourcef(playing.source, AL_SEC_OFFSET, static_cast<float>(from));
  Adjust(playing, voice);
  alSourcePlay(playing.source);
}

// The device changes volumes gradually, while it mixes the next few hundredths of a second.
void SoundPlayer::FadeOut(Playing& playing) {
  const double now = Clock::Shared().RealSeconds();
  if (!playing.fadesUntil) {
    alSourcef(playing.source, AL_GAIN, 0);
    playing.fadesUntil = now + kFadeOut;
  } else if (now >= *playing.fadesUntil) {
    alSourceStop(playing.source);
    alSourcei(playing.source, AL_BUFFER, 0);
    playing.number = 0;
  }
}

void SoundPlayer::Adjust(Playing& playing, const Voice& voice) {
  const AudioSource* source = voice.source.Get();
  const auto place = PlaceOf(voice);
  playing.fadesUntil.reset();
  alSourcef(playing.source, AL_GAIN, Heard(voice) * (IsSteady(voice) ? 1 : share_));
  alSourcef(playing.source, AL_PITCH, source ? std::max(source->pitch, 0.01f) : 1);
  alSourcei(playing.source, AL_LOOPING, Loops(voice));
  alSourcei(playing.source, AL_SOURCE_RELATIVE, !place);
  alSourcefv(playing.source, AL_POSITION, ForDevice(place.value_or(Vec3(0))).data());
}

void SoundPlayer::PlaceListener() {
  const Camera* camera = Camera::Main();
  if (!camera && !Camera::All().empty()) camera = Camera::All().front();
  if (!camera) return;
  const SceneObject& ears = camera->Owner();
  ears_ = ears.Position(), right_ = ears.Right();
  const auto forward = ForDevice(ears.Forward()), up = ForDevice(ears.Up());
  const float facing[] = {forward[0], forward[1], forward[2], up[0], up[1], up[2]};
  alListenerfv(AL_POSITION, ForDevice(ears_).data());
  alListenerfv(AL_ORIENTATION, facing);
}

const SoundPlayer::Clip& SoundPlayer::Load(const std::shared_ptr<AudioClip>& clip) {
  const auto [entry, isNew] = clips_.try_emplace(clip);
  Clip& loaded = entry->second;
  if (!isNew) return loaded;
  const auto bytes = Files::Read(Files::ContentFolder() / (clip->Path() + ".wav"));
  const auto wav = bytes ? ReadWav(*bytes) : std::nullopt;
  if (!wav || wav->channels > 2 || (wav->bitsPerSample != 8 && wav->bitsPerSample != 16)) {
    Log::Warning("This sound can't be played: " + clip->Path());
    return loaded;
  }
  const bool stereo = wav->channels == 2;
  const ALenum format = wav->bitsPerSample == 8 ? (stereo ? AL_FORMAT_STEREO8 : AL_FORMAT_MONO8)
                                                : (stereo ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16);
  alGenBuffers(1, &loaded.buffer);
  alBufferData(loaded.buffer, format, wav->samples.data(), static_cast<ALsizei>(wav->samples.size()),
               wav->samplesPerSecond);
  loaded.peaks = SoundPeaks(*wav);
  return loaded;
}
