#include "content/menu/social/social.h"

#include "content/menu/menu.h"
#include "game/menu/friends/friends.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/social/leaderboards.h"
#include "game/menu/social/leagues.h"
#include "game/menu/social/profile.h"

void MakeSocial(const Menu& menu) {
  using Leaderboards::LeaderboardsController;
  menu.hud._playerProfileController = &NewPage<PlayerProfileController>(menu, "Profile");
  menu.hud._friendsController = &NewPage<FriendsController>(menu, "Friends");
  menu.hud._leaguesController = &NewPage<LeaguesController>(menu, "Leagues");
  menu.hud._leaderboardsController = &NewPage<LeaderboardsController>(menu, "Leaderboards");
  menu.hud.leaderboardsSurvivalController = &NewPage<LeaderboardsController>(menu, "Survival");
}

void FillSocial(const Menu& menu) {
  FillProfile(menu);
  AddSocialFriends(menu);
  FillFriends(menu);
  FillLeagues(menu);
  FillBoards(*menu.hud._leaderboardsController, "board_title", false);
  FillBoards(*menu.hud.leaderboardsSurvivalController, "board_monsters", true);
  AddPlayerProfile(menu.popups);
  AddNewLeague(menu.popups);
  AddRename(menu.popups);
}
