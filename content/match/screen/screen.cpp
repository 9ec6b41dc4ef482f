/*
 * Puts together the whole canvas of a match. The order of the calls decides what covers what: the
 * grey veil is added early, behind the controls and the HUD, and only handed to AddDeath later.
 */
#include "content/match/screen/screen.h"

#include "content/match/screen/death.h"
#include "content/match/screen/hud.h"
#include "content/match/screen/pause.h"
#include "content/match/screen/results.h"
#include "content/pieces.h"
#include "game/menu/paying/balance_sounds.h"

// Adds the parts of the screen from back to front.
SceneObject& BuildMatchScreen() {
  SceneObject& screen = Pieces::NewScreen("UI");
  AddFullscreenFX(screen);
  Image& greyVeil = AddGreyVeil(screen);
  AddTouchControls(screen);
  BuildHud(screen);
  AddDeath(screen, greyVeil);
  AddPause(screen);
  AddResults(screen);
  AddKillZone(screen);
  AddMatchPopups(screen);
  AddWaiting(screen);
  screen.Add<BalanceSounds>().buy = &Pieces::Sounding(screen, "buy");
  return screen;
}
