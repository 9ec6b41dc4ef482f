// A player's connection to the room service, independent of any scene.
#pragma once

#include "services/quiet_log.h"
#include "services/rooms/link.h"
#include "services/rooms/messages.h"
#include "services/rooms/player.h"
#include "services/rooms/service_time.h"

// An object that exists in the games of all players in a room, as its creator described it.
struct RoomObject {
  int view = 0, owner = 0;  // owner 0: controlled by the master
  std::string path;
  Vec3 position{0};
  Quat rotation = kNoTurn;
  Values data;
};

class RoomSession {
 public:
  // Receives the session's notifications, always from within Receive() or Disconnect(). The session's state
  // has already changed by then. Listeners may call anything, even Disconnect().
  class Listener {
   public:
    virtual ~Listener() = default;
    virtual void LobbyJoined() {}
    virtual void RoomCreated() {}
    virtual void RoomJoined() {}
    virtual void RoomLeft() {}
    virtual void PlayerJoined(const PlayerPtr& player) { (void)player; }
    virtual void PlayerLeft(const PlayerPtr& player) { (void)player; }
    virtual void MasterSwitched(const PlayerPtr& master) { (void)master; }
    virtual void ConnectFailed(Cause cause) { (void)cause; }     // connecting has failed
    virtual void ConnectionFailed(Cause cause) { (void)cause; }  // the connection was lost
    virtual void Disconnected() {}

    virtual void LevelLoaded(const std::string& scene) { (void)scene; }
    virtual void ObjectMade(const RoomObject& object) { (void)object; }
    virtual void ObjectDestroyed(int view) { (void)view; }
    virtual void Called(int view, const std::string& name, const Values& arguments, const PlayerPtr& sender,
                        bool byController) {
      (void)view, (void)name, (void)arguments, (void)sender, (void)byController;
    }
    virtual void EventRaised(std::uint8_t code, const EventData& data, bool byMaster) {
      (void)code, (void)data, (void)byMaster;
    }
    virtual void Streamed(int view, const Values& values) { (void)view, (void)values; }

    // Return false to delay the room's messages by a frame.
    virtual bool CanBeCalled(int view) { return (void)view, true; }
  };
  enum class State { Off, Connecting, Entering, Lobby, Joining, InRoom, Leaving };

  RoomSession(const Clock& clock, Listener& listener, const Limits& limits = {});
  ~RoomSession();

  // The connection.
  bool Connect(std::unique_ptr<ClientLink> link, const wire::Hello& hello);  // false unless it is Off
  void Disconnect();  // immediately, including notifications
  void Receive();
  void KeepAlive();  // once per frame
  void Flush(double seconds);
  State GetState() const { return state_; }
  bool InRoom() const { return state_ == State::InRoom || state_ == State::Leaving; }
  int RoundTrip() const;  // ms; 0 without a link
  double Time() const;    // the room's, in seconds

  // While held, messages from the room wait. Notifications about the connection, and about the local player
  // entering or leaving a room, don't.
  void Hold(bool held) { held_ = held; }

  // The lobby.
  const std::vector<RoomInfo>& List() const { return list_; }
  bool Create(const std::string& name, const RoomOptions& options);  // false: not sent
  bool Join(const std::string& name);
  void Leave();

  // The room.
  const RoomInfo* Room() const { return InRoom() ? &room_ : nullptr; }
  const PlayerPtr& LocalPlayer() const { return local_; }
  const std::vector<PlayerPtr>& Players() const { return players_; }
  PlayerPtr FindPlayer(int actorNumber) const;
  PlayerPtr Master() const { return FindPlayer(master_); }
  bool IsMaster() const { return InRoom() && local_->actorNumber == master_; }
  bool Controls(int owner) const;  // owner: an actor number, or 0 for the room
  void SetRoomProperties(const Properties& changes);
  void AddToRoomProperty(const std::string& key, int amount);
  void SetProperties(Player& player, const Properties& changes);  // called by Player::SetProperties
  void SetMaster(int actorNumber);
  bool LoadLevel(const std::string& scene);  // for the other players; master only

  // Actions that affect other players' games. They return false if nothing was sent.
  int NewViewId();
  bool MakeObject(const RoomObject& object);  // with an id from NewViewId()
  bool DestroyObject(int view);               // only if the local player controls it
  bool Call(int view, std::string_view name, const Values& arguments, bool kept);
  bool RaiseEvent(std::uint8_t code, const EventData& data, Cache cache);
  bool SendStream(int view, const Values& values);

 private:
  // The connection. Send returns false, and sends nothing, if the service would refuse the message.
  bool Send(const wire::FromPlayer& message, Delivery delivery = Delivery::Reliable);
  void Greet();
  void Ask();
  void CloseLink();
  void LinkLost(Cause cause);
  void EndRoom();

  // Properties.
  Properties* TableOf(int target);
  void Write(int target, const Properties& changes, bool adds = false);

  // Messages (session_messages.cpp).
  void Take(const ClientLink::Arrived& arrived);
  void Handle(const wire::FromService& content);
  void TakeWaiting();
  void LetWait(const wire::Bytes& message, const wire::FromService& content);
  bool MustWait(const wire::FromService& content);
  bool IsTooEarly(const wire::FromService& content);  // true for a call on a view that hasn't started yet
  void On(const wire::Welcome& message);
  void On(const wire::RoomListed& message);
  void On(const wire::RoomUnlisted& message);
  void On(const wire::LobbyEntered& message);
  void On(const wire::PlayerListed& message);
  void On(const wire::RoomEntered& message);
  void On(const wire::RoomLeft& message);
  void On(const wire::PlayerLeft& message);
  void On(const wire::MasterMoved& message);
  void On(const wire::PropertiesWritten& message);
  void On(const wire::Called& message);
  void On(const wire::EventRaised& message);
  void On(const wire::ObjectMade& message);
  void On(const wire::ObjectDestroyed& message);
  void On(const wire::Streamed& message);
  void On(const wire::LevelLoaded& message);
  void AddPlayer(PlayerPtr player);
  wire::PlayerFinder Finder() const;

  const Clock& clock_;
  Listener& listener_;
  const Limits limits_;
  QuietLog log_;

  State state_ = State::Off;
  std::unique_ptr<ClientLink> link_;
  std::uint32_t connection_ = 0;  // its number: a listener may end a connection and start the next
  wire::Hello hello_;
  bool greeted_ = false;
  int unreadable_ = 0;
  double startedAt_ = 0, askedAt_ = 0;
  ServiceTime serviceTime_;

  std::vector<RoomInfo> list_, nextList_;
  bool fillsNextList_ = true;  // until LobbyEntered: list_ stays unchanged while nextList_ is incomplete

  RoomInfo room_;
  double roomMadeAt_ = 0;                         // on the service's clock
  mutable double roomAhead_ = 0, shownTime_ = 0;  // room time continues after leaving, and never goes back
  PlayerPtr local_ = std::make_shared<Player>();
  Properties early_;  // what the local player set while joining
  std::vector<PlayerPtr> players_;
  int master_ = 0;
  int viewsMade_ = 0;
  std::unordered_map<int, int> objects_;                    // owners by view
  std::map<std::pair<int, std::string>, int> unconfirmed_;  // own writes in flight, by target and key

  bool held_ = false;
  bool waitsATurn_ = false;
  std::deque<wire::Bytes> waiting_;            // messages from the room
  std::map<int, wire::Bytes> waitingStreams_;  // the newest of each view
  std::size_t waitingBytes_ = 0;
};
