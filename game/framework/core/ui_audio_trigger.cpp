#include "game/framework/core/ui_audio_trigger.h"

#include "engine/base/log.h"
#include "engine/sound/sound.h"

namespace {

void BuildSource(SceneObject& root) {
  auto& audio = root.Add<AudioSource>();
  audio.spatial = false;
  if (const auto mixer = Resources::Load<Mixer>("Sounds/Mixers/MasterMixer"))
    audio.output = mixer->Group("SoundFX");
}

// Buttons with the same template name share a template, and so its small pool of sound sources.
const Template& SourceTemplate(const std::string& name) {
  const auto known = Resources::Load<Template>(name);
  return known ? *known : *Template::Register(name, BuildSource);
}

Pool& SoundPool(const std::string& poolName, const std::string& prefabName) {
  if (Pool* pool = Pools::Find(poolName)) return *pool;
  Pool& pool = Pools::Create(poolName);
  pool.For(SourceTemplate(prefabName)) = {.preload = 5, .limit = 5, .keepIdle = 10, .idleSeconds = 1};
  Log::Write(poolName + " was created.");
  return pool;
}

}

// Subscribes with Add, not Hear, so that a button is still heard if its click hides its own page.
void UIAudioTrigger::WhenCreated() {
  Widget* widget = Get<Widget>();
  if (!widget) return;
  widget->OnTapped.Add(this, &UIAudioTrigger::OnClick);
  widget->OnUp.Add(this, &UIAudioTrigger::OnUp);
  widget->OnDown.Add(this, &UIAudioTrigger::OnDown);
}

void UIAudioTrigger::OnClick(const PointerEvent&) {
  Play(onPointerClickAudio);
}

void UIAudioTrigger::Play(const std::shared_ptr<AudioClip>& clip) {
  if (!clip || !Enabled()) return;
  Pool& pool = SoundPool(poolName, prefabName);
  SceneObject& instance = pool.Take(SourceTemplate(prefabName), Vec3(0), kNoTurn);
  AudioSource& source = *instance.Get<AudioSource>();
  source.loop = loop;
  source.clip = clip;
  source.Play();
}
