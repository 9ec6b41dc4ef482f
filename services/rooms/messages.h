// All messages between players and the room service. A message is one byte, its index in the variants below,
// followed by its fields: little-endian numbers, and texts and lists preceded by a 16-bit length. Raise
// kFormat after any change.
#pragma once

#include "services/rooms/limits.h"
#include "services/rooms/room_info.h"

namespace wire {

inline constexpr std::uint32_t kMagic = 0x524B4652;  // "RFKR"
inline constexpr std::uint16_t kFormat = 5;

// Serialised values that have already been checked, so that the service can forward them without unpacking.
// They point into the message that was read, or into the result of Pack().
struct PackedValues {
  std::span<const std::byte> bytes;
};
struct PackedEvent {
  std::span<const std::byte> bytes;
};

// --- from a player ---

struct Hello {
  std::uint32_t magic = kMagic;
  std::uint16_t format = kFormat;
  std::string application, version;
  Region region = Region::none;
  std::string username, token;
  FIELDS(Hello, magic, format, application, version, region, username, token)
};
struct Ping {
  std::uint32_t number = 0;
  FIELDS(Ping, number)
};
struct CreateRoom {
  std::string name;
  RoomOptions options;
  std::string nickname;
  Properties player;
  FIELDS(CreateRoom, name, options, nickname, player)
};
struct JoinRoom {
  std::string name, nickname;
  Properties player;
  FIELDS(JoinRoom, name, nickname, player)
};
struct LeaveRoom {
  FIELDS(LeaveRoom)
};
struct WriteProperties {
  std::int32_t target = 0;  // an actor number, or 0 for the room
  Properties changes;
  bool adds = false;  // adds to the existing numbers instead of replacing them
  FIELDS(WriteProperties, target, changes, adds)
};
struct Call {
  std::int32_t view = 0;
  bool kept = false;  // for late joiners
  std::string name;
  PackedValues arguments;
  FIELDS(Call, view, kept, name, arguments)
};
struct RaiseEvent {
  std::uint8_t code = 0;
  Cache cache = Cache::Sender;
  PackedEvent data;
  FIELDS(RaiseEvent, code, cache, data)
};
struct MakeObject {
  std::int32_t view = 0;
  bool forRoom = false;  // controlled by the master instead of its creator
  std::string path;
  Vec3 position{0};
  Quat rotation = kNoTurn;
  PackedValues data;
  FIELDS(MakeObject, view, forRoom, path, position, rotation, data)
};
struct DestroyObject {
  std::int32_t view = 0;
  FIELDS(DestroyObject, view)
};
struct Stream {
  std::int32_t view = 0;
  PackedValues values;
  FIELDS(Stream, view, values)
};
struct HandOver {
  std::int32_t player = 0;
  FIELDS(HandOver, player)
};
struct LoadLevel {
  std::string scene;
  FIELDS(LoadLevel, scene)
};
using FromPlayer = std::variant<Hello, Ping, CreateRoom, JoinRoom, LeaveRoom, WriteProperties, Call,
                                RaiseEvent, MakeObject, DestroyObject, Stream, HandOver, LoadLevel>;

// --- from the service ---

struct Welcome {
  FIELDS(Welcome)
};
struct Pong {
  std::uint32_t number = 0;
  double time = 0;  // seconds on the service's clock
  FIELDS(Pong, number, time)
};
struct RoomListed {  // new or changed
  RoomInfo room;
  FIELDS(RoomListed, room)
};
struct RoomUnlisted {
  std::string name;
  FIELDS(RoomUnlisted, name)
};
struct LobbyEntered {  // the list is complete
  FIELDS(LobbyEntered)
};
struct PlayerListed {  // before RoomEntered: a player already in the room; after it: a new one
  std::int32_t player = 0;
  std::string nickname;
  Properties table;
  FIELDS(PlayerListed, player, nickname, table)
};
struct RoomEntered {
  bool created = false;
  std::int32_t player = 0;
  std::string nickname;  // as decided by the service
  std::int32_t master = 0;
  double madeAt = 0;  // on the service's clock
  RoomInfo room;
  FIELDS(RoomEntered, created, player, nickname, master, madeAt, room)
};
struct RoomLeft {
  FIELDS(RoomLeft)
};
struct PlayerLeft {
  std::int32_t player = 0, master = 0;  // master: from now on
  FIELDS(PlayerLeft, player, master)
};
struct MasterMoved {
  std::int32_t master = 0;
  FIELDS(MasterMoved, master)
};
struct Streamed {  // the same bytes as in Stream
  Stream stream;
  FIELDS(Streamed, stream)
};
struct PropertiesWritten {  // also sent to the writer; if refused, only to them, with the current values
  std::int32_t writer = 0, target = 0;
  Properties changes;
  FIELDS(PropertiesWritten, writer, target, changes)
};
struct Called {
  std::int32_t sender = 0;
  bool byController = false;
  Call call;
  FIELDS(Called, sender, byController, call)
};
struct EventRaised {
  std::int32_t sender = 0;
  bool byMaster = false;
  RaiseEvent event;
  FIELDS(EventRaised, sender, byMaster, event)
};
struct ObjectMade {
  std::int32_t maker = 0;
  MakeObject object;
  FIELDS(ObjectMade, maker, object)
};
struct ObjectDestroyed {
  std::int32_t view = 0;
  FIELDS(ObjectDestroyed, view)
};
struct LevelLoaded {
  std::string scene;
  FIELDS(LevelLoaded, scene)
};
using FromService = std::variant<Welcome, Pong, RoomListed, RoomUnlisted, LobbyEntered, PlayerListed,
                                 RoomEntered, RoomLeft, PlayerLeft, MasterMoved, Streamed, PropertiesWritten,
                                 Called, EventRaised, ObjectMade, ObjectDestroyed, LevelLoaded>;

// --- reading and writing ---

using Bytes = std::vector<std::byte>;

// Return nothing if any length, number, text or enum value is invalid, or if bytes are left over. Packed
// values point into the message.
std::optional<FromPlayer> ReadFromPlayer(std::span<const std::byte> message);
std::optional<FromService> ReadFromService(std::span<const std::byte> message);

bool IsHello(std::span<const std::byte> fromPlayer);
bool IsStream(std::span<const std::byte> fromPlayer);

// The format number in a hello, even if the rest can't be read because the format is different.
std::optional<std::uint16_t> FormatOf(std::span<const std::byte> hello);

Bytes Write(const FromPlayer& message);
Bytes Write(const FromService& message);

using PlayerFinder = std::function<PlayerPtr(int actorNumber)>;
Bytes Pack(const Values& values);
Bytes Pack(const EventData& data);
Values Unpack(PackedValues values, const PlayerFinder& player);
EventData Unpack(PackedEvent data, const PlayerFinder& player);

std::size_t SizeOf(const Properties& table);  // in bytes, when serialised

}
