// Playing with others: what the game asks of the room service. One client for each process; it outlives
// scenes. Notices go to the NetworkComponents of the scene, never inside the call that asked.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/scene_object.h"
#include "services/rooms/link.h"
#include "services/rooms/player.h"
#include "services/rooms/room_info.h"

class NetworkView;

namespace Rooms {

void SetService(LinkOpener open);  // where the rooms are; app/ sets it, before anything else is asked
void SetOthersCanCome(bool can);   // false: the service is this game's own
bool OthersCanCome();
void SetApplicationId(std::string id);
void SetTicket(std::string username, std::string token);  // for the next Connect
void SetNickname(std::string name);  // for the next room, unless the service knows the account's own

Region PreferredRegion();                // kept in the settings
void SetPreferredRegion(Region region);  // holds from the next Connect on; none: the quickest
std::vector<RegionInfo> Regions();
void MeasureRegions();  // without connecting; 3 s at most
bool IsMeasuring();

bool Connect(const std::string& version);  // false and no notice when connected or connecting
void Disconnect();                         // at once, its notices included
void SetOffline(bool offline);             // a service of one's own, for one player
bool IsOffline();
bool IsConnecting();
bool IsConnected();
bool IsReady();  // in the lobby or in a room
bool InLobby();
bool InRoom();    // until WhenRoomLeft
bool IsMaster();  // false outside a room, true offline
int RoundTrip();  // ms
double Time();    // seconds, the same for all in a room; starts at 10 000
void Flush();     // returns once everything is on the wire, after 50 ms at most

const std::vector<RoomInfo>& List();
bool Create(const std::string& name, const RoomOptions& options);  // false: not sent, here and below
bool Join(const std::string& name);  // Create does it, too, when another has just made a room of that name
void Leave();  // also a room that hasn't answered yet: then no notice of it comes but WhenLobbyJoined

const RoomInfo* Room();                             // with all its properties; none outside a room
void SetRoomProperties(const Properties& changes);  // a guest can only change ints that the room has already
// For numbers that several count at once. None falls below 0.
void AddToRoomProperty(const std::string& key, int amount);
PlayerPtr LocalPlayer();                  // exists always
const std::vector<PlayerPtr>& Players();  // by actor number; empty outside a room
PlayerPtr FindPlayer(int actorNumber);
PlayerPtr Master();
void SetMaster(const PlayerPtr& player);  // master only

// The path names a template with a NetworkView on its root; the copy is awake when this returns, and
// everybody gets his own. An object for the room belongs to whoever is master. None outside a room.
Ref<SceneObject> Instantiate(const std::string& path, Vec3 position, Quat rotation);
Ref<SceneObject> InstantiateForRoom(const std::string& path, Vec3 position, Quat rotation,
                                    const Values& data);
void Destroy(Ref<SceneObject> object);  // everywhere; allowed to who controls it
Ref<NetworkView> FindView(int id);
extern Event<SceneObject&, const Values&> OnInstantiated;  // on every client, after the object woke

void RaiseEvent(std::uint8_t code, const EventData& data, Cache cache);  // to the others
extern Event<std::uint8_t, const EventData&, bool> OnEvent;              // true: the master of then raised it

// For what this game says only because others have said something. The service closes the line of a game that
// says too much, so of each kind a hundred a second go out; false: it is one too many.
bool MayAnswer(const std::string& kind);

void LoadLevel(const std::string& scene);  // for everyone in the room, later joiners too; master only
void SetMessageQueue(bool running);        // while off, the room's traffic waits

void Receive();  // in Phase::Messages
void Send();     // in Phase::Sending: due streams go out

}
