// Parts that several scenes use.
#pragma once

#include "engine/scene/scene_object.h"
#include "game/framework/rooms/game_modes.h"

class AudioSource;
class Camera;

Camera& AddMainCamera(Vec3 place, Vec3 target);
// Adds music that repeats, such as "Sounds/Music/menu". The caller starts it.
AudioSource& AddMusic(const std::string& clip, float volume);
// Adds a character who stands there and holds a gun. `place` is on the ground.
SceneObject& AddFighter(const std::string& character, const std::string& gun, Vec3 place, float yaw);
// Signs the player in and opens a room for this mode that nobody else can enter.
void PlayAlone(GameMode mode, int places = 1);
