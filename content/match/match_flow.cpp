#include "content/match/match_scene.h"
#include "engine/base/names.h"
#include "engine/level/map_picture.h"
#include "engine/physics/colliders.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/ui/widget_animator.h"
#include "game/match/arena/death_zones.h"
#include "game/match/hud/hud.h"
#include "game/match/hud/mini_map.h"
#include "game/match/hud/pause_screen.h"
#include "game/match/player/spectator.h"
#include "game/match/rules/afk_detect.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/live_score.h"
#include "game/match/rules/loading_match.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/round_time.h"
#include "game/match/rules/spawn_point.h"

namespace {

// A death zone below the level. It is deep enough for players who fall out of the level to keep falling until
// the warning's countdown ends.
constexpr Vec3 kAbyss{0, -205, 0}, kAbyssSize{600, 400, 600};

void AddSpawnPoints(const PlacedLevel& level) {
  for (const PlacedSpawn& spawn : level.spawns)
    spawn.object->Add<kv_SpawnPoint>().m_Team = EnumFrom<Team>(spawn.team).value_or(Team::All);
}

// Adds the camera for the time in which the player isn't in play. The room menu rotates the camera's parent,
// so nothing else may be attached to that.
Camera& AddRoomCamera(const Level& level) {
  const LevelView view = level.views.empty() ? LevelView() : level.views.front();
  SceneObject& eye = Create("Overview").AddChild("RoomCamera");
  eye.tag = "MainCamera";
  eye.SetPosition(view.from);
  eye.LookAt(view.to);
  return eye.Add<Camera>();
}

void AddAbyss() {
  SceneObject& abyss = Create("Abyss");
  abyss.SetPosition(kAbyss);
  abyss.Add<BoxCollider>().size = kAbyssSize;
  abyss.Add<kv_DeathZone>();
}

void AddDeathZones(const Level& level) {
  for (const LevelDeathZone& zone : level.deathZones) {
    SceneObject& object = Create("DeathZone");
    object.SetPosition(zone.at);
    object.Add<BoxCollider>().size = zone.size;
    object.Add<kv_DeathZone>().TimeToDeat = zone.seconds;
  }
}

void LinkPages(kv_RoomMenu& menu, SceneObject& screen) {
  menu.GamePlayHUD = screen.GetBelow<GamePlayHUDController>(true);
  menu.PausePanel = screen.GetBelow<PauseController>(true);
  menu.ResultsPanel = screen.GetBelow<ResultsController>(true);
  menu.Spectator = screen.GetBelow<SpectatorController>(true);
  menu.PlayerControls = screen.FindChild("Controls");
  menu.fadeBlack = screen.FindChild("FadeBlack")->Get<WidgetAnimator>();
  menu.loadingMatch = screen.GetBelow<LoadingMatch>(true);
}

}

void AddMatchFlow(const MatchScene& match) {
  AddSpawnPoints(match.level);
  AddAbyss();
  AddDeathZones(match.level.plan);
  match.root.Add<kv_AFKDectect>();
  auto& manager = *match.root.Get<kv_GameManager>();
  if (manager.GetGameMode() == GameMode::GV) match.root.Add<Refuge>();
  manager.m_RoomCamera = &AddRoomCamera(match.level.plan);
  manager.KillZoneUI = match.screen.FindChild("KillZone");
  LinkPages(*match.root.Get<kv_RoomMenu>(), match.screen);
  if (auto* clock = match.root.Get<kv_RoundTime>())  // the practice range has none
    clock->trainingMatchHint = match.screen.FindChild("HUD")->FindChild("TrainingHint");
  match.screen.GetBelow<kv_MiniMap>(true)->ShowLevel(PaintMap(match.level.plan));
}
