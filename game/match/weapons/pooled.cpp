#include "game/match/weapons/pooled.h"

#include "engine/pools/pool.h"
#include "engine/sound/sound.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"

static constexpr float kTogether = 3;  // metres; see HasJustBegun

SceneObject* TakePooled(PullManagers pool, const std::shared_ptr<Template>& what, Vec3 position,
                        Quat rotation, int limit, float seconds) {
  Pool* const from = what ? Pools::Find(EnumName(pool)) : nullptr;
  if (!from) return nullptr;
  from->For(*what).limit = limit;
  SceneObject& taken = from->Take(*what, position, rotation);
  from->Return(taken, seconds);
  return &taken;
}

// Several pellets may hit in the same frame. Playing the sound for each one would make it many times louder,
// so this checks whether it has just started nearby.
static bool HasJustBegun(const std::shared_ptr<AudioClip>& sound, Vec3 place) {
  return std::ranges::any_of(Sound::Voices(), [&](const Voice& voice) {
    return voice.clip == sound && voice.position == 0 && voice.source &&
           Distance(voice.source->Owner().Position(), place) < kTogether;
  });
}

void PlayAt(const std::shared_ptr<AudioClip>& sound, Vec3 place) {
  const kv_GameManager* const match = kv_UtilityHelper::GetGameManager();
  if (!match || HasJustBegun(sound, place)) return;
  kv_UtilityHelper::PlayClipAtPoint(sound, place, 1, match->BulletSounds, PullManagers::BulletAudio);
}
