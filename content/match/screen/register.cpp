/*
 * Makes the match screens available as scenes by name; the result scenes are registered by a
 * function of their own.
 */
#include "content/register.h"

#include "content/match/screen/death.h"
#include "content/match/screen/hud_scene.h"
#include "content/match/screen/pause_scene.h"
#include "content/match/screen/results_scene.h"
#include "engine/scene/scenes.h"

void RegisterMatchScreens() {
  Scenes::Register("Hud", BuildHudScene);
  Scenes::Register("Pause", BuildPauseScene);
  Scenes::Register("Death", BuildDeathScene);
  RegisterResultScenes();
}
