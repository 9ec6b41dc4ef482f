// The realtime room service: lobbies, rooms and what the players in them share. It knows no socket, no thread
// and no property by name; whoever hosts it brings the links and the clock.
#pragma once

#include "services/rooms/link.h"
#include "services/rooms/value.h"

// Takes a ticket: true once for the right player.
using TicketCheck =
    std::function<bool(std::string_view applicationId, std::string_view username, std::string_view token)>;

// Hears who is in a room from now on, and who no longer is.
using StayWatch = std::function<void(const std::string& account, bool inRoom)>;

// What the rooms don't know of accounts. All who play wait for the answers, so these wait for nobody.
struct RoomDoor {
  // The name under which he plays, whatever his game says.
  std::function<std::string(const std::string& account, const std::string& said)> nameOf =
      [](const auto&, const auto& said) { return said; };
  // Whether he may join a room with this table, which another account has made.
  std::function<bool(const std::string& account, const std::string& maker, const Properties& room)> letsIn =
      [](auto&&...) { return true; };
};

class RoomServer {
 public:
  RoomServer(const Clock& clock, TicketCheck check, ServerLinks& links, const Limits& limits = {});
  ~RoomServer();
  void Tell(StayWatch watch);
  void Ask(RoomDoor door);

  void Opened(LinkId link, std::string address = {});  // of the player's machine
  void Received(LinkId link,
                std::span<const std::byte> message);  // checks it, changes the state, sends what follows
  void Closed(LinkId link);
  bool Knows(LinkId link) const;                        // who is behind it
  std::optional<double> WaitsSince(LinkId link) const;  // in a lobby, or where nothing happens
  void Tick();  // drops silent clients, tells lobbies; call it after all that has arrived

 private:
  struct State;
  std::unique_ptr<State> state_;
};
