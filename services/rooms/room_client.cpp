/*
 * Drives the connection once per frame and turns what the session reports into notices for the
 * scene's components. Connect may first wait for a region measurement, which Receive completes
 * before it connects. Hold stops the session's messages while a level loads or the game has paused
 * the queue, and the first frame of the new scene lifts the first of these reasons. Offline mode
 * uses the same session with a local server, which has to run before each Receive for its answers
 * to arrive.
 */
#include "services/rooms/room_client.h"

#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"

RoomClient& RoomClient::Get() {
  static RoomClient client;
  return client;
}

RoomClient::RoomClient()
    : measure(Clock::Shared()), session(Clock::Shared(), *this), objects(session, Clock::Shared()) {}

// --- the connection ---

bool RoomClient::Connect(const std::string& version) {
  if (offline || versionToConnect || session.GetState() != RoomSession::State::Off || !openLink) return false;
  SetQueueRuns(true);  // an aborted match may have left it off
  if (Rooms::PreferredRegion() != Region::none) {
    ConnectNow(version);
  } else {
    versionToConnect = version;
    // A measurement left over from an aborted Connect is still good, so it simply continues.
    if (!measure.Runs()) measure.Start(openLink());
  }
  return true;
}

void RoomClient::ConnectNow(const std::string& version) {
  hello.version = version;
  hello.region = Rooms::PreferredRegion();
  // The measurement got no response. The default isn't saved as the preference, so the next
  // Connect measures again.
  if (hello.region == Region::none) hello.region = Region::eu;
  session.Connect(openLink(), hello);
}

void RoomClient::Disconnect() {
  versionToConnect.reset();
  owesRoomNotices_ = false;
  // The server stays alive in this variable until the session has disconnected from it, while
  // offline already reads as off.
  const auto ended = std::exchange(offline, nullptr);
  session.Disconnect();
}

void RoomClient::SetOffline(bool on) {
  if (on == (offline != nullptr)) return;
  Disconnect();
  if (!on) return;
  SetQueueRuns(true);
  offline = std::make_unique<LocalRoomServer>(Clock::Shared(), [](auto...) { return true; });
  hello.region = Region::eu;
  session.Connect(offline->Open(), hello);
  // Completes the exchange with the local server right here, so that the game can create a room
  // without waiting a frame.
  offline->Run();
  session.Receive();
}

bool RoomClient::Create(const std::string& name, const RoomOptions& options) {
  if (!session.Create(name, options)) return false;
  if (offline) {
    // While this is set, RoomCreated and RoomJoined don't notify anyone. The game's call to Create
    // returns first, and Receive delivers the notices later.
    isCreatingOffline_ = true;
    offline->Run();
    session.Receive();
    isCreatingOffline_ = false;
  }
  return true;
}

void RoomClient::Receive() {
  if (offline) offline->Run();
  measure.Turn();
  // Notices that are owed and a pending connection simply wait for the next frame.
  if (IsFirstFrameOfScene()) return;
  if (versionToConnect && !measure.Runs()) {
    // One service handles all regions, so they are equally fast: use the first.
    if (measure.Milliseconds() > 0) Rooms::SetPreferredRegion(Region::eu);
    // Cleared before connecting, so that one measurement leads to one connection.
    ConnectNow(*std::exchange(versionToConnect, {}));
  }
  if (std::exchange(owesRoomNotices_, false)) {
    Tell(&NetworkComponent::WhenRoomCreated);
    // A component may have left the room in response to the first notice.
    if (session.InRoom()) Tell(&NetworkComponent::WhenRoomJoined);
  }
  session.Receive();
}

void RoomClient::Send() {
  objects.SendStreams();
  session.KeepAlive();
}

// --- levels ---

// In the first frame of a new scene, its components haven't started yet, so they couldn't react to
// notifications.
bool RoomClient::IsFirstFrameOfScene() {
  const int load = Scenes::Active().load;
  // Compares the load and not the name, so that loading the same scene again is noticed too.
  if (std::exchange(knownLoad_, load) == load) return false;
  loadsLevel_ = false;
  // Messages flow again, unless the game has stopped the queue itself.
  Hold();
  return true;
}

void RoomClient::LoadLevel(const std::string& scene) {
  if (!Scenes::IsRegistered(scene)) return Log::Warning(Format("Rooms: there is no level {0}.", scene));
  // Asks the session first, so that a player who isn't the master doesn't end up alone in another
  // level.
  if (!session.LoadLevel(scene)) return Log::Warning("Rooms: only the master of a room can load a level.");
  StartLevel(scene);
}

void RoomClient::FollowLevel(const std::string& scene) {
  // Someone who is already in this scene doesn't load it a second time.
  if (Scenes::Active().name == scene) return;
  if (Scenes::IsRegistered(scene)) return StartLevel(scene);
  log_.Warning(Clock::Shared().RealSeconds(), [&] { return Format("Rooms: there is no level {0}.", scene); });
}

void RoomClient::StartLevel(const std::string& scene) {
  Scenes::Load(scene);
  // Messages after this one concern the new scene, so they are held until it is there.
  loadsLevel_ = true;
  Hold();
}

void RoomClient::SetQueueRuns(bool runs) {
  queueRuns_ = runs;
  Hold();
}

// --- notifications ---

template <class... Params, class... Args>
void RoomClient::Tell(void (NetworkComponent::*notice)(Params...), const Args&... args) {
  // Collected in advance as references, because a notice may create or destroy components. Those
  // destroyed meanwhile are skipped below.
  std::vector<Ref<NetworkComponent>> listeners;
  for (NetworkComponent* component : FindAll<NetworkComponent>()) {
    if (component->Created()) listeners.push_back(component);
  }
  for (const auto& listener : listeners) {
    if (NetworkComponent* component = listener.Get())
      Guarded(component, [&] { (component->*notice)(args...); });
  }
}

void RoomClient::LobbyJoined() {
  if (!offline) Tell(&NetworkComponent::WhenLobbyJoined);
}
void RoomClient::RoomCreated() {
  if (!isCreatingOffline_) Tell(&NetworkComponent::WhenRoomCreated);
}
void RoomClient::RoomJoined() {
  if (isCreatingOffline_) {
    owesRoomNotices_ = true;
  } else {
    Tell(&NetworkComponent::WhenRoomJoined);
  }
}
void RoomClient::RoomLeft() {
  // Notified before the shared objects go, so that their components hear of it too.
  Tell(&NetworkComponent::WhenRoomLeft);
  objects.DestroyShared();
}
void RoomClient::PlayerJoined(const PlayerPtr& player) {
  Tell(&NetworkComponent::WhenPlayerJoined, player);
}
void RoomClient::PlayerLeft(const PlayerPtr& player) {
  Tell(&NetworkComponent::WhenPlayerLeft, player);
}
void RoomClient::MasterSwitched(const PlayerPtr& master) {
  Tell(&NetworkComponent::WhenMasterSwitched, master);
}
void RoomClient::ConnectFailed(Cause cause) {
  Tell(&NetworkComponent::WhenConnectFailed, static_cast<int>(cause));
}
void RoomClient::ConnectionFailed(Cause cause) {
  Tell(&NetworkComponent::WhenConnectionFailed, static_cast<int>(cause));
}
void RoomClient::Disconnected() {
  Tell(&NetworkComponent::WhenDisconnected);
}
