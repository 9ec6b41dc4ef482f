#include "game/weapons/pooled.h"

#include "engine/pools/pool.h"
#include "game/match/game_manager.h"

SceneObject* TakePooled(PullManagers pool, const std::shared_ptr<Template>& what, Vec3 position,
                        Quat rotation, int limit, float seconds) {
  Pool* const from = what ? Pools::Find(EnumName(pool)) : nullptr;
  if (!from) return nullptr;
  from->For(*what).limit = limit;
  SceneObject& taken = from->Take(*what, position, rotation);
  from->Return(taken, seconds);
  return &taken;
}
