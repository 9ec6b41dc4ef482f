/*
 * Offers the process's single RoomClient and its session to the game as plain functions. Most
 * calls are passed straight on; the rest add what callers rely on, such as answers for offline
 * play and tolerance of null players and objects. Settings such as the ticket are only stored
 * here, so they must be set before the Connect that should use them. Receive and Send do the
 * regular work of the connection.
 */
#include "services/rooms/client.h"

#include "engine/base/names.h"
#include "engine/net/rate_limit.h"
#include "engine/storage/settings.h"
#include "services/rooms/room_client.h"

namespace {

using State = RoomSession::State;

constexpr const char* kRegionKey = "RoomsRegion";
constexpr double kLongestFlush = 0.05;  // seconds

RoomClient& Client() {
  return RoomClient::Get();
}
RoomSession& Session() {
  return Client().session;
}

}

namespace Rooms {

Event<SceneObject&, const Values&> OnInstantiated;
Event<std::uint8_t, const EventData&, bool> OnEvent;

// --- who plays, and where ---

void SetService(LinkOpener open) {
  Client().openLink = std::move(open);
}
void SetOthersCanCome(bool can) {
  Client().othersCanCome = can;
}
bool OthersCanCome() {
  return Client().othersCanCome;
}
void SetApplicationId(std::string id) {
  Client().hello.application = std::move(id);
}
void SetTicket(std::string username, std::string token) {
  Client().hello.username = std::move(username);
  Client().hello.token = std::move(token);
}
void SetNickname(std::string name) {
  // Changes the shared player object directly, which relies on LocalPlayer never being null.
  LocalPlayer()->nickname = std::move(name);
}

Region PreferredRegion() {
  // A missing setting or an unknown name gives none.
  return EnumFrom<Region>(Settings::GetText(kRegionKey)).value_or(Region::none);
}
void SetPreferredRegion(Region region) {
  // Saved by name, so the enum's numbers may change, but a region that is renamed would be read
  // back as none.
  Settings::SetText(kRegionKey, std::string(EnumName(region)));
}
std::vector<RegionInfo> Regions() {
  std::vector<RegionInfo> regions;
  // Goes through the enum by number, so rue must stay its last value and the numbers must have no
  // gaps. There is only one measurement, so all regions get the same milliseconds.
  for (int number = 0; number <= static_cast<int>(Region::rue); ++number) {
    const auto region = static_cast<Region>(number);
    if (region != Region::none) regions.push_back({region, Client().measure.Milliseconds()});
  }
  return regions;
}
void MeasureRegions() {
  // Does nothing while a measurement runs or before SetService has supplied a way to open links.
  // The measurement gets a link of its own, separate from the session's.
  if (!IsMeasuring() && Client().openLink) Client().measure.Start(Client().openLink());
}
bool IsMeasuring() {
  return Client().measure.Runs();
}

// --- the connection ---

bool Connect(const std::string& version) {
  return Client().Connect(version);
}
void Disconnect() {
  Client().Disconnect();
}
void SetOffline(bool offline) {
  Client().SetOffline(offline);
}
bool IsOffline() {
  return Client().offline != nullptr;
}
bool IsConnecting() {
  // A version that is still waiting to be used counts as connecting too, although the session
  // hasn't reached that state yet.
  return Client().versionToConnect || Session().GetState() == State::Connecting;
}
bool IsConnected() {
  // Depends on the order of State: every value after Connecting counts as connected, so place new
  // ones accordingly.
  return Session().GetState() > State::Connecting;
}
bool IsReady() {
  // Offline counts as ready at once, even before a room is created.
  return IsOffline() || Session().GetState() == State::Lobby || Session().GetState() == State::InRoom;
}
bool InLobby() {
  return !IsOffline() && Session().GetState() == State::Lobby;
}
bool InRoom() {
  return Session().InRoom();
}
bool IsMaster() {
  return IsOffline() || Session().IsMaster();
}
int RoundTrip() {
  return Session().RoundTrip();
}
double Time() {
  return Session().Time();
}
void Flush() {
  Session().Flush(kLongestFlush);
}

// --- rooms ---

const std::vector<RoomInfo>& List() {
  return Session().List();
}
bool Create(const std::string& name, const RoomOptions& options) {
  return Client().Create(name, options);
}
bool Join(const std::string& name) {
  // Offline, nothing is sent and the result is false; a room for offline play comes from Create.
  return !IsOffline() && Session().Join(name);
}
void Leave() {
  Session().Leave();
}

const RoomInfo* Room() {
  return Session().Room();
}
void SetRoomProperties(const Properties& changes) {
  Session().SetRoomProperties(changes);
}
void AddToRoomProperty(const std::string& key, int amount) {
  Session().AddToRoomProperty(key, amount);
}
PlayerPtr LocalPlayer() {
  return Session().LocalPlayer();
}
const std::vector<PlayerPtr>& Players() {
  return Session().Players();
}
PlayerPtr FindPlayer(int actorNumber) {
  return Session().FindPlayer(actorNumber);
}
PlayerPtr Master() {
  return Session().Master();
}
void SetMaster(const PlayerPtr& player) {
  // Null is ignored, so the result of FindPlayer can be passed without a check.
  if (player) Session().SetMaster(player->actorNumber);
}

// --- objects, events, levels ---

Ref<SceneObject> Instantiate(const std::string& path, Vec3 position, Quat rotation) {
  // The false marks an object of this player rather than of the room; it carries no extra data.
  return Client().objects.Make(path, position, rotation, false, {});
}
Ref<SceneObject> InstantiateForRoom(const std::string& path, Vec3 position, Quat rotation,
                                    const Values& data) {
  return Client().objects.Make(path, position, rotation, true, data);
}
void Destroy(Ref<SceneObject> object) {
  if (object) Client().objects.Destroy(*object);
}
Ref<NetworkView> FindView(int id) {
  return Client().objects.Find(id);
}

void RaiseEvent(std::uint8_t code, const EventData& data, Cache cache) {
  Session().RaiseEvent(code, data, cache);
}
bool MayAnswer(const std::string& kind) {
  // One limit for the whole process, which tells the kinds apart by their text. Asking takes from
  // the allowance, so ask once for each message.
  static RateLimit answers(100, 1);
  return answers.Take(kind, Clock::Shared().RealSeconds());
}
void LoadLevel(const std::string& scene) {
  Client().LoadLevel(scene);
}
void SetMessageQueue(bool running) {
  Client().SetQueueRuns(running);
}

void Receive() {
  Client().Receive();
}
void Send() {
  Client().Send();
}

}
