// What several scenes have.
#pragma once

#include "engine/scene/scene_object.h"
#include "game/match/game_modes.h"

class AudioSource;
class Camera;

Camera& AddMainCamera(Vec3 place, Vec3 target);
// "Sounds/Music/menu", again and again; somebody starts it.
AudioSource& AddMusic(const std::string& clip, float volume);
// Somebody who stands there and holds a gun; the place is on the ground.
void AddFighter(const std::string& character, const std::string& gun, Vec3 place, float yaw);
// Signs the player in, and opens a room of this mode that nobody else can enter.
void PlayAlone(GameMode mode, int places = 1);
