// The pages of players, friends, boards and leagues, each filled in a file of its own.
#pragma once

class SceneObject;
struct Menu;
namespace Leaderboards {
class LeaderboardsController;
}

void FillProfile(const Menu& menu);
void FillBoards(Leaderboards::LeaderboardsController& controller, const char* titleKey,
                bool isAgainstMonsters);
void FillLeagues(const Menu& menu);

// Popups that a match shows, too.
void AddPlayerProfile(SceneObject& popups);
void AddNewLeague(SceneObject& popups);
