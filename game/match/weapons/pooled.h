// Bullet marks, sparks, shells and sounds. They are taken from the match's object pools, and return there
// automatically.
#pragma once

#include "engine/base/math.h"

class AudioClip;
class SceneObject;
class Template;
enum class PullManagers;

// At most `limit` objects of each template exist at the same time. After that, the oldest one is reused.
// Returns null if there is no template or no pool.
SceneObject* TakePooled(PullManagers pool, const std::shared_ptr<Template>& what, Vec3 position,
                        Quat rotation, int limit, float seconds);

void PlayAt(const std::shared_ptr<AudioClip>& sound, Vec3 place);  // takes the AudioSource from a pool, too
