/*
 * Holds the list of maps and registers a scene for each, which builds the match from the map's
 * level and then puts the map's picture on the loading screen.
 */
#include "content/match/maps.h"

#include "content/match/match_scene.h"
#include "engine/scene/scenes.h"
#include "engine/storage/picture.h"
#include "engine/ui/image.h"
#include "game/match/rules/loading_match.h"

const std::vector<MatchMap>& MatchMaps() {
  // Static, so the elements outlive the call: the scene builders in RegisterMaps keep references
  // to them.
  static const std::vector<MatchMap> maps{
      {"Kestrun Yard", "Kestrun", "castle", "Textures/Maps/castle"},
      {"Sundral Market", "Sundral", "market", "Textures/Maps/market"},
      {"Dransk Foundry", "Dransk", "foundry", "Textures/Maps/foundry"},
      {"Gravemoor Abbey", "Gravemoor", "abbey", "Textures/Maps/abbey", true},
  };
  return maps;
}

void RegisterMaps() {
  for (const MatchMap& map : MatchMaps()) {
    Scenes::Register(map.scene, [&map] {
      const MatchScene match = BuildMatch(map.level);
      match.screen.GetBelow<LoadingMatch>(true)->preview->sprite = Resources::Load<Sprite>(map.picture);
    });
  }
}
