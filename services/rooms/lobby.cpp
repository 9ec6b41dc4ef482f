#include "services/rooms/lobby.h"

void Lobby::Enter(ServerClient& client) {
  for (const auto& [name, room] : rooms_) post_.Send(client, wire::RoomListed{room->Listed()});
  post_.Send(client, wire::LobbyEntered{});
  client.waitsSince = clock_.RealSeconds();
  waiting_.push_back(&client);
}

void Lobby::Remove(ServerClient& client) {
  std::erase(waiting_, &client);
  if (client.room) TakeOutOfRoom(client);
}

void Lobby::Create(ServerClient& client, wire::CreateRoom& request) {
  if (request.name.empty() || rooms_.contains(request.name) || !ServerRoom::IsPossible(request.options)) {
    return post_.Send(client, wire::LobbyEntered{});
  }
  auto& room = rooms_[request.name];
  room =
      std::make_unique<ServerRoom>(*this, clock_, post_, limits_, request.name, std::move(request.options));
  TakeIntoRoom(client, *room, door_.nameOf(client.account, request.nickname), request.player, true);
}

void Lobby::Join(ServerClient& client, wire::JoinRoom& request) {
  const auto room = rooms_.find(request.name);
  std::string nickname = door_.nameOf(client.account, request.nickname);
  if (room == rooms_.end() || !MayJoin(client, *room->second, nickname))
    return post_.Send(client, wire::LobbyEntered{});
  TakeIntoRoom(client, *room->second, std::move(nickname), request.player, false);
}

bool Lobby::MayJoin(const ServerClient& client, const ServerRoom& room, const std::string& nickname) const {
  return room.HasSeat() && !room.HasNamesake(nickname) &&
         (room.Maker() == client.account || door_.letsIn(client.account, room.Maker(), room.Table()));
}

void Lobby::Leave(ServerClient& client) {
  TakeOutOfRoom(client);
  post_.Send(client, wire::RoomLeft{});
  Enter(client);
}

void Lobby::ShowRoom(const ServerRoom& room) {
  if (!waiting_.empty()) changed_.insert(room.Name());
}

// However often a room changes, those who wait hear of it now and then.
void Lobby::Tick(double now) {
  if (changed_.empty() || now - toldAt_ < limits_.betweenLists) return;
  toldAt_ = now;
  for (const std::string& name : std::exchange(changed_, {})) {
    const auto room = rooms_.find(name);
    if (room == rooms_.end()) {
      Tell(wire::RoomUnlisted{name});
    } else {
      Tell(wire::RoomListed{room->second->Listed()});
    }
  }
}

void Lobby::TakeIntoRoom(ServerClient& client, ServerRoom& room, std::string nickname, Properties& table,
                         bool created) {
  std::erase(waiting_, &client);
  client.nickname = std::move(nickname);
  client.table.Clear();
  Merge(client.table, table);
  room.Enter(client, created);
  ShowRoom(room);
}

void Lobby::TakeOutOfRoom(ServerClient& client) {
  ServerRoom& room = *client.room;
  room.Leave(client);
  ShowRoom(room);
  if (room.Empty()) rooms_.erase(rooms_.find(room.Name()));
}

void Lobby::Tell(const wire::FromService& message) {
  std::vector<LinkId> links;
  for (const ServerClient* client : waiting_) links.push_back(client->link);
  post_.Send(links, wire::Write(message));
}
