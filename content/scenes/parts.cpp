#include "content/scenes/parts.h"

#include "content/pieces.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "game/match/game_manager.h"
#include "game/match_ui/mini_map.h"
#include "game/match_ui/pause_screen.h"
#include "game/player/fullscreen_fx.h"
#include "game/player/player_controls_controller.h"
#include "game/scene/scene_controller.h"

namespace {

void AddPauseScreen(SceneObject& screen) {
  SceneObject& page = screen.AddChild("Pause");
  page.Add<CanvasGroup>();
  page.Add<PauseController>().SetView(page.Add<PauseView>());
}

}

Camera& AddMainCamera() {
  SceneObject& object = Create("Camera");
  object.tag = "MainCamera";
  return object.Add<Camera>();
}

kv_GameManager& AddMatchParts() {
  auto& manager = Create("GameManager").Add<kv_GameManager>();  // a root: there the application looks for it
  Create("SceneController").Add<SceneController>();
  AddMainCamera();

  SceneObject& screen = Pieces::NewScreen("Match");
  screen.AddChild("FullscreenFX").Add<FullscreenFX>();
  screen.AddChild("MiniMap").Add<kv_MiniMap>();
  screen.AddChild("Controls").Add<PlayerControlsController>();
  AddPauseScreen(screen);
  return manager;
}
