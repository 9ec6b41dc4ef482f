// What stands around the squad's page, in files of its own.
#pragma once

struct Menu;

void FillOwnGame(const Menu& menu);     // the page of the player's own matches
void AddLobbyPopups(const Menu& menu);  // what is asked and told on the way into a squad and out of it
void AddInvitations(const Menu& menu);  // over all pages
