#include "content/match_ui/screen.h"

#include "content/match_ui/hud.h"
#include "content/match_ui/plain_pages.h"
#include "content/pieces.h"
#include "game/player/fullscreen_fx.h"

// From the back to the front.
SceneObject& BuildMatchScreen() {
  SceneObject& screen = Pieces::NewScreen("UI");
  screen.AddChild("FullscreenFX").Add<FullscreenFX>();
  AddTouchControls(screen);
  BuildHud(screen);
  AddKillZone(screen);
  AddPlainPause(screen);
  AddPlainResults(screen);
  AddWaiting(screen);
  return screen;
}
