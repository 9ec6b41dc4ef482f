// The templates of the players' avatars, "Player_Team_1" and "Player_Team_2", and the body that bots share
// with them.
#pragma once

#include "engine/scene/scene_object.h"

class AudioSource;
class Customization;
class SkinnedMeshManager;
class kv_BodyPartManager;
class kv_PlayerAnimator;

void RegisterAvatars();

// The part of a character that other players see. The figure itself is loaded when its look is known.
struct AvatarBody {
  Customization& look;
  kv_BodyPartManager& hitBoxes;
  kv_PlayerAnimator& animator;
  SkinnedMeshManager& marks;
};
AvatarBody AddAvatarBody(SceneObject& avatar);
void AddSteps(SceneObject& avatar);
// group: of the master mixer
AudioSource& AddSource(SceneObject& object, const std::string& group = "SoundFX");
