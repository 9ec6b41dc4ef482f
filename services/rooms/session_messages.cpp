// Handles the messages that the service sends to a player's session.
#include "services/rooms/session.h"

// Runs one round of incoming traffic: first the messages left waiting, then the new ones, then the
// checks that may end the connection. A closed link is judged last, so its final messages still
// count.
void RoomSession::Receive() {
  Greet();
  if (!link_) return;
  // Handlers call the listener, which may cause a change of connection. Once connection_ differs
  // from this copy, the rest of the round no longer applies and stops.
  const std::uint32_t connection = connection_;
  // Checked before reading, so that all messages that arrived before are still handled.
  const bool closed = link_->GetState() == ClientLink::State::Closed;
  // Gives a call that came too early a new try in each round. TakeWaiting sets the flag again if
  // its view still can't be called.
  waitsATurn_ = false;
  // Older messages go first. What is still held afterwards makes the new arrivals queue up behind
  // it.
  TakeWaiting();
  while (connection == connection_) {
    const auto arrived = link_->Next();
    if (!arrived) break;
    Take(*arrived);
  }
  if (connection != connection_) return;
  if (closed) return LinkLost(link_->ClosedFor());
  if (unreadable_ >= limits_.unreadableMessages) return LinkLost(Cause::Unreadable);
  if (waitingBytes_ > limits_.waitingBytes) return LinkLost(Cause::NotTaking);
  if (state_ == State::Connecting && clock_.RealSeconds() - startedAt_ > limits_.untilConnected) {
    LinkLost(Cause::NoAnswer);
  }
}

// Sorts a message into one of four ways. Pongs are answered at once, even while others wait,
// because their arrival time is what counts. Unreadable ones are only counted here; Receive
// compares the count with the limit.
void RoomSession::Take(const ClientLink::Arrived& arrived) {
  const auto content = wire::ReadFromService(arrived.message);
  if (!content) {
    ++unreadable_;
    log_.Warning(clock_.RealSeconds(), [] { return "Rooms: the service has sent an invalid message."; });
  } else if (const auto* pong = std::get_if<wire::Pong>(&*content)) {
    serviceTime_.Answered(pong->number, pong->time, arrived.time);
  } else if (MustWait(*content)) {
    LetWait(arrived.message, *content);
  } else {
    Handle(*content);
  }
}

void RoomSession::Handle(const wire::FromService& content) {
  // Picks the On overload for the type that the variant holds. Pong is left out because Take
  // handles it together with its arrival time.
  std::visit(
      [this]<class M>(const M& message) {
        if constexpr (!std::same_as<M, wire::Pong>) On(message);
      },
      content);
}

// --- waiting ---

bool RoomSession::MustWait(const wire::FromService& content) {
  // Outside a room nothing waits. RoomLeft overtakes the queue, so a held session can still leave.
  if (!InRoom() || std::holds_alternative<wire::RoomLeft>(content)) return false;
  // One waiting message makes all later ones wait, which keeps their order. IsTooEarly must stay
  // last: it overwrites waitsATurn_, and would clear it for a message that isn't a call.
  return held_ || waitsATurn_ || !waiting_.empty() || !waitingStreams_.empty() || IsTooEarly(content);
}

// Besides answering, this sets waitsATurn_, which stops TakeWaiting and makes later messages wait
// until the next round.
bool RoomSession::IsTooEarly(const wire::FromService& content) {
  const auto* called = std::get_if<wire::Called>(&content);
  waitsATurn_ = called && !listener_.CanBeCalled(called->call.view);
  return waitsATurn_;
}

void RoomSession::LetWait(const wire::Bytes& message, const wire::FromService& content) {
  waitingBytes_ += message.size();
  if (const auto* streamed = std::get_if<wire::Streamed>(&content)) {
    // Only the newest state of each view is kept. If 80 bytes replace 100, waitingBytes_ goes from
    // 100 to 180 and then to 80. A new entry is empty and subtracts nothing.
    wire::Bytes& newest = waitingStreams_[streamed->stream.view];
    waitingBytes_ -= newest.size();
    newest = message;
  } else {
    waiting_.push_back(message);
  }
}

