/*
 * Puts the match's screen together. The order of the calls decides what covers what, and some
 * parts need earlier ones: the HUD needs the touch controls, which it switches off at death.
 */
#include "content/match_ui/screen.h"

#include "content/match_ui/death.h"
#include "content/match_ui/hud.h"
#include "content/match_ui/pause.h"
#include "content/match_ui/results.h"
#include "content/pieces.h"
#include "game/menu/paying/balance_sounds.h"

// Adds the parts of the screen from back to front.
SceneObject& BuildMatchScreen() {
  SceneObject& screen = Pieces::NewScreen("UI");
  AddFullscreenFX(screen);
  // Created this early to lie behind the controls and the HUD, though AddDeath is what uses it.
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
