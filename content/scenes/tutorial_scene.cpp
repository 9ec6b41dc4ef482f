#include "content/match/match_scene.h"
#include "content/scenes/parts.h"
#include "content/scenes/scenes.h"
#include "engine/picture/camera.h"
#include "game/match/game_manager.h"
#include "game/match/room_menu.h"

void BuildTutorial() {
  const MatchScene match = BuildMatch("yard");
  match.root.Get<kv_GameManager>()->IsTutor = true;
  match.root.Get<kv_RoomMenu>()->loadingMatch = {};  // nobody is waited for
  AddFighter("Character_01", "KS_Rifle_001", {-15, 0, -15}, 45);
  AddMainCamera({-16, 1.9f, -17.6f}, {-9, 1.2f, -7});
}
