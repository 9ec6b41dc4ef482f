// All limits of the room service. Both the service and its clients apply them.
#pragma once

struct Limits {
  // Contents of a message. Changing these changes the message format.
  static constexpr std::size_t kMessageBytes = 32 * 1024;
  static constexpr std::size_t kPassedOnBytes = kMessageBytes + 8;  // with the sender's number
  static constexpr std::size_t kStreamBytes = 4 * 1024;
  static constexpr std::size_t kObjectBytes = 2 * 1024;  // data for a new object
  static constexpr std::size_t kTextBytes = 16 * 1024;
  static constexpr std::size_t kNameBytes = 128;  // names and keys
  static constexpr std::size_t kValues = 32;      // in one call, stream or instantiation
  static constexpr std::size_t kKeys = 64;        // in one table
  static constexpr std::size_t kTableBytes = 16 * 1024;
  static constexpr std::size_t kListedBytes = 1024;  // the part of a room's table that the lobby lists

  // Rooms.
  static constexpr int kPlayersAtOnce = 8;
  static constexpr int kPlayersEver = 2000;  // in a room's lifetime: view ids are derived from player numbers
  static constexpr int kViewsPerPlayer = 1'000'000;  // ids below belong to scenes
  static constexpr int kOwnObjects = 4;              // per player, who has one avatar at a time
  int livingObjects = 100;                           // at the same time, controlled by the master
  std::size_t keptBytes = 4 * 1024 * 1024;           // calls and events kept for late joiners

  // Limits per client; bursts may reach twice these rates. For comparison: the client that controls the last
  // wave of monsters sends 200 messages and 100 KB per second.
  double messagesPerSecond = 800;
  double callsPerSecond = 400;  // all messages except streams; some make other clients respond
  double objectsPerSecond = 10;
  double bytesPerSecond = 256 * 1024;
  double movesPerSecond = 5;                   // joining or leaving a room
  int unreadableMessages = 20;                 // the link is closed after this many
  std::size_t waitingBytes = 8 * 1024 * 1024;  // sent to the client, but not yet received by it
  std::size_t unreadBytes = 1024 * 1024;       // received, but not handled yet, like incomplete messages
  std::size_t linksPerAddress = 64;
  // In ten seconds: enough to send a list of 250 rooms to all clients at one address. The kept messages that
  // they get when joining a room count, too.
  int listBytesPerAddress = 3'200'000;

  // All clients together.
  std::size_t allWaitingBytes = 256 * 1024 * 1024;  // above this, each client may only use an equal share
  std::size_t changesAtOnce = 16 * 1024;  // bytes of room changes per update of a lobby; the rest follows

  // Seconds.
  double untilHello = 5;
  double untilConnected = 10;
  double untilLinkLost = 10;  // without any packet
  double untilSilent = 60;    // without any message from the game itself
  double untilIdle = 30;      // in a room where clients send nothing but pings
  double betweenPings = 1;
  double formerMasterCounts = 2;  // how long calls by the former master still count as the master's
  double betweenLists = 0.5;      // between updates of the room list
};
