#include "game/menu/squad/squad_room_watch.h"

#include "game/account/own.h"
#include "game/menu/squad/match_lobby.h"
#include "services/rooms/client.h"

namespace {

constexpr std::uint8_t kSentAwayEvent = 213;
enum SentAwayKey : std::uint8_t { kWho, kWhen };

constexpr float kUntilTold = 1;  // seconds until the backend knows who has left

}

void SquadRoomWatch::WhenEnabled() {
  Rooms::OnEvent.Hear(this, &SquadRoomWatch::OnRoomEvent);
}

// --- players who enter or leave ---

void SquadRoomWatch::LookAtSquad() {
  const auto tell = [this](const auto& squad) {
    PlayFabManager::OnInvitationUpdated.Raise(squad);
    FreePlaces();
  };
  Own::Login().CheckInvitation(IfAlive(this, tell));
  // Repeat this until the places are free, since an answer may get lost.
  if (!left.empty()) StartTimer("LookAtSquad", kUntilTold, 0, &SquadRoomWatch::LookAtSquad);
}

// The host frees the places of players who have left, since a crashed game can't do it itself.
void SquadRoomWatch::FreePlaces() {
  if (left.empty()) return;
  std::erase_if(left, [](const std::string& name) {
    return std::ranges::any_of(Rooms::Players(),
                               [&](const auto& player) { return player->nickname == name; });
  });
  if (Get<MatchLobbyController>()->FreePlacesOf(left)) left.clear();
}

void SquadRoomWatch::WhenRoomJoined() {
  joinedAt = Rooms::Time();
  left.clear();
  LookAtSquad();
}

void SquadRoomWatch::WhenPlayerLeft(const PlayerPtr& player) {
  left.push_back(player->nickname);
  StartTimer("LookAtSquad", kUntilTold, 0, &SquadRoomWatch::LookAtSquad);
}

// The first master of the room is the squad's host, so a new master means that the host has left. The backend
// may not know that if the host's game has crashed.
void SquadRoomWatch::WhenMasterSwitched(const PlayerPtr&) {
  Get<MatchLobbyController>()->OnHostLeft();
}

// --- players the host removes ---

void SquadRoomWatch::SendAway(const std::string& playFabId) {
  const auto now = static_cast<float>(Rooms::Time());
  Rooms::RaiseEvent(kSentAwayEvent, {{kWho, playFabId}, {kWhen, now}}, Cache::Sender);
}

// The room repeats this event to players who join later. If the removed player has been invited again, the
// event is older than their return, and is ignored.
void SquadRoomWatch::OnRoomEvent(std::uint8_t code, const EventData& data, bool byMaster) {
  if (code != kSentAwayEvent || !byMaster) return;
  const Value *who = data.Find(kWho), *when = data.Find(kWhen);
  const auto* time = when ? std::get_if<float>(when) : nullptr;
  const bool isMe = who && *who == Value(Own::Id()) && !Own::Id().empty();
  if (isMe && time && *time >= joinedAt) Get<MatchLobbyController>()->CancelMatch();
}
