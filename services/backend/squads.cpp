#include "services/backend/squads.h"

#include "engine/base/json_members.h"

namespace {

constexpr double kInviterSilentSeconds = 120;
constexpr int kPlaces = 3;
constexpr const char* kInvited = "invited";
constexpr const char* kAccepted = "accepted";
constexpr const char* kBusy = "busy";  // can't see invitations at the moment. Shown to others, never stored

struct Place {
  std::string playFabId, state;
  FIELDS(Place, playFabId, state)
};
struct Squad {
  std::string region, inviter, room;
  std::optional<Place> socket1, socket2, socket3;
  std::optional<Place>& At(int place) { return place == 0 ? socket1 : place == 1 ? socket2 : socket3; }
  int PlaceOf(const std::string& account) {  // -1: none. An empty account finds the first free place
    for (int i = 0; i < kPlaces; ++i) {
      if ((At(i) ? At(i)->playFabId : "") == account) return i;
    }
    return -1;
  }
  bool HasAccepted() const {  // at least one guest
    return std::ranges::any_of(std::array{&socket1, &socket2, &socket3},
                               [](const auto* place) { return *place && (*place)->state == kAccepted; });
  }
  FIELDS(Squad, region, inviter, room, socket1, socket2, socket3)
};

void TellRoomsOf(BackendState& server, const std::string& inviter) {
  std::vector<std::string> guests;
  auto places = server.data.Read("SELECT account FROM squad_places WHERE inviter = ?", inviter);
  while (places.Next()) guests.push_back(places.Text(0));
  server.accessList.SetGuests(inviter, std::move(guests));
}

void PlacesChanged(Call& call, const std::string& inviter) {
  call.server.afterCommit.push_back([&server = call.server, inviter] { TellRoomsOf(server, inviter); });
}

void End(Call& call, const std::string& inviter) {
  PlacesChanged(call, inviter);
  call.server.data.Run("DELETE FROM squads WHERE inviter = ?", inviter);
  call.server.data.Run("DELETE FROM squad_places WHERE inviter = ?", inviter);
}

// Returns how long the account has sent no request. Uses the date, which may have been set, only for accounts
// that this process hasn't heard of yet.
double SilentSeconds(const BackendState& server, const std::string& account, double lastRequest) {
  const auto heard = server.heardAt.find(account);
  return heard == server.heardAt.end() ? server.Now() - lastRequest
                                       : server.clock.RealSeconds() - heard->second;
}

std::optional<Squad> Load(Call& call, const std::string& inviter) {
  auto row = call.server.data.Read(
      "SELECT s.region, s.room, a.last_request FROM squads s JOIN accounts a ON a.id = s.inviter WHERE "
      "s.inviter = ?",
      inviter);
  if (inviter.empty() || !row.Next()) return {};
  if (SilentSeconds(call.server, inviter, row.Number(2)) > kInviterSilentSeconds) {
    End(call, inviter);
    return {};
  }
  Squad squad{row.Text(0), inviter, row.Text(1), {}, {}, {}};
  auto places =
      call.server.data.Read("SELECT place, account, state FROM squad_places WHERE inviter = ?", inviter);
  while (places.Next()) squad.At(places.Int(0)) = Place{places.Text(1), places.Text(2)};
  return squad;
}

// The squad that the player's game shows: the one they have joined, or their own if a guest has accepted. For
// all others, it is the oldest invitation, with those from friends first.
std::optional<Squad> Current(Call& call) {
  auto own = Load(call, call.player.Id());
  if (own && own->HasAccepted()) return own;
  auto hosts = call.server.data.Read(
      "SELECT p.inviter FROM squad_places p LEFT JOIN friends f ON f.account = p.account AND f.other = "
      "p.inviter WHERE p.account = ? ORDER BY p.state != ?, f.tags IS NOT '', p.since",
      call.player.Id(), kAccepted);
  while (hosts.Next()) {
    if (auto squad = Load(call, hosts.Text(0))) return squad;
  }
  return own;
}

// The squad that the caller means, if they lead it or have a place in it. The service may already have
// another squad for the player than their game shows.
std::optional<Squad> Named(Call& call, const std::string& inviter) {
  if (inviter.empty()) return Current(call);
  auto squad = Load(call, inviter);
  if (squad && inviter != call.player.Id() && squad->PlaceOf(call.player.Id()) < 0) squad.reset();
  return squad;
}

void SetPlace(Call& call, const std::string& inviter, int place, const std::string& account,
              const char* state) {
  PlacesChanged(call, inviter);
  call.server.data.Run("INSERT OR REPLACE INTO squad_places VALUES (?, ?, ?, ?, ?)", inviter, place, account,
                       state, call.server.Now());
}

void ClearPlace(Call& call, Squad& squad, int place) {
  if (!squad.At(place)) return;
  PlacesChanged(call, squad.inviter);
  call.server.data.Run("DELETE FROM squad_places WHERE inviter = ? AND place = ?", squad.inviter, place);
  squad.At(place).reset();
}

// During training and tournaments, the game doesn't show invitations. They remain open.
bool IsBusy(Call& call, const std::string& account) {
  const BackendPlayer player(call.server, account);
  constexpr std::array<std::string_view, 1> kTrained{"TrainingCompleted"};
  const Json progress = ParseMembers(player.UserData("Progress").value_or("{}"), kTrained);
  return progress.value(kTrained[0], Json()) != Json(true) ||
         player.Read<PlayerSettingsData::TournamentData>("Tournament").TournamentMode();
}

// The squad as the caller sees it. The caller's own game knows best whether they are busy.
std::string TextOf(Call& call, std::optional<Squad> squad) {
  if (!squad) return {};
  for (int i = 0; i < kPlaces; ++i) {
    auto& place = squad->At(i);
    const bool isAwaited = place && place->state == kInvited && place->playFabId != call.player.Id();
    if (isAwaited && IsBusy(call, place->playFabId)) place->state = kBusy;
  }
  return JsonText(*squad);
}

}

