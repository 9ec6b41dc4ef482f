// The maps for matches. Both the menu and the scenes use this list.
#pragma once

#include <string>
#include <vector>

struct MatchMap {
  std::string name;     // English, and the key of its translations
  std::string scene;    // the scene's name
  std::string level;    // content/levels/<level>.json
  std::string picture;  // path of the picture shown while the map loads
  bool hasMonsters = false;
};

const std::vector<MatchMap>& MatchMaps();  // a map's number is its position, starting at 1
void RegisterMaps();                       // registers their scenes
