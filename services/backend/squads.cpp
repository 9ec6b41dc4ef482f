#include "services/backend/squads.h"

#include "engine/base/json_members.h"

namespace {

constexpr double kInviterSilentSeconds = 120;
constexpr int kPlaces = 3;
constexpr const char* kInvited = "invited";
constexpr const char* kAccepted = "accepted";
constexpr const char* kBusy = "busy";  // told of an invited one, never stored
constexpr const char* kPointer = "squad";

struct Place {
  std::string playFabId, state;
  FIELDS(Place, playFabId, state)
};
struct Squad {
  std::string region, inviter, room;
  std::optional<Place> socket1, socket2, socket3;
  std::optional<Place>& At(int place) { return place == 0 ? socket1 : place == 1 ? socket2 : socket3; }
  int PlaceOf(const std::string& account) {
    for (int i = 0; i < kPlaces; ++i) {
      if (At(i) && At(i)->playFabId == account) return i;
    }
    return -1;
  }
  bool HasAccepted() const {  // anybody
    return std::ranges::any_of(std::array{&socket1, &socket2, &socket3},
                               [](const auto* place) { return *place && (*place)->state == kAccepted; });
  }
  FIELDS(Squad, region, inviter, room, socket1, socket2, socket3)
};

void TellRoomsOf(BackendState& server, const std::string& inviter) {
  std::vector<std::string> guests;
  auto places = server.data.Read("SELECT account FROM squad_places WHERE inviter = ?", inviter);
  while (places.Next()) guests.push_back(places.Text(0));
  server.doorList.SetGuests(inviter, std::move(guests));
}

void PlacesChanged(Call& call, const std::string& inviter) {
  call.server.afterCommit.push_back([&server = call.server, inviter] { TellRoomsOf(server, inviter); });
}

// Whoever still points to it is in no squad: only its places count.
void End(Call& call, const std::string& inviter) {
  PlacesChanged(call, inviter);
  call.server.data.Run("DELETE FROM squads WHERE inviter = ?", inviter);
  call.server.data.Run("DELETE FROM squad_places WHERE inviter = ?", inviter);
}

std::optional<Squad> Load(Call& call, const std::string& inviter) {
  auto row = call.server.data.Read(
      "SELECT s.region, s.room, a.last_request FROM squads s JOIN accounts a ON a.id = s.inviter WHERE "
      "s.inviter = ?",
      inviter);
  if (inviter.empty() || !row.Next()) return {};
  if (call.server.Now() - row.Number(2) > kInviterSilentSeconds) {
    End(call, inviter);
    return {};
  }
  Squad squad{row.Text(0), inviter, row.Text(1), {}, {}, {}};
  auto places =
      call.server.data.Read("SELECT place, account, state FROM squad_places WHERE inviter = ?", inviter);
  while (places.Next()) squad.At(places.Int(0)) = Place{places.Text(1), places.Text(2)};
  return squad;
}

// As long as the player leads it or is in it.
std::optional<Squad> LoadFor(Call& call, const BackendPlayer& player, const std::string& inviter) {
  auto squad = Load(call, inviter);
  if (squad && squad->inviter != player.Id() && squad->PlaceOf(player.Id()) < 0) squad.reset();
  return squad;
}

std::optional<Squad> Own(Call& call, const BackendPlayer& player) {
  return LoadFor(call, player, player.PrivateText(kPointer));
}

// What the caller means: by now he may point to another one than that which his game shows.
std::optional<Squad> Named(Call& call, const std::string& inviter) {
  return inviter.empty() ? Own(call, call.player) : LoadFor(call, call.player, inviter);
}

void SetPlace(Call& call, const std::string& inviter, int place, const std::string& account,
              const char* state) {
  PlacesChanged(call, inviter);
  call.server.data.Run("INSERT OR REPLACE INTO squad_places VALUES (?, ?, ?, ?)", inviter, place, account,
                       state);
}

void ClearPlace(Call& call, Squad& squad, int place) {
  if (!squad.At(place)) return;
  BackendPlayer member(call.server, squad.At(place)->playFabId);
  if (member.PrivateText(kPointer) == squad.inviter) member.SetPrivateText(kPointer, "");
  PlacesChanged(call, squad.inviter);
  call.server.data.Run("DELETE FROM squad_places WHERE inviter = ? AND place = ?", squad.inviter, place);
  squad.At(place).reset();
}

// In his training and in a cup his game shows him no invitation. It waits for him.
bool IsBusy(Call& call, const std::string& account) {
  const BackendPlayer player(call.server, account);
  constexpr std::array<std::string_view, 1> kTrained{"TrainingCompleted"};
  const Json progress = ParseMembers(player.UserData("Progress").value_or("{}"), kTrained);
  return progress.value(kTrained[0], Json()) != Json(true) ||
         player.Read<PlayerSettingsData::TournamentData>("Tournament").TournamentMode();
}

// As the caller sees it: whether he himself is busy, his game knows best.
std::string TextOf(Call& call, std::optional<Squad> squad) {
  if (!squad) return {};
  for (int i = 0; i < kPlaces; ++i) {
    auto& place = squad->At(i);
    const bool isAwaited = place && place->state == kInvited && place->playFabId != call.player.Id();
    if (isAwaited && IsBusy(call, place->playFabId)) place->state = kBusy;
  }
  return JsonText(*squad);
}

bool IsFriend(Call& call, const std::string& account, const std::string& other) {
  return call.server.data
      .Read("SELECT 1 FROM friends WHERE account = ? AND other = ? AND tags = ''", account, other)
      .Next();
}

// Whether another's invitation finds him taken: by guests who wait for him, by the squad in which he sits, or
// by a friend whom a stranger must not push aside.
bool IsTaken(Call& call, const BackendPlayer& guest, const std::string& inviter) {
  auto squad = Own(call, guest);
  if (!squad || squad->inviter == inviter) return false;
  if (squad->inviter == guest.Id()) return squad->HasAccepted();
  return squad->At(squad->PlaceOf(guest.Id()))->state == kAccepted ||
         (IsFriend(call, guest.Id(), squad->inviter) && !IsFriend(call, guest.Id(), inviter));
}

}

