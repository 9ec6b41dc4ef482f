// The maps that a match can be played on. The menu's choice and the scenes both come from this list.
#pragma once

#include <string>
#include <vector>

struct MatchMap {
  std::string name;     // as players read it
  std::string scene;    // its own
  std::string level;    // content/levels/<level>.json
  std::string picture;  // a resource: shown while it loads
  bool hasMonsters = false;
};

const std::vector<MatchMap>& MatchMaps();  // a map's number is its place, from 1 on
void RegisterMaps();                       // their scenes
