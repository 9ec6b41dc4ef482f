// Every limit of the room service, kept by both ends.
#pragma once

struct Limits {
  // What a message may hold. A change here is a change of the format.
  static constexpr std::size_t kMessageBytes = 32 * 1024;
  static constexpr std::size_t kPassedOnBytes = kMessageBytes + 8;  // the same with its sender's number
  static constexpr std::size_t kStreamBytes = 4 * 1024;
  static constexpr std::size_t kObjectBytes = 2 * 1024;  // what an object is made with
  static constexpr std::size_t kTextBytes = 16 * 1024;
  static constexpr std::size_t kNameBytes = 128;  // names and keys
  static constexpr std::size_t kValues = 32;      // in one call, stream or instantiation
  static constexpr std::size_t kKeys = 64;        // in one table
  static constexpr std::size_t kTableBytes = 16 * 1024;
  static constexpr std::size_t kListedBytes = 1024;  // of a room's table, in the lobby's list

  // Rooms.
  static constexpr int kPlayersAtOnce = 8;
  static constexpr int kPlayersEver = 2000;          // over a room's life: view ids are made of their numbers
  static constexpr int kViewsPerPlayer = 1'000'000;  // ids below belong to scenes
  static constexpr int kOwnObjects = 4;              // of each player, who has one avatar at a time
  int livingObjects = 100;                           // of the room itself
  std::size_t keptBytes = 4 * 1024 * 1024;           // calls and events kept for later joiners

  // One client. Twice the rates are allowed in a burst. Whoever steers the last wave of monsters sends 200
  // messages and 100 KB a second.
  double messagesPerSecond = 800;
  double callsPerSecond = 400;  // and all else but streams: others answer some of it
  double objectsPerSecond = 10;
  double bytesPerSecond = 256 * 1024;
  double movesPerSecond = 5;                   // into a room and out of it
  int unreadableMessages = 20;                 // then its link is closed
  std::size_t waitingBytes = 8 * 1024 * 1024;  // that it doesn't take
  std::size_t unreadBytes = 1024 * 1024;       // that the service hasn't taken, as when some are missing
  std::size_t linksPerAddress = 64;
  // In ten seconds: for all its players the list of 250 rooms. What they missed in rooms counts, too.
  int listBytesPerAddress = 3'200'000;

  // All clients together.
  std::size_t allWaitingBytes = 256 * 1024 * 1024;  // beyond it nobody may leave more than his share
  std::size_t changesAtOnce = 16 * 1024;            // bytes that a lobby hears of its rooms; others follow

  // Seconds.
  double untilHello = 5;
  double untilConnected = 10;
  double untilLinkLost = 10;  // without any packet
  double untilSilent = 60;    // without any message of the game's own
  double untilIdle = 30;      // in a room where nobody says more than that he is there
  double betweenPings = 1;
  double formerMasterCounts = 2;  // for calls about objects that follow the role
  double betweenLists = 0.5;      // in which the lobby hears what has changed
};
