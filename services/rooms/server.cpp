/*
 * Keeps a record of each open link and turns the host's events into calls on lobbies and rooms. A
 * received message goes through Take, which charges it to the client's allowances and reads it; a
 * first hello goes to Greet, which signs the client in and puts it in a lobby, and other messages
 * go to Handle. Take returns a Cause if the link must close, and only then does Received call
 * Drop, so a client isn't erased while its own message is being handled. Tick looks for silent
 * clients, reports stays and updates the lobbies.
 */
#include "services/rooms/server.h"

#include "engine/base/text.h"
#include "services/quiet_log.h"
#include "services/rooms/lobby.h"

namespace {

bool IsMove(const wire::FromPlayer& message) {
  return std::holds_alternative<wire::CreateRoom>(message) ||
         std::holds_alternative<wire::JoinRoom>(message) || std::holds_alternative<wire::LeaveRoom>(message);
}

}

struct RoomServer::State {
  using LobbyKey = std::pair<std::string, std::string>;  // application, version

  State(const Clock& clock, TicketCheck check, ServerLinks& links, const Limits& limits)
      : clock(clock), check(std::move(check)), links(links), post(links), limits(limits) {}

  // Handles a message. Returns a cause if the link must be closed.
  std::optional<Cause> Take(ServerClient& client, std::span<const std::byte> message);
  std::optional<Cause> Unreadable(ServerClient& client);
  std::optional<Cause> Greet(ServerClient& client, std::span<const std::byte> message);
  bool Handle(ServerClient& client, wire::FromPlayer& content,
              std::span<const std::byte> message);  // false: not allowed
  std::optional<Cause> WhyTooQuiet(const ServerClient& client, double now) const;

  void NoteStay(ServerClient& client, bool inRoom) const;
  void DropOldLink(const std::string& account);
  void Forget(ServerClient& client);
  void Drop(ServerClient& client, Cause cause);

  const Clock& clock;
  const TicketCheck check;
  ServerLinks& links;
  ServerPost post;
  const Limits limits;
  std::unordered_map<LinkId, ServerClient> clients;
  RateLimit lists{limits.listBytesPerAddress, 10};
  std::map<LobbyKey, std::unique_ptr<Lobby>> lobbies;
  double lookedAt = 0;  // when silent clients were last dropped
  QuietLog log;         // one for all clients, because anyone can open many links
  StayWatch watch = [](auto...) {};
  RoomAccess access;
};

RoomServer::RoomServer(const Clock& clock, TicketCheck check, ServerLinks& links, const Limits& limits)
    : state_(std::make_unique<State>(clock, std::move(check), links, limits)) {}
RoomServer::~RoomServer() = default;

void RoomServer::Tell(StayWatch watch) {
  state_->watch = std::move(watch);
}

void RoomServer::SetAccess(RoomAccess access) {
  state_->access = std::move(access);
}

void RoomServer::Opened(LinkId link, std::string address) {
  state_->clients.try_emplace(link, link, std::move(address), state_->clock.RealSeconds(), state_->limits);
}

void RoomServer::Received(LinkId link, std::span<const std::byte> message) {
  const auto found = state_->clients.find(link);
  if (found == state_->clients.end()) return;
  ServerClient& client = found->second;
  if (const auto cause = state_->Take(client, message)) state_->Drop(client, *cause);
}

void RoomServer::Closed(LinkId link) {
  const auto found = state_->clients.find(link);
  if (found != state_->clients.end()) state_->Forget(found->second);
}

bool RoomServer::Knows(LinkId link) const {
  const auto found = state_->clients.find(link);
  return found != state_->clients.end() && found->second.lobby;
}

// Waiting in the lobby counts from entering it, however busy the client is. A room counts only
// once it has been quiet for longer than untilIdle, but then from its last life: with untilIdle 60
// and LivedAt 100, the answer is empty at 160 and 100 at 161.
std::optional<double> RoomServer::WaitsSince(LinkId link) const {
  if (!Knows(link)) return {};
  const ServerClient& client = state_->clients.at(link);
  if (!client.room) return client.waitsSince;
  const double since = client.room->LivedAt();
  const bool isIdle = state_->clock.RealSeconds() - since > state_->limits.untilIdle;
  return isIdle ? std::optional(since) : std::nullopt;
}

void RoomServer::Tick() {
  constexpr double kBetweenLooks = 0.05;  // seconds
  const double now = state_->clock.RealSeconds();
  if (now - state_->lookedAt < kBetweenLooks) return;
  state_->lookedAt = now;

  // Drop erases from `clients`, which would break the loop over it, so the clients to drop are
  // collected first.
  std::vector<std::pair<ServerClient*, Cause>> quiet;
  for (auto& [link, client] : state_->clients) {
    if (std::exchange(client.heard, false)) client.heardAt = now;
    if (client.room) client.room->Tick(now);
    // Compares with the last report, wherever the room was changed. A client that leaves a room
    // and enters another between two looks causes no report.
    state_->NoteStay(client, client.room);
    if (const auto cause = state_->WhyTooQuiet(client, now)) quiet.emplace_back(&client, *cause);
  }
  for (const auto& [client, cause] : quiet) state_->Drop(*client, cause);
  for (const auto& [key, lobby] : state_->lobbies) lobby->Tick(now);
}

