// Parts shared by the tournament's page and popups.
#pragma once

#include "content/menu/menu.h"

class TournamentBadge;

inline constexpr Color kBronze{0.80f, 0.52f, 0.33f, 1};

// A player's rank: a medal, a number or a percentage. The caller adds the text for the score.
TournamentBadge& AddMedal(SceneObject& parent, const Place& place, float textSize);
// Adds a text after a percentage that says whose scores it refers to. `position` is its distance from the
// badge's middle, where the text begins, or where its middle is if `pivot` is 0.5.
void ExplainShare(TournamentBadge& badge, Vec2 position, float pivot = 0);
// The time left in the current tournament.
Text& AddTimeLeft(SceneObject& parent, const Place& place, float size);
void AddBoard(const Menu& menu);  // the tournament's page
void AddTournamentPopups(const Menu& menu);
void AddTournamentResults(const Menu& menu);  // the player's final rank and prizes
