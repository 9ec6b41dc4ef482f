#include "content/match/match_scene.h"
#include "game/match_ui/gauges.h"
#include "game/weapons/crosshair.h"

void AddWeapons(const MatchScene& match) {
  match.root.Get<kv_Crosshair>()->_crossRoot = match.screen.GetBelow<CrossHairController>(true);
}