std::optional<Cause> RoomServer::State::Take(ServerClient& client, std::span<const std::byte> message) {
  const auto size = static_cast<double>(message.size());
  const bool isStream = wire::IsStream(message);
  // The allowances are charged in turn, and what an earlier one gave isn't returned if a later one
  // refuses. Streams aren't charged to `calls`. At 50 calls per second, that allowance lets 100
  // pass at once, and the next closes the link unless time has refilled it.
  if (!client.messages.Take(1, clock) || !client.bytes.Take(size, clock) ||
      (!isStream && !client.calls.Take(1, clock))) {
    // Streams may have gaps. After any other gap, the players' games would differ.
    if (isStream) return {};
    return Cause::TooMuch;
  }

  // The hello is taken before ReadFromPlayer, so that Greet can compare formats first and answer
  // OtherVersion instead of counting an unreadable message.
  if (!client.lobby && wire::IsHello(message)) return Greet(client, message);
  auto content = wire::ReadFromPlayer(message);
  if (!content) return Unreadable(client);
  // Set only after a successful read: unreadable messages don't keep a silent client's link open.
  client.heard = true;
  if (IsMove(*content) && !client.moves.Take(1, clock)) return Cause::TooMuch;
  if (!Handle(client, *content, message)) {
    log.Warning(clock.RealSeconds(), [&] {
      return Format("Rooms: client {0} has sent message {1}, which isn't allowed now.", client.link,
                    content->index());
    });
  }
  return {};
}

std::optional<Cause> RoomServer::State::Unreadable(ServerClient& client) {
  log.Warning(clock.RealSeconds(),
              [&] { return Format("Rooms: client {0} has sent an invalid message.", client.link); });
  // With a limit of 3, two unreadable messages are tolerated and the third closes the link.
  if (++client.unreadable < limits.unreadableMessages) return {};
  return Cause::Unreadable;
}

std::optional<Cause> RoomServer::State::Greet(ServerClient& client, std::span<const std::byte> message) {
  const auto format = wire::FormatOf(message);
  if (format && *format != wire::kFormat) return Cause::OtherVersion;
  const auto content = wire::ReadFromPlayer(message);
  if (!format || !content) return Unreadable(client);
  const auto& hello = std::get<wire::Hello>(*content);
  // The check comes last because it uses up the ticket: a hello that fails an earlier test leaves
  // it unspent.
  if (hello.region == Region::none || !check(hello.application, hello.username, hello.token)) {
    return Cause::TicketRefused;
  }
  // Comes after the check, so a refused hello can't end the account's present link, and before the
  // lobby lookup, because dropping the old client may erase that very lobby. The new client can't
  // match itself, since its lobby is still null.
  DropOldLink(hello.username);
  client.heard = true;
  client.account = hello.username;
  // One service handles all regions, so their players can meet.
  auto& lobby = lobbies[{hello.application, hello.version}];
  if (!lobby) lobby = std::make_unique<Lobby>(clock, post, limits, access, lists);
  client.lobby = lobby.get();
  post.Send(client, wire::Welcome{});
  lobby->Enter(client);
  return {};
}

// Players who have lost their connection may return before the service notices: close their old link.
void RoomServer::State::DropOldLink(const std::string& account) {
  const auto old = std::find_if(clients.begin(), clients.end(), [&](const auto& entry) {
    return entry.second.lobby && entry.second.account == account;
  });
  if (old != clients.end()) Drop(old->second, Cause::LinkLost);
}

bool RoomServer::State::Handle(ServerClient& client, wire::FromPlayer& content,
                               std::span<const std::byte> message) {
  // Pings are answered before NoteLife, so a client that only pings doesn't count as life in its
  // room. They also work before the hello.
  if (const auto* ping = std::get_if<wire::Ping>(&content)) {
    post.Send(client, wire::Pong{ping->number, clock.RealSeconds()});
    return true;
  }
  if (!client.lobby) return false;
  if (client.room) client.room->NoteLife();
  return std::visit(
      [&]<class M>(M& request) {
        if constexpr (std::same_as<M, wire::CreateRoom>) {
          return client.IsInLobby() && (client.lobby->Create(client, request), true);
        } else if constexpr (std::same_as<M, wire::JoinRoom>) {
          return client.IsInLobby() && (client.lobby->Join(client, request), true);
        } else if constexpr (std::same_as<M, wire::LeaveRoom>) {
          if (client.room) client.lobby->Leave(client);
          return true;  // the client may cancel a Join before it learns that it was refused
        } else if constexpr (std::same_as<M, wire::Hello> || std::same_as<M, wire::Ping>) {
          return false;  // a second hello; pings are answered above
        } else if constexpr (std::same_as<M, wire::Stream>) {
          return client.room && client.room->PassOn(client, request.view, message);
        } else {
          return client.room && client.room->On(client, request);
        }
      },
      content);
}

std::optional<Cause> RoomServer::State::WhyTooQuiet(const ServerClient& client, double now) const {
  // This deadline counts from the opening, so pings can't extend the time for signing in.
  if (!client.lobby && now - client.openedAt > limits.untilHello) return Cause::Silent;
  if (now - client.heardAt > limits.untilSilent) return Cause::Silent;
  return {};
}

void RoomServer::State::NoteStay(ServerClient& client, bool inRoom) const {
  if (std::exchange(client.isKnownInRoom, inRoom) != inRoom) watch(client.account, inRoom);
}

void RoomServer::State::Forget(ServerClient& client) {
  // Reports the stay while the account can still be read. The client must leave its lobby before
  // the lobby is tested for emptiness, and be erased last, since `client` refers to the erased
  // element.
  NoteStay(client, false);
  if (Lobby* lobby = client.lobby) {
    lobby->Remove(client);
    if (lobby->Empty())
      std::erase_if(lobbies, [&](const auto& entry) { return entry.second.get() == lobby; });
  }
  clients.erase(client.link);
}

void RoomServer::State::Drop(ServerClient& client, Cause cause) {
  // Forget destroys the client, so its link is copied first. If Close leads to a call of Closed,
  // that finds no client and does nothing.
  const LinkId link = client.link;
  Forget(client);
  links.Close(link, cause);
}
