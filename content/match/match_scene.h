// The scenes of a match. BuildMatch makes what all of them have; each subsystem adds its own part in a file
// of its own, named like its function.
#pragma once

#include "engine/level/build_level.h"

struct MatchScene {
  SceneObject& root;    // carries the match's components, which find each other there
  SceneObject& screen;  // the canvas "UI" (content/match_ui/screen.h)
  PlacedLevel level;
};

MatchScene BuildMatch(const std::string& level);  // content/levels/<level>.json

// What it calls, in this order.
void AddMatchFlow(const MatchScene& match);  // spawn points, the overview, the way from waiting to leaving
void AddWeapons(const MatchScene& match);
void AddOpponents(const MatchScene& match);
void AddKits(const MatchScene& match);
