/*
 * Lends objects and sounds from the match's pools. TakePooled() arranges the return as it takes,
 * so callers have nothing to give back.
 */
#include "game/weapons/pooled.h"

#include "engine/pools/pool.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/services/utility_helper.h"
#include "game/match/game_manager.h"

SceneObject* TakePooled(PullManagers pool, const std::shared_ptr<Template>& what, Vec3 position,
                        Quat rotation, int limit, float seconds) {
  Pool* const from = what ? Pools::Find(EnumName(pool)) : nullptr;
  if (!from) return nullptr;
  // Set anew by each call: after calls with 20 and then 5, the template's limit is 5.
  from->For(*what).limit = limit;
  SceneObject& taken = from->Take(*what, position, rotation);
  // After this time the object belongs to the pool again, so callers shouldn't keep the pointer
  // for longer.
  from->Return(taken, seconds);
  return &taken;
}

void PlayAt(const std::shared_ptr<AudioClip>& sound, Vec3 place) {
  const kv_GameManager* const match = AppController::Instance()->GameManager();
  if (!match) return;
  kv_UtilityHelper::PlayClipAtPoint(sound, place, 1, match->BulletSounds, PullManagers::BulletAudio);
}
