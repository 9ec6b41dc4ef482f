// People for whoever looks at the menu alone. Only this game's memory knows them.
#include "content/menu/visit_friends.h"

#include "game/backend/account/playfab_manager.h"

namespace {

struct Person {
  const char* name;
  const char* tag;  // none: a friend
  bool isOnline;
  AnotherPlayerInfo info;
};
const std::vector<Person> kPeople{
    {"Tern", "", true, {23, 512, "image_killsign_03", "FF8A2B", "", ""}},
    {"WWWWLongNameHere1420", "", false, {100, 3120, "image_killsign_11", "E0E000", "", ""}},
    {"Oak_77", "", false, {8, 66, "image_killsign_05", "7CB8FF", "", ""}},
    {"<size=200>X", "", true, {2, 12, "image_killsign_13", "D946EF", "", ""}},
    {"Зимородок", "", false, {12, 222, "image_killsign_06", "F43F5E", "", ""}},
    {"صقر الليل", "", false, {44, 1611, "image_killsign_15", "FFFFFF", "", ""}},
    {"Plover", "incoming", true, {17, 410, "image_killsign_08", "00D390", "", ""}},
    {"Heron", "incoming", true, {31, 905, "image_killsign_00", "00D390", "", ""}},
    {"Curlew", "outgoing", true, {5, 40, "image_killsign_02", "FF8A2B", "", ""}},
    {"Loudmouth", "blocked", true, {9, 80, "image_killsign_01", "F43F5E", "", ""}},
};

std::string IdOf(const Person& person) {
  return "someone " + std::to_string(&person - kPeople.data());
}

}

void MeetPeople(PlayerSettingsData& profile) {
  for (const Person& person : kPeople) profile.Progress.RecentPlayers.push_back({person.name, IdOf(person)});
  profile.Progress.RecentPlayers.push_back({"Stranger", "a stranger"});
  profile.Progress.HasNewRecentPlayers = true;
}

void ShowFriends() {
  PlayFabLogin::FriendList friends;
  for (const Person& person : kPeople) {
    auto& one = friends.emplace_back(IdOf(person));
    one.Name = person.name;
    if (*person.tag) one.Tags = {person.tag};
    if (one.Tags == std::vector<std::string>{"incoming"}) one.Tags.emplace_back("showNotificationIcon");
  }
  auto& backend = *PlayFabManager::Instance();
  backend.PlayFabLogin().OnFriendsListLoaded.Raise(friends);
  for (const Person& person : kPeople) {
    AnotherPlayerInfo info = person.info;
    info.Name = person.name;
    backend.PlayFabStore().KeepShortInfo(IdOf(person), info);
    backend.PlayFabLogin().OnUpdateUserOnlineStatus.Raise(IdOf(person), {person.isOnline, {}, {}});
  }
}
