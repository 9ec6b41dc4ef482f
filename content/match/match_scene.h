// The scenes in which matches take place. BuildMatch creates what they all have in common. Each subsystem
// adds its own part, in a file named after its function.
#pragma once

#include "engine/level/build_level.h"

struct MatchScene {
  SceneObject& root;    // has the match's components, which look for each other here
  SceneObject& screen;  // the canvas "UI" (content/match/screen/screen.h)
  PlacedLevel level;
};

MatchScene BuildMatch(const std::string& level);  // level: content/levels/<level>.json

// BuildMatch calls these in this order. AddMatchFlow adds the spawn points, the overview camera, and the
// match's course from waiting to leaving.
void AddMatchFlow(const MatchScene& match);
void AddWeapons(const MatchScene& match);
void AddOpponents(const MatchScene& match);
void AddKits(const MatchScene& match);
