/*
 * Decides which player requests take effect in a room, records the outcome and forwards it to the
 * players. Rights depend on master_, formerMaster_ and the owner of each object, where 0 stands
 * for the master. Messages for latecomers go into kept_ under rising places. Objects and players
 * remember their places, so that Forget can drop those messages along with them. Enter replays
 * what is kept, and Leave removes what belonged to the player. Check HasSeat before Enter, because
 * the player limit and the fixed buffer in TellOthers depend on it.
 */
#include "services/rooms/room.h"

#include "services/rooms/lobby.h"

namespace {

constexpr std::size_t kBookkeeping = 100;  // bytes of overhead per kept message

bool FitsTable(const Properties& table) {
  return table.Size() <= Limits::kKeys && wire::SizeOf(table) <= Limits::kTableBytes;
}

// The properties that the lobby shows.
Properties Shown(const Properties& table, const std::vector<std::string>& keys) {
  Properties shown;
  for (const std::string& key : keys) {
    if (const Value* value = table.Find(key)) shown.Set(key, *value);
  }
  return shown;
}
bool FitsList(const Properties& table, const std::vector<std::string>& keys) {
  return wire::SizeOf(Shown(table, keys)) <= Limits::kListedBytes;
}

// Whether the changes only replace existing integers, so that the table doesn't grow.
bool OnlyCounts(const Properties& table, const Properties& changes) {
  return std::all_of(changes.begin(), changes.end(), [&](const auto& change) {
    const Value* standing = table.Find(change.first);
    return standing && std::holds_alternative<std::int32_t>(*standing) &&
           std::holds_alternative<std::int32_t>(change.second);
  });
}

// The current values of these keys. Missing ones are empty, which removes them from the recipient's table.
Properties Standing(const Properties* table, const Properties& keys) {
  Properties standing;
  // Without a table, every key comes back empty.
  for (const auto& [key, value] : keys) standing.Set(key, table ? table->Get(key) : Value());
  return standing;
}

}

ServerRoom::ServerRoom(Lobby& lobby, const Clock& clock, ServerPost& post, const Limits& limits,
                       std::string name, RoomOptions options)
    : lobby_(lobby),
      clock_(clock),
      post_(post),
      limits_(limits),
      name_(std::move(name)),
      maximum_(options.maximum),
      lobbyKeys_(std::move(options.lobbyKeys)),
      madeAt_(clock.RealSeconds()) {
  Merge(table_, options.properties);
}

bool ServerRoom::IsPossible(const RoomOptions& options) {
  return options.maximum >= 1 && options.maximum <= Limits::kPlayersAtOnce &&
         FitsList(options.properties, options.lobbyKeys);
}

RoomInfo ServerRoom::Listed() const {
  return {name_, static_cast<int>(players_.size()), maximum_, Shown(table_, lobbyKeys_)};
}

bool ServerRoom::HasSeat() const {
  // Numbers aren't reused, so lastNumber_ counts everyone who has ever entered. Once it reaches
  // the limit, the room takes nobody else, even with free seats.
  return std::ssize(players_) < maximum_ && lastNumber_ < Limits::kPlayersEver;
}

bool ServerRoom::HasNamesake(std::string_view nickname) const {
  return std::any_of(players_.begin(), players_.end(),
                     [&](const ServerClient* player) { return player->nickname == nickname; });
}

std::size_t ServerRoom::Enter(ServerClient& client, bool created) {
  client.room = this;
  client.number = ++lastNumber_;
  // View ids are divided into blocks by player number. With n views per player, player 3 starts at
  // 3n and may use 3n + 1 to 4n - 1.
  client.lastView = client.number * Limits::kViewsPerPlayer;
  if (created) master_ = client.number, maker_ = client.account;

  // The newcomer isn't in players_ yet, so this lists only the others.
  for (const ServerClient* other : players_) {
    post_.Send(client, wire::PlayerListed{other->number, other->nickname, other->table});
  }
  players_.push_back(&client);
  links_.push_back(client.link);
  // Players in the room get the whole table, unlike the lobby, which gets only the part from
  // Listed.
  const RoomInfo info{name_, static_cast<int>(players_.size()), maximum_, table_};
  post_.Send(client, wire::RoomEntered{created, client.number, client.nickname, master_, madeAt_, info});
  if (!level_.empty()) post_.Send(client, wire::LevelLoaded{level_});
  std::size_t missed = 0;
  // The map is sorted by place, so the messages arrive in their original order: an object is made
  // before the calls on it.
  for (const auto& [place, kept] : kept_) {
    post_.Send({&client.link, 1}, kept.message);
    missed += kept.message.size();
  }
  TellOthers(client, wire::Write(wire::PlayerListed{client.number, client.nickname, client.table}));
  return missed;
}

