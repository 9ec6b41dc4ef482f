// What the tournament's page and popups have in common.
#pragma once

#include "content/menu/menu.h"

class TournamentBadge;

inline constexpr Color kBronze{0.80f, 0.52f, 0.33f, 1};

// A player's place: a medal, a number or a share. The text of his score is another one's to make.
TournamentBadge& AddMedal(SceneObject& parent, const Place& place, float textSize);
// Whose score a share is measured by, in words that begin here, counted from the badge's middle. A pivot of
// 0.5: they stand in the middle.
void ExplainShare(TournamentBadge& badge, Vec2 position, float pivot = 0);
Text& AddTimeLeft(SceneObject& parent, const Place& place, float size);  // of the tournament on offer
void AddBoard(const Menu& menu);                                         // the page
void AddTournamentPopups(const Menu& menu);
void AddTournamentResults(const Menu& menu);  // how it has ended, and its prizes
