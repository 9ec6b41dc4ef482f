// One player as the room service knows him.
#pragma once

#include "services/rooms/messages.h"
#include "services/rooms/server.h"

class Lobby;
class ServerRoom;

// So much a second, and twice that in a burst.
class Allowance {
 public:
  Allowance(double perSecond, double now) : perSecond_(perSecond), left_(2 * perSecond), countedAt_(now) {}
  bool Take(double amount, const Clock& clock) {
    if (left_ < amount) Refill(clock.RealSeconds());  // only then, since the clock costs as much as a message
    if (left_ < amount) return false;
    left_ -= amount;
    return true;
  }

 private:
  void Refill(double now) {
    left_ = std::min(2 * perSecond_, left_ + (now - countedAt_) * perSecond_);
    countedAt_ = now;
  }
  double perSecond_, left_, countedAt_;
};

struct ServerClient {
  ServerClient(LinkId link, std::string address, double now, const Limits& limits)
      : link(link),
        address(std::move(address)),
        openedAt(now),
        heardAt(now),
        messages(limits.messagesPerSecond, now),
        bytes(limits.bytesPerSecond, now),
        calls(limits.callsPerSecond, now),
        objects(limits.objectsPerSecond, now),
        moves(limits.movesPerSecond, now) {}

  const LinkId link;
  const std::string address;
  const double openedAt;
  double heardAt;
  bool heard = false;  // since the last look at who is silent
  Allowance messages, bytes, calls, objects, moves;
  int unreadable = 0;

  std::string account;
  Lobby* lobby = nullptr;  // from the accepted hello on
  double waitsSince = 0;   // in the lobby
  bool awaitsList = false;
  ServerRoom* room = nullptr;
  bool IsInLobby() const { return !room && !awaitsList; }
  bool isKnownInRoom = false;  // to the one who hears of stays

  // For the stay in one room.
  int number = 0;
  std::string nickname;
  Properties table;
  int lastView = 0;
  std::vector<std::uint64_t> keptEvents;  // that go with him
};

// What rooms and lobbies send through.
class ServerPost {
 public:
  explicit ServerPost(ServerLinks& links) : links_(links) {}
  void Send(const ServerClient& to, const wire::FromService& message) {
    Send({&to.link, 1}, wire::Write(message));
  }
  void Send(std::span<const LinkId> to, std::span<const std::byte> message,
            Delivery delivery = Delivery::Reliable) {
    if (!to.empty()) links_.Send(to, delivery, message);
  }

 private:
  ServerLinks& links_;
};
