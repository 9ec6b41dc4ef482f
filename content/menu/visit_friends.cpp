// For `./run --show Menu/…`: made-up players. They exist only in this game's memory.
#include "content/menu/visit_friends.h"

#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/menu/parts/player_profile.h"

namespace {

struct Person {
  const char* name;
  const char* tag;  // empty for friends
  bool isOnline;
  AnotherPlayerInfo info;
};
// The order matters: SquadOfThree picks people by index, and ShowSomebody takes the first. The
// entries also cover long names, other scripts, markup in a name, and the different tags.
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
  // The id is the person's index in kPeople, so kPeople[3] is "someone 3". It comes from the
  // address, so pass a reference to an element of the vector; a copy would make the subtraction
  // undefined.
  return "someone " + std::to_string(&person - kPeople.data());
}

// Returns a squad to which the player has invited three friends.
PlayFabLogin::PlayerInvitation SquadOfThree() {
  // The account may not be known yet, in which case the squad gets an empty id for its owner.
  const auto& account = Own::Login().LoggedInUserInfo;
  return {"eu",
          account ? account->playFabId : std::string(),
          "",
          {{IdOf(kPeople[0]), "accepted"}},
          {{IdOf(kPeople[1]), "invited"}},
          {{IdOf(kPeople[3]), "busy"}}};
}

// --- leaderboards: the player is among the friends' entries, but not among the world's first 25 ---

LeaderboardEntry OwnEntry() {
  // Reads the account without a check, so call this after the login has filled it.
  const auto& account = *Own::Login().LoggedInUserInfo;
  // Positions count from 0, so 39 is rank 40, behind the world's entries at 0 to 24. BestFriends
  // overwrites it.
  return {39, account.playFabId, account.displayName, "", PlayFabManager::Instance()->GetStatistics("Rating"),
          ""};
}
std::vector<LeaderboardEntry> BestOfTheWorld() {
  std::vector<LeaderboardEntry> board;
  // With ten people the list repeats, ids included: place 10 is Tern again. Scores fall as 20000,
  // 10000, 6666 and so on, so the board is already in order.
  for (int place = 0; place < 25; ++place) {
    const Person& person = kPeople[place % kPeople.size()];
    board.push_back({place, IdOf(person), person.name, "", 20'000 / (place + 1), ""});
  }
  return board;
}
std::vector<LeaderboardEntry> BestFriends() {
  // Starts with the player and adds the people without a tag, who are the friends. Their positions
  // are provisional until the entries have been sorted.
  std::vector<LeaderboardEntry> board{OwnEntry()};
  for (const Person& person : kPeople) {
    if (!*person.tag) board.push_back({0, IdOf(person), person.name, "", person.info.Rating, ""});
  }
  // Sorts from the highest rating down. Equal ratings, such as Tern's 512 and the 512 that
  // MakeRich sets, may come in either order.
  std::ranges::sort(board, std::greater(), &LeaderboardEntry::value);
  for (int place = 0; LeaderboardEntry& entry : board) entry.position = place++;
  return board;
}

}

void MeetPeople(PlayerSettingsData& profile) {
  // Called whenever the profile changes, so remove the previous entries.
  profile.Progress.RecentPlayers.clear();
  for (const Person& person : kPeople) profile.Progress.RecentPlayers.push_back({person.name, IdOf(person)});
  // This player is not in kPeople, so the recent players include somebody that ShowFriends tells
  // nothing about.
  profile.Progress.RecentPlayers.push_back({"Stranger", "a stranger"});
  profile.Progress.HasNewRecentPlayers = true;
}

void ShowFriends() {
  PlayFabLogin::FriendList friends;
  for (const Person& person : kPeople) {
    auto& one = friends.emplace_back(IdOf(person));
    one.Name = person.name;
    if (*person.tag) one.Tags = {person.tag};
    // Incoming requests get a second tag, so the comparison is with the whole list as it was set
    // in the line before.
    if (one.Tags == std::vector<std::string>{"incoming"}) one.Tags.emplace_back("showNotificationIcon");
  }
  auto& backend = *PlayFabManager::Instance();
  // The list goes out first, so that listeners know the people before their details and online
  // states follow, and the squad last.
  backend.PlayFabLogin().OnFriendsListLoaded.Raise(friends);
  for (const Person& person : kPeople) {
    // The people are constant, so the name is added to a copy.
    AnotherPlayerInfo info = person.info;
    info.Name = person.name;
    backend.PlayFabStore().KeepShortInfo(IdOf(person), info);
    backend.PlayFabLogin().OnUpdateUserOnlineStatus.Raise(IdOf(person), {person.isOnline, {}, {}});
  }
  backend.PlayFabLogin().OnInvitePlayerResult.Raise(SquadOfThree());
}

void NameTheBest(std::vector<LeaderboardEntry>& board, bool aroundPlayer, bool isFriends) {
  // The first flag takes precedence: around the player there is just the own entry, even if
  // isFriends is set as well.
  board = aroundPlayer ? std::vector{OwnEntry()} : isFriends ? BestFriends() : BestOfTheWorld();
}

void ShowSomebody(PopupPlayerProfileView& popup) {
  const Person& person = kPeople.front();
  PlayFabStore::PlayerInfo info;
  info.titleInfo = {person.name, ""};
  info.onlineStatus = {person.isOnline, {}, {}};
  // The progress is optional and has to be created before its fields can be set; the same goes for
  // info.info below.
  auto& progress = info.progress.emplace();
  progress.CurrentLevel = person.info.CurrentLevel;
  progress.Experience = 28'900;
  progress.TimeInBattle = 412'345;
  progress.KillSign = person.info.KillSign;
  progress.KillSignColor = person.info.KillSignColor;
  info.info.emplace().CountryCode = "DE";
  info.rating = person.info.Rating;
  info.rank = 1;
  info.isFriend = true;
  info.statistics = {{"NumOfBattles", 640},
                     {"NumOfWins", 352},
                     {"NumOfKills", 9120},
                     {"NumOfDeaths", 5100},
                     {"BestScore", 402}};
  // The popup gets the record once it is complete, under the same id that ShowFriends uses for
  // this person.
  popup.Show(IdOf(person), info);
}
