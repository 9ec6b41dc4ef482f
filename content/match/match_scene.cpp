/*
 * Assembles a match: the level and its surroundings first, then the root object and the screen,
 * then the subsystems' parts. Those parts fetch components from the root, some without checking
 * for null, so AddRoot must have added them by then.
 */
#include "content/match/match_scene.h"

#include "content/match/place.h"
#include "content/match/screen/screen.h"
#include "content/match/view_ids.h"
#include "engine/scene/find.h"
#include "engine/sound/audio_source.h"
#include "game/match/bots/monster_waves.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/kill_feed.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/round_time.h"
#include "game/match/rules/setting_propiertis.h"
#include "game/match/weapons/broken_props.h"
#include "game/match/weapons/crosshair.h"
#include "services/rooms/network_view.h"

namespace {

// Creates the match's root object. It must have no parent, because the game looks for the manager among the
// root objects.
SceneObject& AddRoot() {
  SceneObject& root = Create("GameManager");
  root.Add<NetworkView>().SetId(ViewIds::kRoot);
  root.Add<kv_GameManager>();
  root.Add<kv_RoundTime>();
  root.Add<kv_RoomMenu>();
  root.Add<kv_SettingPropiertis>();
  root.Add<kv_Crosshair>();
  root.Add<kv_KillFeed>();
  root.Add<BrokenProps>();
  root.Add<AudioSource>();
  root.Add<MorkinSpawnManager>();
  return root;
}

}

MatchScene BuildMatch(const std::string& level) {
  PlacedLevel placed = BuildLevel(Create("Level"), level);
  // Must come before the next line, which moves the level into the match. After that, placed must
  // no longer be read.
  AddPlace(placed);
  const MatchScene match{AddRoot(), BuildMatchScreen(), std::move(placed)};
  AddMatchFlow(match);
  AddWeapons(match);
  AddOpponents(match);
  AddKits(match);
  return match;
}
