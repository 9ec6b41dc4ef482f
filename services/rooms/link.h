// How messages travel between a player and the room service. Transports only move bytes.
#pragma once

#include "engine/base/clock.h"
#include "services/rooms/limits.h"

enum class Delivery : std::uint8_t { Reliable, Newest };  // complete and in order; or late ones dropped
using LinkId = std::uint32_t;                             // one per connection, never used again

// Why a link ended. Players see the number; 0 is left to the backend.
enum class Cause : std::uint8_t {
  NoAnswer = 1,
  LinkLost,
  ServiceEnded,
  OtherVersion,
  TicketRefused,
  Unreadable,  // too many messages that make no sense
  TooMuch,     // more messages than anyone needs
  Silent,      // nothing heard of the game
  NotTaking,   // its messages pile up
  Left,        // the player's own wish
  MakesRoom,   // he has waited longest, and others want to come
};

// What a transport offers the service.
class ServerLinks {
 public:
  virtual ~ServerLinks() = default;
  virtual void Send(std::span<const LinkId> to, Delivery delivery, std::span<const std::byte> message) = 0;
  virtual void Close(LinkId link, Cause cause) = 0;  // the service hears no more of it
};

// A player's end. It opens by being made and closes by being destroyed.
class ClientLink {
 public:
  enum class State { Opening, Open, Closed };
  struct Arrived {
    std::vector<std::byte> message;
    double time = 0;  // when it came in, on the clock that the link was given
  };

  virtual ~ClientLink() = default;
  virtual State GetState() const = 0;
  virtual Cause ClosedFor() const = 0;
  virtual void Send(Delivery delivery, std::span<const std::byte> message) = 0;
  virtual void Flush(double seconds) = 0;     // returns once everything is on the wire, or after this time
  virtual int RoundTrip() const = 0;          // ms, at least 1
  virtual std::optional<Arrived> Next() = 0;  // also what came before the link closed
};
using LinkOpener = std::function<std::unique_ptr<ClientLink>()>;
