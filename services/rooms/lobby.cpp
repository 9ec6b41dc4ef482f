/*
 * Moves clients between the lobby and the rooms, and keeps those in the lobby informed about the
 * rooms. waiting_ holds the clients outside rooms: entering a room takes them off it, and leaving
 * puts them back through Enter. They get a full list, and updates that Tick draws from changed_. A
 * request to create or join that can't be met is answered with LobbyEntered.
 */
#include "services/rooms/lobby.h"

void Lobby::Enter(ServerClient& client) {
  client.waitsSince = clock_.RealSeconds();
  client.awaitsList = true;
  waiting_.push_back(&client);
  ShowRooms(client);
}

// Limits how much list data an address can request: otherwise, a client that keeps joining and leaving could
// use up the server's bandwidth. Beyond the limit, the client waits for its list and can't join any room.
void Lobby::ShowRooms(ServerClient& client) {
  const double now = clock_.RealSeconds();
  // Checks only that something is left, not that the list fits. awaitsList stays true here, so
  // Tick tries again.
  if (!lists_.HasLeft(client.address, now)) return;
  int bytes = 0;
  for (const auto& [name, room] : rooms_) {
    const wire::Bytes listed = wire::Write(wire::RoomListed{room->Listed()});
    post_.Send({&client.link, 1}, listed);
    bytes += static_cast<int>(listed.size());
  }
  post_.Send(client, wire::LobbyEntered{});
  lists_.Charge(client.address, now, bytes);
  client.awaitsList = false;
}

void Lobby::Remove(ServerClient& client) {
  std::erase(waiting_, &client);
  if (client.room) TakeOutOfRoom(client);
}

void Lobby::Create(ServerClient& client, wire::CreateRoom& request) {
  if (rooms_.contains(request.name)) {  // players who create the same room at the same time meet in it
    wire::JoinRoom join{request.name, request.nickname, std::move(request.player)};
    return Join(client, join);
  }
  if (request.name.empty() || !ServerRoom::IsPossible(request.options)) {
    return post_.Send(client, wire::LobbyEntered{});
  }
  auto& room = rooms_[request.name];
  room =
      std::make_unique<ServerRoom>(*this, clock_, post_, limits_, request.name, std::move(request.options));
  TakeIntoRoom(client, *room, access_.nameOf(client.account, request.nickname), request.player, true);
}

void Lobby::Join(ServerClient& client, wire::JoinRoom& request) {
  const auto room = rooms_.find(request.name);
  std::string nickname = access_.nameOf(client.account, request.nickname);
  if (room == rooms_.end() || !MayJoin(client, *room->second, nickname))
    return post_.Send(client, wire::LobbyEntered{});
  TakeIntoRoom(client, *room->second, std::move(nickname), request.player, false);
}

bool Lobby::MayJoin(const ServerClient& client, const ServerRoom& room, const std::string& nickname) const {
  // Even the maker needs a free seat and an unused nickname; only letsIn is skipped for the
  // maker's account.
  return room.HasSeat() && !room.HasNamesake(nickname) &&
         (room.Maker() == client.account || access_.letsIn(client.account, room.Maker(), room.Table()));
}

void Lobby::Leave(ServerClient& client) {
  // The order matters: a room that is now empty is gone before Enter lists the rooms, and the
  // client gets RoomLeft before that list.
  TakeOutOfRoom(client);
  post_.Send(client, wire::RoomLeft{});
  Enter(client);
}

void Lobby::ShowRoom(const ServerRoom& room) {
  // With nobody waiting, changes needn't be kept: whoever enters later gets the full list.
  if (!waiting_.empty()) changed_.insert(room.Name());
}

// However often rooms change, sends updates only now and then. Each changed room gets its turn before any is
// repeated.
void Lobby::Tick(double now) {
  for (ServerClient* client : waiting_) {
    if (client->awaitsList) ShowRooms(*client);
  }
  if (now - toldAt_ < limits_.betweenLists) return;
  if (telling_.empty()) telling_.swap(changed_);
  if (telling_.empty()) return;
  toldAt_ = now;
  // The size is checked before each message, so the last one may exceed it: at 200 bytes per room
  // and the default of 16384, 82 rooms are told.
  for (std::size_t told = 0; told < limits_.changesAtOnce && !telling_.empty();) {
    const std::string name = telling_.extract(telling_.begin()).value();
    const auto room = rooms_.find(name);
    told += room == rooms_.end() ? Tell(wire::RoomUnlisted{name})
                                 : Tell(wire::RoomListed{room->second->Listed()});
  }
}

void Lobby::TakeIntoRoom(ServerClient& client, ServerRoom& room, std::string nickname, Properties& table,
                         bool created) {
  std::erase(waiting_, &client);
  client.nickname = std::move(nickname);
  client.table.Clear();
  Merge(client.table, table);
  // Charged to the same allowance as the lists, so repeated joining uses it up, too. The nickname
  // and table must be set before Enter, which receives them only through the client.
  lists_.Charge(client.address, clock_.RealSeconds(), static_cast<int>(room.Enter(client, created)));
  ShowRoom(room);
}

void Lobby::TakeOutOfRoom(ServerClient& client) {
  ServerRoom& room = *client.room;
  room.Leave(client);
  // This keeps only the name, so Tick reports a room that is erased below as unlisted.
  ShowRoom(room);
  if (room.Empty()) rooms_.erase(rooms_.find(room.Name()));
}

std::size_t Lobby::Tell(const wire::FromService& message) {
  std::vector<LinkId> links;
  for (const ServerClient* client : waiting_) links.push_back(client->link);
  const wire::Bytes bytes = wire::Write(message);
  post_.Send(links, bytes);
  return bytes.size();
}
