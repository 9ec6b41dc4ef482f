#include "content/scenes/parts.h"
#include "content/scenes/scenes.h"
#include "game/match/game_manager.h"

void BuildTutorial() {
  AddMatchParts().IsTutor = true;
}