void ServerRoom::Leave(ServerClient& client) {
  // The player is removed from both lists first, so that Tell below reaches only those who stay.
  std::erase(players_, &client);
  std::erase(links_, client.link);
  std::erase_if(objects_, [&](const auto& entry) {
    // Numbers start at 1, so objects of the room, with owner 0, stay and pass to the next master.
    if (entry.second.owner != client.number) return false;
    Forget(entry.second.kept);
    return true;
  });
  Forget(client.keptEvents);
  // The list is sorted by number, so the role goes to the player who has been here longest.
  // Clearing formerMaster_ ends any grace period from an earlier handover.
  if (master_ == client.number && !players_.empty()) master_ = players_.front()->number, formerMaster_ = 0;
  Tell(wire::PlayerLeft{client.number, master_});

  // Reset last, because the steps above still need the number and the kept events.
  client.room = nullptr;
  client.number = 0;
  client.table.Clear();
  client.keptEvents.clear();
}

bool ServerRoom::On(ServerClient& sender, const wire::WriteProperties& request) {
  ServerClient* player = Find(request.target);
  Properties* table = request.target == 0 ? &table_ : player ? &player->table : nullptr;
  // The change is tried on a copy, so a refused one leaves the table as it was.
  Properties changed = table ? *table : Properties();
  request.adds ? Add(changed, request.changes) : Merge(changed, request.changes);
  const bool isShown = request.target == 0 && ShowsAny(request.changes);
  // The lobby's limit matters only if a listed key changes; otherwise its part of the table stays
  // the same size.
  const bool fits = FitsTable(changed) && (!isShown || FitsList(changed, lobbyKeys_));
  if (!table || !MayWrite(sender, request) || !fits) {
    // The sender has already applied the change to its own copy. The standing values undo it
    // there, and keys of an unknown target come back empty.
    post_.Send(sender,
               wire::PropertiesWritten{sender.number, request.target, Standing(table, request.changes)});
    return false;
  }
  *table = std::move(changed);
  // Sends the resulting values, not the request: if 2 is added to a score of 5, everyone receives
  // 7. The sender gets them too, so all copies end up equal even when several players write at
  // once.
  Tell(wire::PropertiesWritten{sender.number, request.target, Standing(table, request.changes)});
  if (isShown) lobby_.ShowRoom(*this);
  return true;
}

bool ServerRoom::On(ServerClient& sender, const wire::Call& request) {
  const auto owner = OwnerOf(request.view);
  // An object made in the room may just have been destroyed. Then the call is normal, but nobody needs it.
  if (!owner) return request.view >= Limits::kViewsPerPlayer;
  // The call is forwarded even if this is false. The recipients use it to skip operations that are
  // reserved for the controller.
  const bool byController = Controls(sender, *owner, Who::MasterOrFormer);
  wire::Bytes message = wire::Write(wire::Called{sender.number, byController, request});
  TellOthers(sender, message);
  if (!request.kept) return true;
  // If there is no space left, the present players still get the call, and only latecomers miss
  // it.
  const auto place = Keep(std::move(message));
  const auto object = objects_.find(request.view);
  // Destroying the object then forgets its calls too. Scene objects aren't in objects_, so calls
  // on them stay for the life of the room.
  if (place && object != objects_.end()) object->second.kept.push_back(*place);
  return true;
}

bool ServerRoom::On(ServerClient& sender, const wire::RaiseEvent& request) {
  // Owner 0 asks for control of the room itself, which the master has.
  const bool byMaster = Controls(sender, 0, Who::MasterOrFormer);
  wire::Bytes message = wire::Write(wire::EventRaised{sender.number, byMaster, request});
  TellOthers(sender, message);
  const auto place = Keep(std::move(message));
  // Only these events disappear when their sender leaves. The others are kept as long as the room.
  if (place && request.cache == Cache::Sender) sender.keptEvents.push_back(*place);
  return true;
}

bool ServerRoom::On(ServerClient& sender, const wire::MakeObject& request) {
  // Ids must rise within the sender's own block, so the id of a destroyed object can't return, and
  // late messages for it can't reach a new one.
  const bool isOwnId =
      request.view > sender.lastView && request.view / Limits::kViewsPerPlayer == sender.number;
  const bool mayMake = !request.forRoom || sender.number == master_;
  const int owner = request.forRoom ? 0 : sender.number;
  const auto living = std::count_if(objects_.begin(), objects_.end(),
                                    [&](const auto& object) { return object.second.owner == owner; });
  const int most = request.forRoom ? limits_.livingObjects : Limits::kOwnObjects;
  // At the limit of living objects, the || skips Take, so the attempt doesn't use up the sender's
  // allowance.
  const bool isTooMany = living >= most || !sender.objects.Take(1, clock_);
  if (!isOwnId || !mayMake || isTooMany) {
    post_.Send(sender, wire::ObjectDestroyed{request.view});  // removes it from the sender's game
    return false;
  }
  sender.lastView = request.view;
  wire::Bytes message = wire::Write(wire::ObjectMade{sender.number, request});
  TellOthers(sender, message);
  // Counted as 0, because the limits on living objects already bound these messages. A room full
  // of calls can therefore still make objects.
  objects_[request.view] = {owner, {Store(std::move(message), 0)}};
  return true;
}

