/*
 * Runs the player's side of a room connection as a state machine. Connect takes a link, and Greet
 * sends the hello once it is open; Create, Join and Leave then send a request and move the state,
 * while actions within a room are sent only in state InRoom. KeepAlive has to be called regularly,
 * because it retries the greeting and sends the pings that Time depends on. Disconnect and
 * LinkLost both reset the session through CloseLink before they tell the listener.
 */
#include "services/rooms/session.h"

#include "engine/base/text.h"

namespace {

constexpr double kRoomTimeStart = 10'000;  // seconds; not 0, which the game takes for an unknown time

}

RoomSession::RoomSession(const Clock& clock, Listener& listener, const Limits& limits)
    : clock_(clock), listener_(listener), limits_(limits) {
  local_->isLocal = true;
  // -1 stands for no room, because 0 already means the room itself in Controls and Write.
  local_->actorNumber = -1;
  local_->session_ = this;
}

RoomSession::~RoomSession() {
  EndRoom();
  local_->session_ = nullptr;
}

// --- the connection ---

bool RoomSession::Connect(std::unique_ptr<ClientLink> link, const wire::Hello& hello) {
  if (state_ != State::Off || !link) return false;
  ++connection_;
  state_ = State::Connecting;
  link_ = std::move(link);
  hello_ = hello;
  greeted_ = false;
  unreadable_ = 0;
  startedAt_ = clock_.RealSeconds();
  serviceTime_ = {};
  Greet();
  return true;
}

void RoomSession::Greet() {
  if (greeted_ || !link_ || link_->GetState() != ClientLink::State::Open) return;
  greeted_ = true;
  // The ping goes ahead of the hello: the service answers pings before sign-in, so the clock
  // estimate can start early.
  Ask();
  Send(hello_);
}

void RoomSession::Ask() {
  askedAt_ = clock_.RealSeconds();
  Send(wire::Ping{serviceTime_.Asked(askedAt_)});
}

void RoomSession::KeepAlive() {
  Greet();
  if (state_ > State::Connecting && clock_.RealSeconds() - askedAt_ >= limits_.betweenPings) Ask();
}

void RoomSession::Flush(double seconds) {
  if (link_) link_->Flush(seconds);
}

bool RoomSession::Send(const wire::FromPlayer& message, Delivery delivery) {
  if (!link_) return false;
  const wire::Bytes bytes = wire::Write(message);
  // Reads its own bytes back as the service would, because the service counts unreadable messages
  // and closes the link when there are too many.
  if (!wire::ReadFromPlayer(bytes)) {
    log_.Warning(clock_.RealSeconds(), [&] {
      return Format("Rooms: message {0} exceeds the limits and isn't sent.", message.index());
    });
    return false;
  }
  link_->Send(delivery, bytes);
  return true;
}

void RoomSession::Disconnect() {
  if (state_ == State::Off) return;
  // CloseLink resets the state, so what to report is noted first. Listeners are called last and
  // may already connect again.
  const bool wasConnected = state_ != State::Connecting, wasInRoom = InRoom();
  CloseLink();
  if (wasInRoom) listener_.RoomLeft();
  if (wasConnected) listener_.Disconnected();
}

void RoomSession::LinkLost(Cause cause) {
  const bool wasConnected = state_ != State::Connecting, wasInRoom = InRoom();
  CloseLink();
  if (!wasConnected) return listener_.ConnectFailed(cause);
  listener_.ConnectionFailed(cause);
  if (wasInRoom) listener_.RoomLeft();
  listener_.Disconnected();
}

void RoomSession::CloseLink() {
  ++connection_;
  link_.reset();
  state_ = State::Off;
  list_.clear(), nextList_.clear();
  fillsNextList_ = true;
  EndRoom();
}

void RoomSession::EndRoom() {
  // Others may still hold these players, so they are cut off from the session. The local player
  // stays attached for the next room.
  for (const PlayerPtr& player : players_) {
    if (player != local_) player->session_ = nullptr;  // the player's properties stay readable
  }
  players_.clear();
  local_->actorNumber = -1;
  early_.Clear();
  master_ = 0;
  room_ = {};
  objects_.clear();
  unconfirmed_.clear();
  waiting_.clear(), waitingStreams_.clear();
  waitingBytes_ = 0;
}

int RoomSession::RoundTrip() const {
  return link_ ? std::max(1, link_->RoundTrip()) : 0;
}

double RoomSession::Time() const {
  const double now = clock_.RealSeconds();
  // For a room made at service time 500, with the service now at 530, this gives 10,030. The
  // difference from the local clock is kept, so time runs on after leaving; if a new estimate
  // would set it back, the last value is repeated until it is passed.
  if (InRoom()) roomAhead_ = kRoomTimeStart + serviceTime_.At(now) - roomMadeAt_ - now;
  return shownTime_ = std::max(shownTime_, now + roomAhead_);
}

// --- the lobby ---

bool RoomSession::Create(const std::string& name, const RoomOptions& options) {
  if (state_ != State::Lobby || !Send(wire::CreateRoom{name, options, local_->nickname, local_->table_}))
    return false;
  state_ = State::Joining;
  return true;
}

