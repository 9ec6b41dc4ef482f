/*
 * Sets up the menu scene: a scene controller of the menu type, quiet looping music, and the menu
 * itself.
 */
#include "content/menu/menu.h"
#include "content/scenes/parts.h"
#include "content/scenes/scenes.h"
#include "engine/scene/find.h"
#include "engine/sound/audio_source.h"
#include "game/framework/scene/scene_controller.h"

void BuildMainScene() {
  Create("SceneController").Add<SceneController>().SceneType = SceneType::MENU;
  AddMusic("Sounds/Music/menu", 0.35f).playsAtStart = true;
  BuildMenu();
}
