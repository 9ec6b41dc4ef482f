// Those who fight: the players' avatars, "Player_Team_1" and "Player_Team_2", and the body that bots share
// with them.
#pragma once

#include "engine/scene/scene_object.h"

class AudioSource;
class Customization;
class SkinnedMeshManager;
class kv_BodyPartManager;
class kv_PlayerAnimator;

void RegisterAvatars();

// What others see of somebody. The figure itself comes with his look.
struct AvatarBody {
  Customization& look;
  kv_BodyPartManager& hitBoxes;
  kv_PlayerAnimator& animator;
  SkinnedMeshManager& marks;
};
AvatarBody AddAvatarBody(SceneObject& avatar);
void AddSteps(SceneObject& avatar);
AudioSource& AddSource(SceneObject& object, const std::string& group = "SoundFX");  // of the master mixer