void RoomSession::TakeWaiting() {
  const std::uint32_t connection = connection_;
  // Asked again before each message, since handling one may hold the session or change the
  // connection.
  const auto mayGoOn = [&] { return connection == connection_ && !held_ && !waitsATurn_; };
  while (mayGoOn() && (!waiting_.empty() || !waitingStreams_.empty())) {
    wire::Bytes message;
    // Streams come after the whole queue, so that the calls and new objects before them are
    // handled first.
    if (waiting_.empty()) {
      message = std::move(waitingStreams_.extract(waitingStreams_.begin()).mapped());
    } else {
      message = std::move(waiting_.front());
      waiting_.pop_front();
    }
    const auto content = wire::ReadFromService(message);
    // Goes back to the front, so the order stays the same, and its bytes remain counted. The
    // content is there, as Take has already read these bytes once.
    if (IsTooEarly(*content)) return waiting_.push_front(std::move(message));
    // Done before Handle, so that the count fits the queue while the listener runs.
    waitingBytes_ -= message.size();
    Handle(*content);
  }
}

// --- the connection and the lobby ---

void RoomSession::On(const wire::Welcome&) {
  if (state_ == State::Connecting) state_ = State::Entering;
}

void RoomSession::On(const wire::RoomListed& message) {
  // After a RoomLeft the rooms are collected in nextList_, while list_ keeps its old content until
  // LobbyEntered swaps them.
  auto& list = fillsNextList_ ? nextList_ : list_;
  const auto known = std::find_if(list.begin(), list.end(),
                                  [&](const RoomInfo& room) { return room.name == message.room.name; });
  if (known == list.end()) {
    list.push_back(message.room);
  } else {
    *known = message.room;
  }
}

void RoomSession::On(const wire::RoomUnlisted& message) {
  std::erase_if(fillsNextList_ ? nextList_ : list_,
                [&](const RoomInfo& room) { return room.name == message.name; });
}

void RoomSession::On(const wire::LobbyEntered&) {
  // Also valid while Joining, which then ends in the lobby instead of a room.
  if (state_ != State::Entering && state_ != State::Joining) return;
  if (fillsNextList_) list_ = std::exchange(nextList_, {});
  fillsNextList_ = false;
  // Properties set for a room that was never entered must not reach the next one.
  early_.Clear();
  state_ = State::Lobby;
  listener_.LobbyJoined();
}

// --- coming and going ---

void RoomSession::AddPlayer(PlayerPtr player) {
  // Keeps players_ sorted by actorNumber: with 1, 2 and 5 present, 3 goes in front of 5.
  const auto place = std::find_if(players_.begin(), players_.end(), [&](const PlayerPtr& other) {
    return other->actorNumber > player->actorNumber;
  });
  players_.insert(place, std::move(player));
}

void RoomSession::On(const wire::PlayerListed& message) {
  // Players may be listed while Joining, before RoomEntered. Numbers below 1 and players already
  // known are ignored.
  if ((state_ != State::Joining && !InRoom()) || message.player < 1 || FindPlayer(message.player)) return;
  auto player = std::make_shared<Player>();
  player->actorNumber = message.player;
  player->nickname = message.nickname;
  player->table_ = message.table;
  player->session_ = this;
  AddPlayer(player);
  room_.players = static_cast<int>(players_.size());
  // Those listed while Joining were there first, so they aren't reported as newcomers.
  if (InRoom()) listener_.PlayerJoined(player);
}

void RoomSession::On(const wire::RoomEntered& message) {
  if (state_ != State::Joining || message.player < 1) return;
  state_ = State::InRoom;
  room_ = message.room;
  roomMadeAt_ = message.madeAt;
  shownTime_ = 0;
  master_ = message.master;
  viewsMade_ = 0;
  // The number must be set before AddPlayer, which sorts by it.
  local_->actorNumber = message.player;
  local_->nickname = message.nickname;
  AddPlayer(local_);
  // Properties set before entering can be written only now that the player's number is known.
  Write(message.player, std::exchange(early_, {}));

  const std::uint32_t connection = connection_;
  if (message.created) listener_.RoomCreated();
  // The listener may already have left during RoomCreated.
  if (connection == connection_) listener_.RoomJoined();
}

