// People for whoever looks at the menu alone.
#pragma once

#include "services/backend/records.h"

class PopupPlayerProfileView;
struct PlayerSettingsData;

void MeetPeople(PlayerSettingsData& profile);  // in his last matches
void ShowFriends();  // to the pages that are open, until the service tells otherwise
void NameTheBest(std::vector<LeaderboardEntry>& board, bool aroundPlayer, bool isFriends);
void ShowSomebody(PopupPlayerProfileView& popup);
