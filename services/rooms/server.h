// The realtime room service: lobbies, rooms and the state that their players share. It uses no sockets or
// threads, and doesn't interpret properties. Its host provides the links and the clock.
#pragma once

#include "services/rooms/link.h"
#include "services/rooms/value.h"

// Uses up a ticket: returns true once, if it was issued to this player.
using TicketCheck =
    std::function<bool(std::string_view applicationId, std::string_view username, std::string_view token)>;

// Called when a player enters or leaves a room.
using StayWatch = std::function<void(const std::string& account, bool inRoom)>;

// Answers the rooms' questions about accounts. All players wait for these functions, so they must never
// block.
struct RoomAccess {
  // Returns the name that the player has in rooms. `said` is the name sent by their game.
  std::function<std::string(const std::string& account, const std::string& said)> nameOf =
      [](const auto&, const auto& said) { return said; };
  // Returns whether a player may join a room with these properties that `maker` created.
  std::function<bool(const std::string& account, const std::string& maker, const Properties& room)> letsIn =
      [](auto&&...) { return true; };
};

class RoomServer {
 public:
  RoomServer(const Clock& clock, TicketCheck check, ServerLinks& links, const Limits& limits = {});
  ~RoomServer();
  void Tell(StayWatch watch);         // called when a player enters or leaves a room
  void SetAccess(RoomAccess access);  // asked for names, and whether players may join

  void Opened(LinkId link, std::string address = {});  // the client's IP address
  // Checks and handles a message, and sends the messages that follow from it.
  void Received(LinkId link, std::span<const std::byte> message);
  void Closed(LinkId link);
  bool Knows(LinkId link) const;                        // whether it has signed in
  std::optional<double> WaitsSince(LinkId link) const;  // when it became idle; empty while it is active
  void Tick();  // drops silent clients and updates lobbies; call it after handling all messages

 private:
  struct State;
  std::unique_ptr<State> state_;
};
