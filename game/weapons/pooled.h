// Marks, sparks and shells: they come out of the match's pools and go back by themselves.
#pragma once

#include "game/match/game_manager.h"

class Template;

// At most `limit` of each template are there at once; then the oldest is taken again. None without a template
// or a pool.
SceneObject* TakePooled(kv_GameManager::PullManagers pool, const std::shared_ptr<Template>& what,
                        Vec3 position, Quat rotation, int limit, float seconds);
