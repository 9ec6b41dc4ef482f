#include "content/match_ui/screen.h"

#include "content/match_ui/hud.h"
#include "content/pieces.h"
#include "engine/ui/canvas_group.h"
#include "game/match_ui/pause_screen.h"
#include "game/player/fullscreen_fx.h"

namespace {

void AddPause(SceneObject& screen) {
  SceneObject& page = screen.AddChild("Pause");
  page.Add<CanvasGroup>();
  page.Add<PauseController>().SetView(page.Add<PauseView>());
}

}

// From the back to the front.
SceneObject& BuildMatchScreen() {
  SceneObject& screen = Pieces::NewScreen("UI");
  screen.AddChild("FullscreenFX").Add<FullscreenFX>();
  AddTouchControls(screen);
  BuildHud(screen);
  AddKillZone(screen);
  AddPause(screen);
  AddWaiting(screen);
  return screen;
}
