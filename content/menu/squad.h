// What belongs to the squad's page and has files of its own.
#pragma once

struct Menu;

void FillOwnGame(const Menu& menu);     // the page of the player's own matches
void AddLobbyPopups(const Menu& menu);  // the questions on the way into a squad and out of it
void AddInvitations(const Menu& menu);  // over all pages
