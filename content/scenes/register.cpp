/*
 * Links the names of scenes to the functions that build them, so that other code can open a scene
 * by name without knowing its builder.
 */
#include "content/register.h"

#include "content/match/maps.h"
#include "content/pictures_page.h"
#include "content/scenes/scenes.h"
#include "content/widgets_page.h"
#include "engine/scene/scenes.h"

void RegisterScenes() {
  Scenes::Register("SplashScenes", BuildSplash);
  Scenes::Register("Tutorial", BuildTutorial);
  Scenes::Register("MainScene", BuildMainScene);
  RegisterMaps();
  Scenes::Register("Range", BuildRange);
  Scenes::Register("Widgets", BuildWidgetsPage);
  Scenes::Register("Pictures", BuildPicturesPage);
}
