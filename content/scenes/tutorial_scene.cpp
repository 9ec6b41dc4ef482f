#include "content/scenes/parts.h"
#include "content/scenes/scenes.h"
#include "engine/level/build_level.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "game/match/game_manager.h"

void BuildTutorial() {
  AddMatchParts().IsTutor = true;
  BuildLevel(Create("Level"), "yard");
  AddFighter("Character_01", "KS_Rifle_001", {-15, 0, -15}, 45);
  AddMainCamera({-16, 1.9f, -17.6f}, {-9, 1.2f, -7});
}