bool RoomSession::Join(const std::string& name) {
  if (state_ != State::Lobby || !Send(wire::JoinRoom{name, local_->nickname, local_->table_})) return false;
  state_ = State::Joining;
  return true;
}

void RoomSession::Leave() {
  if (state_ != State::Joining && state_ != State::InRoom) return;
  Send(wire::LeaveRoom{});
  // Leaving still counts as InRoom(), so the room stays readable, but the methods that change it
  // ask for the state InRoom itself and send nothing more.
  if (state_ == State::InRoom) {
    state_ = State::Leaving;
  } else {
    EndRoom();  // forgets the players received so far
    state_ = State::Entering;
  }
}

// --- the room ---

PlayerPtr RoomSession::FindPlayer(int actorNumber) const {
  const auto found = std::find_if(players_.begin(), players_.end(), [&](const PlayerPtr& player) {
    return player->actorNumber == actorNumber;
  });
  return found == players_.end() ? nullptr : *found;
}

bool RoomSession::Controls(int owner) const {
  return owner == 0 ? IsMaster() : owner == local_->actorNumber;
}

void RoomSession::SetRoomProperties(const Properties& changes) {
  if (state_ == State::InRoom) Write(0, changes);
}

void RoomSession::AddToRoomProperty(const std::string& key, int amount) {
  if (state_ == State::InRoom) Write(0, {{key, amount}}, true);
}

void RoomSession::SetProperties(Player& player, const Properties& changes) {
  if (state_ == State::InRoom) return Write(player.actorNumber, changes);
  Merge(player.table_, changes);
  // The table has already gone out with CreateRoom or JoinRoom, so later changes are noted
  // separately.
  if (state_ == State::Joining) {
    for (const auto& [key, value] : changes) early_.Set(key, value);
  }
}

Properties* RoomSession::TableOf(int target) {
  if (target == 0) return &room_.properties;
  const PlayerPtr player = FindPlayer(target);
  return player ? &player->table_ : nullptr;
}

void RoomSession::Write(int target, const Properties& changes, bool adds) {
  if (changes.Empty() || !Send(wire::WriteProperties{target, changes, adds})) return;
  // Applies the change here without waiting for the service. Two quick writes of one key raise its
  // count by 2.
  adds ? Add(*TableOf(target), changes) : Merge(*TableOf(target), changes);
  for (const auto& [key, value] : changes) ++unconfirmed_[{target, key}];
}

void RoomSession::SetMaster(int actorNumber) {
  if (state_ == State::InRoom && IsMaster() && FindPlayer(actorNumber)) Send(wire::HandOver{actorNumber});
}

bool RoomSession::LoadLevel(const std::string& scene) {
  return state_ == State::InRoom && IsMaster() && Send(wire::LoadLevel{scene});
}

int RoomSession::NewViewId() {
  return local_->actorNumber * Limits::kViewsPerPlayer + ++viewsMade_;
}

bool RoomSession::MakeObject(const RoomObject& object) {
  // If there were 1000 views per player, actor 2 would number its views 2001 to 2999. NewViewId
  // has already counted this one, so a count of 1000 is refused: its id, 3000, would reach the
  // range of actor 3.
  if (state_ != State::InRoom || viewsMade_ >= Limits::kViewsPerPlayer) return false;
  const wire::Bytes data = wire::Pack(object.data);
  const bool forRoom = object.owner == 0;
  if (!Send(wire::MakeObject{object.view, forRoom, object.path, object.position, object.rotation, {data}}))
    return false;
  objects_[object.view] = object.owner;
  return true;
}

bool RoomSession::DestroyObject(int view) {
  const auto object = objects_.find(view);
  if (state_ != State::InRoom || object == objects_.end() || !Controls(object->second)) return false;
  objects_.erase(object);
  return Send(wire::DestroyObject{view});
}

bool RoomSession::Call(int view, std::string_view name, const Values& arguments, bool kept) {
  // Ids below kViewsPerPlayer are outside every player's range and are accepted without an entry
  // in `objects_`.
  const bool exists = view > 0 && (view < Limits::kViewsPerPlayer || objects_.contains(view));
  if (state_ != State::InRoom || !exists) return false;
  const wire::Bytes packed = wire::Pack(arguments);
  return Send(wire::Call{view, kept, std::string(name), {packed}});
}

bool RoomSession::RaiseEvent(std::uint8_t code, const EventData& data, Cache cache) {
  if (state_ != State::InRoom) return false;
  const wire::Bytes packed = wire::Pack(data);
  return Send(wire::RaiseEvent{code, cache, {packed}});
}

bool RoomSession::SendStream(int view, const Values& values) {
  if (state_ != State::InRoom) return false;
  // Counts as success, and saves packing values that nobody would get.
  if (players_.size() < 2) return true;  // there are no other players
  const wire::Bytes packed = wire::Pack(values);
  return Send(wire::Stream{view, {packed}}, Delivery::Newest);
}
