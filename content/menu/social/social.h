// The pages of players, friends, boards and leagues, each filled in a file of its own.
#pragma once

class LinkSocialButton;
class MainSceneConnection;
class SceneObject;
struct Menu;
namespace Leaderboards {
class LeaderboardsController;
}

void FillProfile(const Menu& menu);
void FillBoards(Leaderboards::LeaderboardsController& controller, const char* titleKey,
                bool isAgainstMonsters);
void FillLeagues(const Menu& menu);
void FillFriends(const Menu& menu);
void AddSocialFriends(const Menu& menu);             // on the player's own page, with the link
LinkSocialButton& AddSocialLink(SceneObject& area);  // what shows once it is made is up to the caller

void AddFirstVisit(SceneObject& popups, MainSceneConnection& hub);  // consent, and a name
void AddRename(SceneObject& popups);

// Popups that a match shows, too.
void AddPlayerProfile(SceneObject& popups);
void AddNewLeague(SceneObject& popups);
