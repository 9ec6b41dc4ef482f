// The room service's record of a client.
#pragma once

#include "services/rooms/messages.h"
#include "services/rooms/server.h"

class Lobby;
class ServerRoom;

// Limits a rate per second. Bursts may use twice as much.
class Allowance {
 public:
  Allowance(double perSecond, double now) : perSecond_(perSecond), left_(2 * perSecond), countedAt_(now) {}
  bool Take(double amount, const Clock& clock) {
    if (left_ < amount) Refill(clock.RealSeconds());  // only if needed, because reading the clock is slow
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
  bool heard = false;  // since the last check for silent clients
  Allowance messages, bytes, calls, objects, moves;
  int unreadable = 0;

  std::string account;
  Lobby* lobby = nullptr;  // null until its hello is accepted
  double waitsSince = 0;   // when it entered the lobby
  bool awaitsList = false;
  ServerRoom* room = nullptr;
  bool IsInLobby() const { return !room && !awaitsList; }
  bool isKnownInRoom = false;  // as last reported to the StayWatch

  // Valid during one stay in a room.
  int number = 0;
  std::string nickname;
  Properties table;
  int lastView = 0;
  std::vector<std::uint64_t> keptEvents;  // deleted when the player leaves
};

// Sends messages for rooms and lobbies.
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
