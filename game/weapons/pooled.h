// Marks, sparks and shells: they come out of the match's pools and go back by themselves.
#pragma once

#include "engine/base/math.h"

class AudioClip;
class SceneObject;
class Template;
enum class PullManagers;

// At most `limit` of each template are there at once; then the oldest is taken again. None without a template
// or a pool.
SceneObject* TakePooled(PullManagers pool, const std::shared_ptr<Template>& what, Vec3 position,
                        Quat rotation, int limit, float seconds);

void PlayAt(const std::shared_ptr<AudioClip>& sound, Vec3 place);  // from the match's pool, too