void Squads::Leave(Call& call, const std::string& guest) {
  auto joined = call.server.data.Read("SELECT inviter FROM squad_places WHERE account = ? AND state = ?",
                                      guest, kAccepted);
  while (joined.Next()) PlacesChanged(call, joined.Text(0));
  call.server.data.Run("DELETE FROM squad_places WHERE account = ? AND state = ?", guest, kAccepted);
}

void Squads::Remove(Call& call, const std::string& inviter, const std::string& guest) {
  PlacesChanged(call, inviter);
  call.server.data.Run("DELETE FROM squad_places WHERE inviter = ? AND account = ?", inviter, guest);
}

void Squads::EndAll(Call& call, const std::string& account) {
  End(call, account);
  Leave(call, account);
}

void Squads::TellRooms(BackendState& server) {
  auto squads = server.data.Read("SELECT inviter FROM squads");
  while (squads.Next()) TellRoomsOf(server, squads.Text(0));
}

// --- invitations ---

namespace {

// Refused requests succeed without changing anything, because an error would open the game's popup for a lost
// connection.

std::string Invite(Call& call, const std::string& invitee, const std::string& room,
                   const std::string& region) {
  const std::string& inviter = call.player.Id();
  Squads::Leave(call, inviter);  // the inviter now leads their own squad
  call.server.data.Run(
      "INSERT INTO squads VALUES (?, ?, ?) ON CONFLICT (inviter) DO UPDATE SET region = excluded.region, "
      "room = excluded.room",
      inviter, region, room);
  Squad squad = *Load(call, inviter);
  const int place = squad.PlaceOf("");
  auto account = call.server.data.Read("SELECT 1 FROM accounts WHERE id = ?", invitee);
  auto tags =
      call.server.data.Read("SELECT tags FROM friends WHERE account = ? AND other = ?", invitee, inviter);
  const bool isKnown = tags.Next(), isFriend = isKnown && tags.Text(0).empty();
  const bool isBlocked = isKnown && tags.Text(0).starts_with("blocked");
  const bool isThere = squad.PlaceOf(invitee) >= 0;  // an earlier answer stays
  if (isThere || place < 0 || invitee == inviter || !account.Next() || isBlocked) return TextOf(call, squad);
  if (!isFriend &&
      !call.server.strangersInvitations.Take(inviter + invitee, call.server.clock.RealSeconds())) {
    squad.At(place) = Place{invitee, kBusy};  // tells the host that this player isn't available yet
    return TextOf(call, squad);
  }
  SetPlace(call, inviter, place, invitee, kInvited);
  return TextOf(call, Load(call, inviter));
}

std::string Accept(Call& call, const std::string& inviter) {
  const std::string& own = call.player.Id();
  auto squad = Named(call, inviter);
  const int place = squad ? squad->PlaceOf(own) : -1;
  if (place < 0) return TextOf(call, squad);
  SetPlace(call, squad->inviter, place, own, kAccepted);
  // Accepted invitations don't count, so that the host can invite this player to every match.
  call.server.strangersInvitations.Charge(squad->inviter + own, call.server.clock.RealSeconds(), -1);
  End(call, own);  // the player no longer leads a squad
  // Other hosts no longer wait for this player.
  auto others = call.server.data.Read("SELECT inviter FROM squad_places WHERE account = ? AND inviter != ?",
                                      own, squad->inviter);
  while (others.Next()) PlacesChanged(call, others.Text(0));
  call.server.data.Run("DELETE FROM squad_places WHERE account = ? AND inviter != ?", own, squad->inviter);
  return TextOf(call, Load(call, squad->inviter));
}

std::string Check(Call& call, const std::string& inviter) {
  return TextOf(call, Named(call, inviter));
}

std::string Reset(Call& call, const std::string& inviter, bool all, const std::array<bool, 3>& places) {
  auto squad = Named(call, inviter);
  // Signing in elsewhere ends the squads of the earlier game, so its later requests are ignored.
  if (!squad || HasNewerGame(call, call.request.ticket)) return {};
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

Json TextOrNone(std::string text) {
  return text.empty() ? Json() : Json(std::move(text));
}

// The text is the game's copy of a squad, or empty if the player leaves it. Only the latter has an effect:
// the service knows who is in which squad.
Json ApplyInvitation(Call& call) {
  if (call.arguments.Text("inv", 4096).empty()) Squads::Leave(call, call.player.Id());
  return nullptr;
}

}

void AddSquadScripts(Operations& scripts) {
  scripts["invitePlayer"] = {[](Call& call) -> Json {
    return TextOrNone(Invite(call, call.arguments.Text("playFabId"), call.arguments.Text("room"),
                             call.arguments.TextOr("region", "")));
  }};
  scripts["acceptInvitation"] = {
      [](Call& call) -> Json { return TextOrNone(Accept(call, call.arguments.TextOr("inviter", ""))); }};
  scripts["checkInvitation"] = {
      [](Call& call) -> Json { return TextOrNone(Check(call, call.arguments.TextOr("inviter", ""))); }};
  scripts["resetInvitation"] = {[](Call& call) -> Json {
    const auto& arguments = call.arguments;
    return TextOrNone(
        Reset(call, arguments.TextOr("inviter", ""), arguments.Flag("allSockets"),
              {arguments.Flag("socket1"), arguments.Flag("socket2"), arguments.Flag("socket3")}));
  }};
  scripts["applyInvitation"] = {ApplyInvitation};
}
