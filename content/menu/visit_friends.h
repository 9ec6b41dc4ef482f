// People for whoever looks at the menu alone.
#pragma once

struct PlayerSettingsData;

void MeetPeople(PlayerSettingsData& profile);  // in his last matches
void ShowFriends();  // to the pages that are open, until the service tells otherwise
