// The implementation of client.h. Passes the session's notifications on to the scene's components.
#pragma once

#include "services/rooms/client.h"
#include "services/rooms/local_link.h"
#include "services/rooms/region_measure.h"
#include "services/rooms/room_objects.h"

class RoomClient : public RoomSession::Listener {
 public:
  static RoomClient& Get();

  // The connection.
  bool Connect(const std::string& version);
  void Disconnect();
  void SetOffline(bool offline);
  bool Create(const std::string& name, const RoomOptions& options);
  void Receive();
  void Send();

  // Levels.
  void LoadLevel(const std::string& scene);
  void SetQueueRuns(bool runs);

  LinkOpener openLink;
  bool othersCanCome = true;
  wire::Hello hello;  // for the next connection
  RegionMeasure measure;
  RoomSession session;
  RoomObjects objects;
  std::unique_ptr<LocalRoomServer> offline;     // set in offline mode
  std::optional<std::string> versionToConnect;  // set while the regions are being measured, before connecting

 private:
  RoomClient();

  void ConnectNow(const std::string& version);
  void FollowLevel(const std::string& scene);
  void StartLevel(const std::string& scene);
  bool IsFirstFrameOfScene();
  void Hold() { session.Hold(!queueRuns_ || loadsLevel_); }

  // Notifies all created components on active objects, even disabled ones. Ignores components added during
  // the call.
  template <class... Params, class... Args>
  void Tell(void (NetworkComponent::*notice)(Params...), const Args&... args);

  void LobbyJoined() override;
  void RoomCreated() override;
  void RoomJoined() override;
  void RoomLeft() override;
  void PlayerJoined(const PlayerPtr& player) override;
  void PlayerLeft(const PlayerPtr& player) override;
  void MasterSwitched(const PlayerPtr& master) override;
  void ConnectFailed(Cause cause) override;
  void ConnectionFailed(Cause cause) override;
  void Disconnected() override;
  void LevelLoaded(const std::string& scene) override { FollowLevel(scene); }
  void ObjectMade(const RoomObject& object) override { objects.Made(object); }
  void ObjectDestroyed(int view) override { objects.Destroyed(view); }
  void Called(int view, const std::string& name, const Values& arguments, const PlayerPtr& sender,
              bool byController) override {
    objects.Called(view, name, arguments, sender, byController);
  }
  void EventRaised(std::uint8_t code, const EventData& data, bool byMaster) override {
    Rooms::OnEvent.Raise(code, data, byMaster);
  }
  void Streamed(int view, const Values& values) override { objects.Streamed(view, values); }
  bool CanBeCalled(int view) override { return objects.CanBeCalled(view); }

  QuietLog log_;
  bool queueRuns_ = true, loadsLevel_ = false;
  int knownLoad_ = 0;  // the last scene load that was noticed
  bool isCreatingOffline_ = false;
  // An offline room exists immediately, but its notifications follow a frame later.
  bool owesRoomNotices_ = false;
};
