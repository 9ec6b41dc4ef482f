// For `./run --show Menu/…`: made-up friends and other players.
#pragma once

#include "services/backend/records.h"

class PopupPlayerProfileView;
struct PlayerSettingsData;

void MeetPeople(PlayerSettingsData& profile);  // adds them to the players of the last matches
void ShowFriends();  // shows them on the open pages, until the service answers with the real list
void NameTheBest(std::vector<LeaderboardEntry>& board, bool aroundPlayer, bool isFriends);
void ShowSomebody(PopupPlayerProfileView& popup);
