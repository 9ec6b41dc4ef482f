#include "content/scenes/parts.h"

#include "content/pieces.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/match/game_manager.h"
#include "game/match_ui/mini_map.h"
#include "game/match_ui/pause_screen.h"
#include "game/player/fullscreen_fx.h"
#include "game/player/player_controls_controller.h"
#include "game/scene/scene_controller.h"

namespace {

constexpr float kPivotHeight = 0.95f;  // of a figure above the ground, in metres
constexpr const char* kGunPlace =
    "Skeleton/Hips/Spine/Chest/RightUpperArm/RightLowerArm/RightHand/additional_facilities_test_R";

void AddPauseScreen(SceneObject& screen) {
  SceneObject& page = screen.AddChild("Pause");
  page.Add<CanvasGroup>();
  page.Add<PauseController>().SetView(page.Add<PauseView>());
}

}

Camera& AddMainCamera(Vec3 place, Vec3 target) {
  SceneObject& object = Create("Camera");
  object.tag = "MainCamera";
  object.SetPosition(place);
  object.LookAt(target);
  return object.Add<Camera>();
}

SceneObject& AddFighter(const std::string& character, const std::string& gun, Vec3 place, float yaw) {
  const auto figure =
      Resources::Load<Template>("Prefabs/Character/" + character + "/p_" + character + "_Network");
  SceneObject& fighter = Instantiate(*figure, place + kUp * kPivotHeight, Euler(0, yaw, 0));
  Instantiate(*Resources::Load<Template>("Prefabs/Weapons/" + gun), fighter.FindChild(kGunPlace));
  return fighter;
}

kv_GameManager& AddMatchParts() {
  auto& manager = Create("GameManager").Add<kv_GameManager>();  // a root: there the application looks for it
  Create("SceneController").Add<SceneController>();

  SceneObject& screen = Pieces::NewScreen("Match");
  screen.AddChild("FullscreenFX").Add<FullscreenFX>();
  screen.AddChild("MiniMap").Add<kv_MiniMap>();
  screen.AddChild("Controls").Add<PlayerControlsController>();
  AddPauseScreen(screen);
  return manager;
}
