/*
 * Sets up the social pages in two passes: MakeSocial creates the pages, then FillSocial looks them
 * up and builds their contents and popups, so it must run second.
 */
#include "content/menu/social/social.h"

#include "content/menu/menu.h"
#include "game/menu/friends/friends.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/social/leaderboards.h"
#include "game/menu/social/leagues.h"
#include "game/menu/social/profile.h"

void MakeSocial(const Menu& menu) {
  using Leaderboards::LeaderboardsController;
  NewPage<PlayerProfileController>(menu, "Profile");
  NewPage<FriendsController>(menu, "Friends");
  NewPage<LeaguesController>(menu, "Leagues");
  NewPage<LeaderboardsController>(menu, "Leaderboards");
  // Has the same controller type as the page above, so FillSocial needs the name to tell them
  // apart.
  NewPage<LeaderboardsController>(menu, "Survival");
}

void FillSocial(const Menu& menu) {
  using Leaderboards::LeaderboardsController;
  // Comes before AddSocialFriends, which builds on the profile's panels.
  FillProfile(menu);
  AddSocialFriends(menu);
  FillFriends(menu);
  FillLeagues(menu);
  FillBoards(*menu.pages.Find<LeaderboardsController>("Leaderboards"), "board_title", false);
  FillBoards(*menu.pages.Find<LeaderboardsController>("Survival"), "board_monsters", true);
  AddPlayerProfile(menu.popups);
  AddNewLeague(menu.popups);
  AddRename(menu.popups);
}
