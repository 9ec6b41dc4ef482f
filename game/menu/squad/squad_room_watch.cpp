#include "game/menu/squad/squad_room_watch.h"

#include "game/backend/account/own.h"
#include "game/menu/squad/match_lobby.h"
#include "services/rooms/client.h"

namespace {

constexpr std::uint8_t kSentAwayEvent = 213;
enum SentAwayKey : std::uint8_t { kWho, kWhen };

constexpr float kUntilTold = 1;  // seconds until the backend knows who has gone

}

void SquadRoomWatch::WhenEnabled() {
  Rooms::OnEvent.Hear(this, &SquadRoomWatch::OnRoomEvent);
}

// --- who comes and goes ---

void SquadRoomWatch::LookAtSquad() {
  const auto tell = [this](const auto& squad) {
    PlayFabManager::OnInvitationUpdated.Raise(squad);
    FreePlaces();
  };
  Own::Login().CheckInvitation(IfAlive(this, tell));
  // Again until their places are free: an answer may get lost.
  if (!left.empty()) StartTimer("LookAtSquad", kUntilTold, 0, &SquadRoomWatch::LookAtSquad);
}

// A game that has died gives back no place.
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

// The room was the host's. His squad may stand on at the backend, if his game has crashed.
void SquadRoomWatch::WhenMasterSwitched(const PlayerPtr&) {
  Get<MatchLobbyController>()->OnHostLeft();
}

// --- who is sent away ---

void SquadRoomWatch::SendAway(const std::string& playFabId) {
  const auto now = static_cast<float>(Rooms::Time());
  Rooms::RaiseEvent(kSentAwayEvent, {{kWho, playFabId}, {kWhen, now}}, Cache::Sender);
}

// The room tells it later joiners, too: whoever was asked again stays.
void SquadRoomWatch::OnRoomEvent(std::uint8_t code, const EventData& data, bool byMaster) {
  if (code != kSentAwayEvent || !byMaster) return;
  const Value *who = data.Find(kWho), *when = data.Find(kWhen);
  const auto* time = when ? std::get_if<float>(when) : nullptr;
  const bool isMe = who && *who == Value(Own::Id()) && !Own::Id().empty();
  if (isMe && time && *time >= joinedAt) Get<MatchLobbyController>()->CancelMatch();
}