std::string Squads::Invite(Call& call, const std::string& invitee, const std::string& room,
                           const std::string& region) {
  const std::string& inviter = call.player.Id();
  call.server.data.Run(
      "INSERT INTO squads VALUES (?, ?, ?) ON CONFLICT (inviter) DO UPDATE SET region = excluded.region, "
      "room = excluded.room",
      inviter, region, room);
  call.player.SetPrivateText(kPointer, inviter);
  Squad squad = *Load(call, inviter);
  int place = squad.PlaceOf(invitee);
  for (int i = 0; place < 0 && i < kPlaces; ++i) {
    if (!squad.At(i)) place = i;
  }
  auto account = call.server.data.Read("SELECT 1 FROM accounts WHERE id = ?", invitee);
  auto blocked = call.server.data.Read(
      "SELECT 1 FROM friends WHERE account = ? AND other = ? AND tags LIKE 'blocked%'", invitee, inviter);
  if (place < 0 || invitee == inviter || !account.Next() || blocked.Next()) return TextOf(call, squad);
  SetPlace(call, inviter, place, invitee, kInvited);
  BackendPlayer guest(call.server, invitee);
  if (!IsTaken(call, guest, inviter)) guest.SetPrivateText(kPointer, inviter);
  return TextOf(call, Load(call, inviter));
}

std::string Squads::Accept(Call& call, const std::string& inviter) {
  const std::string& own = call.player.Id();
  auto squad = Named(call, inviter);
  if (!squad) return {};
  const int place = squad->PlaceOf(own);
  if (place >= 0) SetPlace(call, squad->inviter, place, own, kAccepted);
  call.player.SetPrivateText(kPointer, squad->inviter);
  if (squad->inviter != own) End(call, own);  // he leads nobody now
  // Other hosts wait for him no longer.
  auto others = call.server.data.Read("SELECT inviter FROM squad_places WHERE account = ? AND inviter != ?",
                                      own, squad->inviter);
  while (others.Next()) PlacesChanged(call, others.Text(0));
  call.server.data.Run("DELETE FROM squad_places WHERE account = ? AND inviter != ?", own, squad->inviter);
  return TextOf(call, Load(call, squad->inviter));
}

std::string Squads::Check(Call& call) {
  return TextOf(call, Own(call, call.player));
}

std::string Squads::Reset(Call& call, const std::string& inviter, bool all,
                          const std::array<bool, 3>& places) {
  auto squad = Named(call, inviter);
  if (!squad) return {};
  const bool isInviter = squad->inviter == call.player.Id();
  if (all && isInviter) {
    End(call, squad->inviter);
    return {};
  }
  for (int i = 0; i < kPlaces; ++i) {
    const bool isOwn = squad->At(i) && squad->At(i)->playFabId == call.player.Id();
    if (places[i] && (isInviter || isOwn)) ClearPlace(call, *squad, i);
  }
  return TextOf(call, squad);
}

void Squads::Apply(Call& call, const std::string& inviter) {
  if (inviter.empty()) {
    auto squad = Own(call, call.player);
    if (squad && squad->PlaceOf(call.player.Id()) >= 0)
      ClearPlace(call, *squad, squad->PlaceOf(call.player.Id()));
    call.player.SetPrivateText(kPointer, "");
    return;
  }
  auto squad = Load(call, inviter);
  if (squad && (inviter == call.player.Id() || squad->PlaceOf(call.player.Id()) >= 0)) {
    call.player.SetPrivateText(kPointer, inviter);
  }
}

void Squads::TellRooms(BackendState& server) {
  auto squads = server.data.Read("SELECT inviter FROM squads");
  while (squads.Next()) TellRoomsOf(server, squads.Text(0));
}
