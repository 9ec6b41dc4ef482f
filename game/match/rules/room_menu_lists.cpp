// The sorted lists of players, for score tables and results. They are updated in every physics step, so they
// reuse their memory.
#include "game/framework/rooms/player_properties.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "services/rooms/client.h"

namespace {

constexpr int kAnyNumber = std::numeric_limits<int>::max();

int Sign(std::strong_ordering order) {
  return order < 0 ? -1 : order > 0 ? 1 : 0;
}

// Keeps equal players in their order, which is the same in every game. std::stable_sort would allocate
// memory.
void Sort(kv_RoomMenu::PlayerList& list) {
  const auto isBefore = [](const PlayerPtr& a, const PlayerPtr& b) {
    return kv_RoomMenu::GetSortPlayerByScore(a, b) < 0;
  };
  for (auto next = list.begin(); next != list.end(); ++next)
    std::rotate(std::upper_bound(list.begin(), next, *next, isBefore), next, next + 1);
}

}

void kv_RoomMenu::EachPhysicsStep() {
  if (IsFinish || !Rooms::InRoom()) return;
  const int seats = Rooms::Room()->maximum;
  switch (GetGameMode()) {
    case GameMode::FFA:
      return Refresh(Playerlist, Team::All, seats);
    case GameMode::GV:
      Team_1_Score = GetRoomScore(Team::Players);
      Team_2_Score = GetRoomScore(Team::Morkins);
      return Refresh(Playerlist, Team::Players, kAnyNumber);  // also lists players who have left
    case GameMode::TDM: {
      const bool isDelta = GetTeamEnum(Rooms::LocalPlayer()) == Team::Delta;
      const Team own = isDelta ? Team::Delta : Team::Recon, other = isDelta ? Team::Recon : Team::Delta;
      Team_1_Score = GetRoomScore(own);
      Team_2_Score = GetRoomScore(other);
      Refresh(Playerlist1, own, seats / 2);
      return Refresh(Playerlist2, other, seats / 2);
    }
    case GameMode::CTF:
      return;
  }
}

// Destroys a bot if the team has more members than seats. Does nothing if all members are players.
void kv_RoomMenu::Refresh(PlayerList& list, Team team, int seats) {
  ListTeam(team, true, list);
  const auto isBot = [](const PlayerPtr& player) { return player->actorNumber == 0; };
  if (std::ssize(list) > seats && std::ranges::any_of(list, isBot)) GM->DestroyBotAsTeam(team);
  Sort(list);
}

PlayerPtr kv_RoomMenu::FindListed(const std::string& nickname) const {
  for (const PlayerList* list : {&Playerlist, &Playerlist1, &Playerlist2}) {
    const auto found = std::ranges::find(*list, nickname, &Player::nickname);
    if (found != list->end()) return *found;
  }
  return nullptr;
}

kv_RoomMenu::PlayerList kv_RoomMenu::GetPlayerListByTeam(Team team, bool withBots) const {
  PlayerList list;
  ListTeam(team, withBots, list);
  return list;
}
int kv_RoomMenu::GetPlayerInDeltaCount() const {
  return static_cast<int>(GetPlayerListByTeam(Team::Delta, true).size());
}
int kv_RoomMenu::GetPlayerInReconCount() const {
  return static_cast<int>(GetPlayerListByTeam(Team::Recon, true).size());
}

// The bots follow the room's first player. Players who have left come last.
void kv_RoomMenu::ListTeam(Team team, bool withBots, PlayerList& list) const {
  list.clear();
  const auto addMember = [&, name = EnumName(team)](const PlayerPtr& player) {
    if (Property<std::string>(player->Table(), PropiertiesKeys::TeamKey) == name) list.push_back(player);
  };
  const auto& players = Rooms::Players();
  for (const PlayerPtr& player : players) {
    addMember(player);
    if (withBots && player == players.front()) ListBots(team, list);
  }
  std::ranges::for_each(GM->PlayersLeft, addMember);
}

void kv_RoomMenu::ListBots(Team team, PlayerList& list) const {
  for (const auto& bot : GM->Bots()) {
    auto* sync = bot->Get<kv_AISync>();
    if (!sync || sync->Team() != team) continue;
    if (!std::ranges::count(list, sync->aiName, &Player::nickname))
      list.push_back(sync->UpdatePhotonPlayer());
  }
}

int kv_RoomMenu::GetRoomScore(Team team) {
  const RoomInfo* room = Rooms::Room();
  const bool isFirst = team == Team::Delta || team == Team::Players;
  const char* key = isFirst ? PropiertiesKeys::Team1Score : PropiertiesKeys::Team2Score;
  return room ? Property<int>(room->properties, key) : 0;
}

int kv_RoomMenu::GetSortPlayerByScore(const PlayerPtr& a, const PlayerPtr& b) {
  using Own = PlayerProperties;
  return Sign(std::tuple(Own::GetPlayerScore(b), Own::GetKills(b), Own::GetDeaths(a)) <=>
              std::tuple(Own::GetPlayerScore(a), Own::GetKills(a), Own::GetDeaths(b)));
}

// Players without a stored number of kills count as equal to all others.
int kv_RoomMenu::GetSortPlayerByKills(const PlayerPtr& a, const PlayerPtr& b) {
  const auto hasKills = [](const PlayerPtr& player) {
    return player->Table().Contains(PropiertiesKeys::KillsKey);
  };
  return hasKills(a) && hasKills(b) ? Sign(PlayerProperties::GetKills(b) <=> PlayerProperties::GetKills(a))
                                    : 0;
}