void RoomSession::On(const wire::RoomLeft&) {
  // Set even for a cancelled Join, since the rooms are listed anew on the way back to the lobby.
  fillsNextList_ = true;
  if (!InRoom()) return;  // the player cancelled the Join
  EndRoom();
  state_ = State::Entering;
  listener_.RoomLeft();
}

void RoomSession::On(const wire::PlayerLeft& message) {
  const PlayerPtr player = FindPlayer(message.player);
  if (!InRoom() || !player || player == local_) return;
  const std::uint32_t connection = connection_;
  const bool wasMaster = master_ == message.player;
  std::erase(players_, player);
  room_.players = static_cast<int>(players_.size());
  master_ = message.master;
  // The listener or others may keep the player longer, so it must no longer point to this session.
  player->session_ = nullptr;
  std::erase_if(unconfirmed_, [&](const auto& write) { return write.first.first == message.player; });

  std::vector<int> orphans;
  // Objects are removed from the map before any is reported, so the listener's calls can't disturb
  // the iteration. Sorting gives a fixed order of reports.
  std::erase_if(objects_, [&](const auto& object) {
    if (object.second == message.player) orphans.push_back(object.first);
    return object.second == message.player;
  });
  std::sort(orphans.begin(), orphans.end());
  for (const int view : orphans) listener_.ObjectDestroyed(view);
  if (wasMaster && connection == connection_) listener_.MasterSwitched(Master());
  if (connection == connection_) listener_.PlayerLeft(player);
}

void RoomSession::On(const wire::MasterMoved& message) {
  if (!InRoom() || !FindPlayer(message.master)) return;
  master_ = message.master;
  listener_.MasterSwitched(Master());
}

// --- in the room ---

void RoomSession::On(const wire::PropertiesWritten& message) {
  if (!InRoom()) return;
  Properties applied;
  for (const auto& [key, value] : message.changes) {
    // Counts own writes that are still on their way. After two writes to one key the count is 2:
    // the first confirmation lowers it to 1 and is skipped, the second reaches 0 and is applied.
    // Writes by others are skipped meanwhile.
    const auto own = unconfirmed_.find({message.target, key});
    if (own != unconfirmed_.end()) {
      // Apply only the last confirmation, so that newer local changes aren't undone.
      if (message.writer != local_->actorNumber || --own->second > 0) continue;
      unconfirmed_.erase(own);
    }
    applied.Set(key, value);
  }
  if (Properties* table = TableOf(message.target)) Merge(*table, applied);
}

wire::PlayerFinder RoomSession::Finder() const {
  return [this](int number) { return FindPlayer(number); };
}

void RoomSession::On(const wire::Called& message) {
  if (!InRoom()) return;
  listener_.Called(message.call.view, message.call.name, wire::Unpack(message.call.arguments, Finder()),
                   FindPlayer(message.sender), message.byController);
}

void RoomSession::On(const wire::EventRaised& message) {
  if (!InRoom()) return;
  listener_.EventRaised(message.event.code, wire::Unpack(message.event.data, Finder()), message.byMaster);
}

void RoomSession::On(const wire::ObjectMade& message) {
  const wire::MakeObject& object = message.object;
  if (!InRoom() || object.view < Limits::kViewsPerPlayer || objects_.contains(object.view)) return;
  // Owner 0 means the room. Players' numbers start at 1, so PlayerLeft never removes these
  // objects.
  const int owner = object.forRoom ? 0 : message.maker;
  objects_[object.view] = owner;
  listener_.ObjectMade({object.view, owner, object.path, object.position, object.rotation,
                        wire::Unpack(object.data, Finder())});
}

void RoomSession::On(const wire::ObjectDestroyed& message) {
  if (!InRoom()) return;
  objects_.erase(message.view);
  listener_.ObjectDestroyed(message.view);
}

void RoomSession::On(const wire::Streamed& message) {
  if (InRoom()) listener_.Streamed(message.stream.view, wire::Unpack(message.stream.values, Finder()));
}

void RoomSession::On(const wire::LevelLoaded& message) {
  if (state_ == State::InRoom) listener_.LevelLoaded(message.scene);  // not while leaving
}
