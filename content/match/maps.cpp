#include "content/match/maps.h"

#include "content/match/match_scene.h"
#include "engine/scene/scenes.h"
#include "engine/storage/picture.h"
#include "engine/ui/image.h"
#include "game/match/loading_match.h"

const std::vector<MatchMap>& MatchMaps() {
  static const std::vector<MatchMap> maps{
      {"Kestrun Yard", "Kestrun", "yard", "Textures/Maps/yard"},
      {"Sundral Market", "Sundral", "yard", "Textures/Maps/yard"},
      {"Dransk Foundry", "Dransk", "yard", "Textures/Maps/yard"},
      {"Gravemoor Abbey", "Gravemoor", "yard", "Textures/Maps/yard", true},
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