bool ServerRoom::On(ServerClient& sender, const wire::DestroyObject& request) {
  const auto object = objects_.find(request.view);
  // The former master may still destroy objects of the room for a moment, but a player's object
  // only obeys its owner.
  if (object == objects_.end() || !Controls(sender, object->second.owner, Who::MasterOrFormer)) return false;
  Forget(object->second.kept);
  objects_.erase(object);
  TellOthers(sender, wire::Write(wire::ObjectDestroyed{request.view}));
  return true;
}

bool ServerRoom::On(ServerClient& sender, const wire::HandOver& request) {
  if (sender.number != master_ || !Find(request.player)) return false;
  // Without this, handing the role to oneself would start a grace period and announce a move that
  // didn't happen.
  if (request.player == master_) return true;
  formerMaster_ = std::exchange(master_, request.player);
  masterMovedAt_ = clock_.RealSeconds();
  Tell(wire::MasterMoved{master_});
  return true;
}

bool ServerRoom::On(ServerClient& sender, const wire::LoadLevel& request) {
  if (sender.number != master_ || request.scene.empty()) return false;
  // Remembered for Enter, which sends it to latecomers. The sender isn't told, because it starts
  // the level itself.
  level_ = request.scene;
  TellOthers(sender, wire::Write(wire::LevelLoaded{level_}));
  return true;
}

bool ServerRoom::PassOn(const ServerClient& sender, int view, std::span<const std::byte> stream) {
  const auto owner = OwnerOf(view);
  // Only the current master counts here. If the former one did too, two players could stream the
  // same object at once.
  if (!owner || !Controls(sender, *owner, Who::Master)) return false;
  TellOthers(sender, stream, Delivery::Newest);
  return true;
}

ServerClient* ServerRoom::Find(int number) const {
  const auto found = std::find_if(players_.begin(), players_.end(),
                                  [&](const ServerClient* player) { return player->number == number; });
  return found == players_.end() ? nullptr : *found;
}

std::optional<int> ServerRoom::OwnerOf(int view) const {
  // The ids below the first player's block belong to the scene and have no entry in objects_.
  if (view > 0 && view < Limits::kViewsPerPlayer) return 0;  // a scene object
  const auto object = objects_.find(view);
  return object == objects_.end() ? std::nullopt : std::optional(object->second.owner);
}

bool ServerRoom::Controls(const ServerClient& sender, int owner, Who who) const {
  // Not even the master controls another player's object.
  if (owner != 0) return owner == sender.number;
  if (sender.number == master_) return true;
  // The former master's messages still count for a moment, such as a bot's death just before the role moved.
  return who == Who::MasterOrFormer && sender.number == formerMaster_ &&
         clock_.RealSeconds() - masterMovedAt_ < limits_.formerMasterCounts;
}

// The properties shown in the lobby define the match: its mode, map and time. Only the master may change
// them. Of the others, guests may only change existing numbers, such as scores. That leaves enough space in
// the table for what the master still has to add, such as the start of the round.
bool ServerRoom::MayWrite(const ServerClient& sender, const wire::WriteProperties& request) const {
  // A player's table may be written by that player and the current master; the grace period
  // doesn't apply here.
  if (request.target != 0) return request.target == sender.number || sender.number == master_;
  return Controls(sender, 0, Who::MasterOrFormer) ||
         (!ShowsAny(request.changes) && OnlyCounts(table_, request.changes));
}

bool ServerRoom::ShowsAny(const Properties& keys) const {
  return std::any_of(lobbyKeys_.begin(), lobbyKeys_.end(),
                     [&](const std::string& key) { return keys.Contains(key); });
}

void ServerRoom::Forget(const std::vector<Place>& places) {
  for (const Place place : places) {
    // Each place must still be in kept_, since the result of find isn't checked. That holds
    // because a place is noted in at most one list, which is dropped after this call.
    const auto kept = kept_.find(place);
    keptBytes_ -= kept->second.counted;
    kept_.erase(kept);
  }
}

std::optional<ServerRoom::Place> ServerRoom::Keep(wire::Bytes message) {
  // The overhead makes small messages count as well: one of 20 bytes takes 120 from the limit.
  const std::size_t counted = message.size() + kBookkeeping;
  if (keptBytes_ + counted > limits_.keptBytes) return {};
  keptBytes_ += counted;
  return Store(std::move(message), counted);
}

ServerRoom::Place ServerRoom::Store(wire::Bytes message, std::size_t counted) {
  message.shrink_to_fit();  // it has spare capacity
  // Places only rise, so the new entry belongs at the end, and the hint saves the search.
  kept_.emplace_hint(kept_.end(), nextPlace_, KeptMessage{std::move(message), counted});
  return nextPlace_++;
}

void ServerRoom::Tell(const wire::FromService& message) {
  post_.Send(links_, wire::Write(message));
}

void ServerRoom::TellOthers(const ServerClient& sender, std::span<const std::byte> message,
                            Delivery delivery) {
  // Large enough because IsPossible limits the maximum to the same constant. On the stack, so that
  // forwarding a stream needs no allocation for the list.
  std::array<LinkId, Limits::kPlayersAtOnce> others;
  const auto end = std::remove_copy(links_.begin(), links_.end(), others.begin(), sender.link);
  post_.Send({others.begin(), end}, message, delivery);
}
