#include "content/match/match_scene.h"

void AddOpponents(const MatchScene&) {}
