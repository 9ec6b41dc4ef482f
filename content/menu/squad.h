// Parts of the squad page that have their own files.
#pragma once

struct Menu;

void FillOwnGame(const Menu& menu);     // the page for matches that the player hosts
void AddLobbyPopups(const Menu& menu);  // the questions when entering or leaving a squad
void AddInvitations(const Menu& menu);  // shown over all pages
