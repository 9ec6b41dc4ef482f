#include "content/match_ui/screen.h"

#include "content/match_ui/hud.h"
#include "content/match_ui/plain_pages.h"
#include "content/match_ui/results.h"
#include "content/pieces.h"

// From the back to the front.
SceneObject& BuildMatchScreen() {
  SceneObject& screen = Pieces::NewScreen("UI");
  AddFullscreenFX(screen);
  AddTouchControls(screen);
  BuildHud(screen);
  AddKillZone(screen);
  AddPlainPause(screen);
  AddResults(screen);
  AddWaiting(screen);
  return screen;
}
