// The profile, friends, leaderboard and league pages. Each is filled by a file of its own.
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
// The list of friends on the player's own page, with the button that links a social network.
void AddSocialFriends(const Menu& menu);
// The caller decides what is shown once a network is linked.
LinkSocialButton& AddSocialLink(SceneObject& area);

// Asks new players for their consent and a name.
void AddFirstVisit(SceneObject& popups, MainSceneConnection& hub);
void AddRename(SceneObject& popups);

// Popups that matches show, too.
void AddPlayerProfile(SceneObject& popups);
void AddNewLeague(SceneObject& popups);
