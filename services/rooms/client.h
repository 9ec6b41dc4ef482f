// The game's connection to the room service. There is one per process; it survives scene changes. Results are
// reported to the scene's NetworkComponents, never during the call that caused them.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/scene_object.h"
#include "services/rooms/link.h"
#include "services/rooms/player.h"
#include "services/rooms/room_info.h"

class NetworkView;

namespace Rooms {

void SetService(LinkOpener open);  // called by app/ before anything else
void SetOthersCanCome(bool can);   // false if the game runs its own service
bool OthersCanCome();
void SetApplicationId(std::string id);
void SetTicket(std::string username, std::string token);  // for the next Connect
void SetNickname(std::string name);  // starting with the next room, unless the account has a name

Region PreferredRegion();                // saved in the settings
void SetPreferredRegion(Region region);  // starting with the next Connect; none: the fastest
std::vector<RegionInfo> Regions();
void MeasureRegions();  // without connecting; takes up to 3 s
bool IsMeasuring();

bool Connect(const std::string& version);  // false if already connected or connecting
void Disconnect();                         // immediately, including notifications
void SetOffline(bool offline);             // uses a local service, for one player
bool IsOffline();
bool IsConnecting();
bool IsConnected();
bool IsReady();  // in the lobby or a room
bool InLobby();
bool InRoom();    // until WhenRoomLeft
bool IsMaster();  // false outside a room, true offline
int RoundTrip();  // ms
double Time();    // seconds, the same for all in a room; starts at 10 000
void Flush();     // waits until everything is sent, up to 50 ms

const std::vector<RoomInfo>& List();
// Both return false if nothing was sent. Create also joins if the room already exists.
bool Create(const std::string& name, const RoomOptions& options);
bool Join(const std::string& name);
void Leave();  // also cancels a pending Join; then only WhenLobbyJoined follows

const RoomInfo* Room();                             // null outside a room
void SetRoomProperties(const Properties& changes);  // guests can only change existing integers
// For counters that several players change at the same time. The result is never below 0.
void AddToRoomProperty(const std::string& key, int amount);
PlayerPtr LocalPlayer();                  // never null
const std::vector<PlayerPtr>& Players();  // sorted by actor number; empty outside a room
PlayerPtr FindPlayer(int actorNumber);
PlayerPtr Master();
void SetMaster(const PlayerPtr& player);  // master only

// Creates an object in every player's game from a template whose root has a NetworkView. It is already active
// here when this returns. Objects created for the room are controlled by its master. Null outside a room.
Ref<SceneObject> Instantiate(const std::string& path, Vec3 position, Quat rotation);
Ref<SceneObject> InstantiateForRoom(const std::string& path, Vec3 position, Quat rotation,
                                    const Values& data);
void Destroy(Ref<SceneObject> object);  // in all games; only the controlling player may do this
Ref<NetworkView> FindView(int id);
extern Event<SceneObject&, const Values&> OnInstantiated;  // in all games, once the object is active

void RaiseEvent(std::uint8_t code, const EventData& data, Cache cache);  // to the other players
extern Event<std::uint8_t, const EventData&, bool> OnEvent;  // true if sent by the master at that time

// Check this before sending a message in response to another player's. Allows 100 per second of each kind,
// because the service disconnects games that send too much.
bool MayAnswer(const std::string& kind);

void LoadLevel(const std::string& scene);  // for all players, including late joiners; master only
void SetMessageQueue(bool running);        // false: holds back incoming messages

void Receive();  // runs in Phase::Messages
void Send();     // runs in Phase::Sending; includes due streams

}
