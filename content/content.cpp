#include "content/content.h"

#include "content/match/avatars.h"
#include "content/match/kits.h"
#include "content/match/maps.h"
#include "content/match/opponents.h"
#include "content/match/weapons.h"
#include "content/match_ui/death.h"
#include "content/match_ui/hud_scene.h"
#include "content/match_ui/pause_scene.h"
#include "content/match_ui/results_scene.h"
#include "content/models/effects.h"
#include "content/models/figures.h"
#include "content/models/gun_moves.h"
#include "content/models/guns.h"
#include "content/models/model_book.h"
#include "content/models/props.h"
#include "content/pictures_page.h"
#include "content/scenes/scenes.h"
#include "content/texts.h"
#include "content/widgets_page.h"
#include "engine/scene/scenes.h"

void RegisterContent() {
  RegisterTexts();
  RegisterModels();
  RegisterFigures();
  RegisterGuns();
  RegisterGunMoves();
  RegisterProps();
  RegisterEffects();
  RegisterKits();
  RegisterAvatars();
  RegisterWeapons();
  RegisterOpponents();
  Scenes::Register("SplashScenes", BuildSplash);
  Scenes::Register("Tutorial", BuildTutorial);
  Scenes::Register("MainScene", BuildMainScene);
  RegisterMaps();
  Scenes::Register("Widgets", BuildWidgetsPage);
  Scenes::Register("Pictures", BuildPicturesPage);
  Scenes::Register("Hud", BuildHudScene);
  Scenes::Register("Pause", BuildPauseScene);
  Scenes::Register("Death", BuildDeathScene);
  Scenes::Register("Range", BuildRange);
  Scenes::Register("OpeningCutscene", BuildOpening);
  RegisterResultScenes();
}
