/*
 * Makes the match's scenes known by name. The builders are handed over, not called; the results'
 * scenes have a registration of their own.
 */
#include "content/register.h"

#include "content/match_ui/death.h"
#include "content/match_ui/hud_scene.h"
#include "content/match_ui/pause_scene.h"
#include "content/match_ui/results_scene.h"
#include "engine/scene/scenes.h"

void RegisterMatchScreens() {
  Scenes::Register("Hud", BuildHudScene);
  Scenes::Register("Pause", BuildPauseScene);
  Scenes::Register("Death", BuildDeathScene);
  RegisterResultScenes();
}
