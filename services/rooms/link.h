// The links that carry messages between a client and the room service. They only transfer bytes.
#pragma once

#include "engine/base/clock.h"
#include "services/rooms/limits.h"

enum class Delivery : std::uint8_t { Reliable, Newest };  // Newest: lost or late messages are skipped
using LinkId = std::uint32_t;                             // unique per connection, never reused

// Why a link was closed. Players see this number; 0 is reserved for the backend.
enum class Cause : std::uint8_t {
  NoAnswer = 1,
  LinkLost,
  ServiceEnded,
  OtherVersion,
  TicketRefused,
  Unreadable,  // too many invalid messages
  TooMuch,     // more messages than the limits allow
  Silent,      // no messages from the game
  NotTaking,   // the client receives its messages too slowly
  Left,        // closed by the client
  Crowded,     // idle for a long time when connections ran short
};

// The service's access to its links, provided by the transport.
class ServerLinks {
 public:
  virtual ~ServerLinks() = default;
  virtual void Send(std::span<const LinkId> to, Delivery delivery, std::span<const std::byte> message) = 0;
  virtual void Close(LinkId link, Cause cause) = 0;  // without calling RoomServer::Closed
};

// The client's end of a link. It opens when constructed and closes when destroyed.
class ClientLink {
 public:
  enum class State { Opening, Open, Closed };
  struct Arrived {
    std::vector<std::byte> message;
    double time = 0;  // of arrival, on the clock that was passed to the link
  };

  virtual ~ClientLink() = default;
  virtual State GetState() const = 0;
  virtual Cause ClosedFor() const = 0;
  virtual void Send(Delivery delivery, std::span<const std::byte> message) = 0;
  virtual void Flush(double seconds) = 0;     // waits until everything is sent, at most this long
  virtual int RoundTrip() const = 0;          // ms, at least 1
  virtual std::optional<Arrived> Next() = 0;  // also returns what arrived before the link closed
};
using LinkOpener = std::function<std::unique_ptr<ClientLink>()>;
