// A preview of the film that is shown before the first match. This command creates its still picture,
// content/clip_OpeningCutscene.png:
//   ./run --show OpeningCutscene --size 1280x720 --screenshot content/clip_OpeningCutscene.png
#include "content/match/place.h"
#include "content/scenes/parts.h"
#include "content/scenes/scenes.h"
#include "engine/level/build_level.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"

void BuildOpening() {
  AddPlace(BuildLevel(Create("Level"), "course"));
  AddFighter("Character_01", "KS_Rifle_001", {0.9f, 0, -0.9f}, 192);
  AddFighter("Character_03", "Sundral_Rifle_001", {2.7f, 0, 0.3f}, 165);
  AddFighter("Character_15", "QUORL_Rifle_001", {-1.2f, 0, 0.5f}, 222);
  AddMainCamera({1.3f, 0.55f, -4.3f}, {0.7f, 1.75f, 0}).fieldOfView = 48;
}
