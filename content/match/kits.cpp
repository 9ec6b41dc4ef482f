#include "content/match/match_scene.h"

void AddKits(const MatchScene&) {}
