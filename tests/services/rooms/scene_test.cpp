// Tests the game's client with scene objects, along with simple players.
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"
#include "tests/services/rooms/bare_clients.h"
#include "tests/support/log_lines.h"
#include "tests/support/world_test.h"

namespace {

using Lines = std::vector<std::string>;
Lines told;  // all notifications that the scene's components receive

// Also empties the list, so each check covers only what was told since the previous one.
Lines TakeTold() {
  return std::exchange(told, {});
}

// A component that starts with full health and synchronises it.
class Fighter : public NetworkComponent {
 public:
  float health = 0;
  // Runs SyncDamage for all players, but only the controller of the object answers with the new
  // health.
  void Hit(float damage) { Call(&Fighter::SyncDamage, To::All, Kept::Yes, damage); }

 private:
  void Say(const std::string& what) const { told.push_back(Owner().name + ": " + what); }
  // Calls the others before the object has started, which tests that they know of it by then. The
  // health is still 0 here.
  void WhenCreated() override {
    Say(View()->IsControlled() ? "created here" : "created");
    Call(&Fighter::Greet, To::Others, Kept::No, View()->Id());
  }
  // Overwrites the health, so kept messages have to arrive after this, or their values would be
  // lost.
  void WhenStarted() override {
    Say("started");
    health = 100;
  }
  // Calls are addressed by these names, which the bare client uses as well. SyncHealth is accepted
  // only from the player who controls the object.
  void ListCalls(CallList& calls) override {
    calls.Add("Greet", &Fighter::Greet);
    calls.Add("SyncDamage", &Fighter::SyncDamage);
    calls.Add("SyncHealth", &Fighter::SyncHealth, From::Controller);
  }
  void Greet(int view) { Say("greeted by " + ToText(view)); }
  void SyncDamage(float damage, const CallInfo& info) {
    Say("damage by " + info.sender->nickname);
    // Health is worked out in one place and then sent to all, so the others don't subtract the
    // damage themselves.
    if (View()->IsControlled()) Call(&Fighter::SyncHealth, To::All, Kept::Yes, health - damage);
  }
  void SyncHealth(float value) {
    Say("health " + ToText(value));
    health = value;
  }
  void WriteStream(StreamWriter& out) override { out.Write(health); }
  void ReadStream(StreamReader& in) override {
    float streamed = 0;
    // If the value isn't a number, Read fails and nothing is told. The streamed health is only
    // reported, not stored.
    if (in.Read(streamed)) Say("stream " + ToText(streamed));
  }
};

class Watcher : public NetworkComponent {
  // Adds the state at the moment of the notice as four signs: connected, ready, in the lobby, in a
  // room. "+++-" is a client in the lobby and "++-+" one in a room.
  static void Say(const std::string& notice) {
    const bool flags[] = {Rooms::IsConnected(), Rooms::IsReady(), Rooms::InLobby(), Rooms::InRoom()};
    std::string state;
    for (const bool flag : flags) state += flag ? '+' : '-';
    told.push_back(notice + " " + state);
  }
  void WhenLobbyJoined() override { Say("lobby joined"); }
  void WhenRoomCreated() override { Say("room created"); }
  void WhenRoomJoined() override { Say("room joined"); }
  void WhenRoomLeft() override { Say("room left"); }
  void WhenPlayerJoined(const PlayerPtr& player) override { Say(player->nickname + " joined"); }
  void WhenPlayerLeft(const PlayerPtr& player) override { Say(player->nickname + " left"); }
  void WhenMasterSwitched(const PlayerPtr& master) override { Say(master->nickname + " master"); }
  void WhenConnectFailed(int cause) override { Say("connect failed " + ToText(cause)); }
  void WhenConnectionFailed(int cause) override { Say("connection failed " + ToText(cause)); }
  void WhenDisconnected() override { Say("disconnected"); }
};

// The id of an object that belongs to the scene itself. It is fixed, so the bare client can call
// it without having been told.
constexpr int kSceneView = 666666;

class RoomsInScenes : public WorldTest {
 protected:
  RoomsInScenes() {
    Template::Register("Fighter", [](SceneObject& root) {
      auto& fighter = root.Add<Fighter>();
      root.Add<NetworkView>().observed = &fighter;
    });
    Template::Register("Plain", [](SceneObject&) {});
    Scenes::Register("Menu", [] { Create("menu").Add<Watcher>(); });
    Scenes::Register("Arena", [] {
      Create("arena").Add<Watcher>();
      SceneObject& weather = Create("weather");
      weather.Add<NetworkView>().SetId(kSceneView);
      weather.Add<Fighter>();
    });
    // The service handles what was sent, then the other client takes its turn, then the game
    // receives. The service is looked up through the fixture each time, so a test can replace it.
    Frame::At(Phase::Messages, [this] {
      service->Run();
      other.Turn();
      Rooms::Receive();
    });
    Frame::At(Phase::Sending, Rooms::Send);

    Rooms::SetService([this] { return service->Open(); });
    Rooms::SetApplicationId(std::string(kTestApplication));
    Rooms::SetTicket("me", std::string(kGoodTicket));
    Rooms::SetNickname("me");
    Scenes::Load("Menu");
    Play(0.1f);
  }
  void EnterLobby() {
    other.Connect(service->Open());
    EXPECT_TRUE(Rooms::Connect("1.0"));
    // A second attempt is refused while the first one is under way.
    EXPECT_FALSE(Rooms::Connect("1.0"));
    EXPECT_TRUE(Rooms::IsConnecting());
    Play(1);
    EXPECT_EQ(TakeTold(), Lines{"lobby joined +++-"});
  }

  std::unique_ptr<LocalTransport> service = std::make_unique<LocalTransport>(clock);
  BareClient other{clock, "other"};
};

TEST_F(RoomsInScenes, OthersLearnOfAnObjectBeforeItIsActivated) {
  EnterLobby();
  ASSERT_TRUE(Rooms::Create("room", {}));
  Play(0.1f);
  other.session.Join("room");
  Play(0.1f);
  EXPECT_EQ(TakeTold(), (Lines{"room created ++-+", "room joined ++-+", "other joined ++-+"}));

  // Called with the finished object before the instantiating function returns.
  Rooms::OnInstantiated.Add([](SceneObject& object, const Values& data) {
    told.push_back(object.name + " instantiated with " + ToText(data.size()));
  });
  const Ref<SceneObject> bot =
      Rooms::InstantiateForRoom("Fighter", Vec3(1), kNoTurn, {std::string("Bot"), 3});
  told.push_back("returned");
  ASSERT_TRUE(bot);
  EXPECT_EQ(bot->Get<NetworkView>()->Data().size(), 2u);
  // All of this happens within the call. Starting waits for the next frame.
  EXPECT_EQ(TakeTold(), (Lines{"Fighter: created here", "Fighter instantiated with 2", "returned"}));
  PlayFrame();
  EXPECT_EQ(TakeTold(), Lines{"Fighter: started"});

  bot->Get<Fighter>()->Hit(30);
  // Calls to all run here at once, without waiting for the service: 100 - 30 = 70.
  EXPECT_EQ(TakeTold(), (Lines{"Fighter: damage by me", "Fighter: health 70"}));
  Rooms::Destroy(bot);
  // Destroying twice must do no harm; the other client gets to see one "destroyed" at the end.
  Rooms::Destroy(bot);
  EXPECT_TRUE(bot);  // until the end of the frame
  PlayFrame();
  EXPECT_FALSE(bot);
  PlayFrame();
  const int id = 1'000'001;
  // The last five notices of the other client. "made" has to come before the greeting that was
  // sent during creation.
  const Lines seen(other.seen.end() - 5, other.seen.end());
  EXPECT_EQ(seen, (Lines{"made: Fighter", "called: Greet! " + ToText(id), "called: SyncDamage! 30",
                         "called: SyncHealth! 70", "destroyed: " + ToText(id)}));

  // Objects can only be shared if their root has a NetworkView.
  EXPECT_FALSE(Rooms::Instantiate("Plain", Vec3(0), kNoTurn));
  EXPECT_FALSE(Rooms::Instantiate("Unknown", Vec3(0), kNoTurn));
}

// For example, two players shoot a monster at the same moment, and the first shot kills it.
TEST_F(RoomsInScenes, CallsToAnObjectThatWasJustDestroyedAreIgnoredWithoutAWarning) {
  EnterLobby();
  ASSERT_TRUE(Rooms::Create("room", {}));
  Play(0.1f);
  other.session.Join("room");
  Play(0.1f);
  const Ref<SceneObject> monster = Rooms::InstantiateForRoom("Fighter", Vec3(0), kNoTurn, {});
  Play(0.1f);
  TakeTold();
  // Records warnings from here on.
  const LogLines log(Log::Kind::Warning);
  const auto shoot = [&](int view) { return other.session.Call(view, "SyncDamage", {30.0f}, false); };
  const int view = monster->Get<NetworkView>()->Id();
  ASSERT_TRUE(shoot(view));  // arrives here too late
  // Sending and running the service by hand makes it handle the removal before the next shot
  // arrives.
  Rooms::Destroy(monster);
  Rooms::Send();
  service->Run();
  ASSERT_TRUE(shoot(view));        // even the service knows that it is gone
  ASSERT_TRUE(shoot(kSceneView));  // the menu has no such object
  Play(0.1f);
  EXPECT_EQ(TakeTold(), Lines{});
  // Only the view that this client never had causes a warning. The two shots at the destroyed
  // monster stay silent.
  EXPECT_EQ(log.With("Rooms:"),
            Lines{"Rooms: SyncDamage was called on the unknown view " + ToText(kSceneView) + "."});
}

TEST_F(RoomsInScenes, JoiningLoadsTheLevelBeforeDeliveringKeptMessages) {
  EnterLobby();
  ASSERT_TRUE(other.session.Create("room", {}));
  Play(0.1f);
  ASSERT_TRUE(other.session.LoadLevel("Arena"));
  const int avatar = other.Make("Fighter");
  // Kept for players who join later, like the call for the scene's object after it.
  other.session.Call(avatar, "SyncHealth", {40.0f}, true);
  other.session.Call(kSceneView, "SyncHealth", {25.0f}, true);
  Play(0.1f);

  ASSERT_TRUE(Rooms::Join("room"));
  while (Scenes::Active().name == "Menu") PlayFrame();
  // The level has just been loaded, and its own object exists, but nothing kept has been delivered
  // yet.
  EXPECT_EQ(TakeTold(), (Lines{"room joined ++-+", "weather: created"}));
  PlayFrame();  // the scene's first frame
  EXPECT_EQ(TakeTold(), Lines{"weather: started"});
  PlayFrame();
  // The other player's object is made only after the scene's first frame.
  EXPECT_EQ(TakeTold(), (Lines{"Fighter: created", "Fighter: started"}));
  Play(0.1f);
  // The kept health arrives after both objects have started, so 40 and 25 replace the initial 100.
  EXPECT_EQ(TakeTold(), (Lines{"Fighter: health 40", "weather: health 25"}));
  EXPECT_EQ(Rooms::FindView(avatar)->Get<Fighter>()->health, 40);

  // Only its controller can set the health. Calls with wrong arguments or unknown names are ignored.
  other.session.SendStream(avatar, {39.0f, std::string("more than is read")});
  other.session.SendStream(avatar, {std::string("no number")});
  other.session.Call(avatar, "SyncHealth", {std::string("full")}, false);
  other.session.Call(avatar, "Explode", {}, false);
  Play(0.1f);
  // Of the four messages only the first has an effect, and its surplus text is ignored.
  EXPECT_EQ(TakeTold(), Lines{"Fighter: stream 39"});

  // While the message queue is off, messages from the room wait, but leaving still works.
  Rooms::SetMessageQueue(false);
  other.session.Call(avatar, "SyncHealth", {30.0f}, false);
  Play(0.1f);
  EXPECT_EQ(TakeTold(), Lines{});
  Rooms::SetMessageQueue(true);
  // Turning the queue on delivers nothing by itself; the waiting call comes with the next frame.
  EXPECT_EQ(TakeTold(), Lines{});
  Play(0.1f);
  EXPECT_EQ(TakeTold(), Lines{"Fighter: health 30"});

  Rooms::SetMessageQueue(false);
  other.session.Call(avatar, "SyncHealth", {20.0f}, false);
  Play(0.1f);
  Rooms::Leave();
  Rooms::Leave();
  // Leaving takes effect once the service has answered. The second request changes nothing.
  EXPECT_TRUE(Rooms::InRoom());
  Play(0.1f);
  // The waiting call with health 20 is dropped along with the room. While changing from room to
  // lobby, the client is connected but not ready.
  EXPECT_EQ(TakeTold(), (Lines{"room left +---", "lobby joined +++-"}));
  EXPECT_EQ(FindAll<Fighter>().size(), 1u);  // the one that belongs to the scene
  EXPECT_FALSE(Rooms::FindView(avatar));
  EXPECT_TRUE(Rooms::FindView(kSceneView));
}

TEST_F(RoomsInScenes, TheRemainingPlayerBecomesMasterAndControlsItsObjects) {
  EnterLobby();
  other.session.Create("room", {});
  Play(0.1f);
  // This one belongs to the room and outlives its maker, while the avatar below goes when its
  // player leaves.
  const int bot = other.Make("Fighter", true);
  const int avatar = other.Make("Fighter");
  Play(0.1f);
  Rooms::Join("room");
  Play(0.1f);
  EXPECT_FALSE(Rooms::FindView(bot)->IsControlled());
  // A Ref turns false when its object is destroyed, which is checked after the player has left.
  const Ref<SceneObject> copy = &Rooms::FindView(avatar)->Owner();
  TakeTold();

  const PlayerPtr leaver = Rooms::FindPlayer(1);
  leaver->SetProperties({{"Kills", 5}});  // not allowed without being master: the old value returns
  EXPECT_EQ(Property(leaver->Table(), "Kills", 0), 5);
  Play(0.1f);
  EXPECT_EQ(Property(leaver->Table(), "Kills", 0), 0);

  other.session.Disconnect();
  Play(0.1f);
  EXPECT_EQ(TakeTold(), (Lines{"me master ++-+", "other left ++-+"}));
  EXPECT_TRUE(Rooms::IsMaster());
  EXPECT_FALSE(copy);
  EXPECT_TRUE(Rooms::FindView(bot)->IsControlled());
  // The player's data can still be read through a pointer that was kept.
  EXPECT_EQ(leaver->nickname, "other");
  // A copy is detached: it isn't local, has no number, and writing to its table leaves the real
  // player alone.
  Player kept(*Rooms::LocalPlayer());
  kept.SetProperties({{"Copied", true}});
  EXPECT_FALSE(kept.isLocal || kept.actorNumber || Rooms::LocalPlayer()->Table().Contains("Copied"));

  // The service ends: the match is over, and the next connection starts from scratch.
  service.reset();
  service = std::make_unique<LocalTransport>(clock);
  PlayFrame();
  EXPECT_EQ(TakeTold(), (Lines{"connection failed 3 ----", "room left ----", "disconnected ----"}));
  EXPECT_EQ(Rooms::LocalPlayer()->actorNumber, -1);
  // The new service refuses this ticket, so connecting fails and no lobby is joined.
  Rooms::SetTicket("me", "forged");
  EXPECT_TRUE(Rooms::Connect("1.0"));
  Play(0.1f);
  EXPECT_EQ(TakeTold(), Lines{"connect failed 5 ----"});
}

TEST_F(RoomsInScenes, NobodyIsDroppedWhileTheWholeProcessIsBlocked) {
  constexpr double kLong = 1000;  // seconds
  Scenes::Register("Large", [this] {
    // Time passes while the scene is loading, so a whole frame seems to last 1000 seconds. Further
    // down the clock jumps between frames instead.
    clock.Advance(kLong);
    Create("large").Add<Watcher>();
  });
  EnterLobby();
  Scenes::Load("Large");
  Play(0.1f);
  clock.Advance(kLong);
  Play(0.1f);
  EXPECT_EQ(TakeTold(), Lines{});
  EXPECT_TRUE(Rooms::InLobby());
}

TEST_F(RoomsInScenes, TheTutorialRunsWithoutAService) {
  EnterLobby();
  // Going offline ends the connection within the call, without waiting for a frame.
  Rooms::SetOffline(true);
  EXPECT_EQ(TakeTold(), Lines{"disconnected ----"});
  EXPECT_TRUE(Rooms::IsConnected() && Rooms::IsReady() && Rooms::IsMaster());
  EXPECT_FALSE(Rooms::InLobby() || Rooms::InRoom());
  Play(0.1f);
  EXPECT_EQ(TakeTold(), Lines{});

  RoomOptions options{1, {{"TimeRoom", 2'592'000}}, {"TimeRoom"}};
  // Without a service the room exists as soon as the call returns, but the notices come with the
  // next frame, as they would online.
  ASSERT_TRUE(Rooms::Create("tutorial", options));
  ASSERT_TRUE(Rooms::InRoom());
  EXPECT_EQ(Property(Rooms::Room()->properties, "TimeRoom", 0), 2'592'000);
  EXPECT_EQ(TakeTold(), Lines{});
  EXPECT_FALSE(Rooms::Create("another", options));
  const double start = Rooms::Time();
  EXPECT_GE(start, 10'000);
  PlayFrame();
  EXPECT_EQ(TakeTold(), (Lines{"room created ++-+", "room joined ++-+"}));
  Play(1);
  // One second of play plus the single frame of 0.02 s before it.
  EXPECT_NEAR(Rooms::Time() - start, 1.02, 0.05);

  const Ref<SceneObject> dummy = Rooms::Instantiate("Fighter", Vec3(0), kNoTurn);
  // The fighter has to start first, because starting sets the health to 100 and would undo the
  // hit.
  PlayFrame();
  dummy->Get<Fighter>()->Hit(10);
  EXPECT_EQ(dummy->Get<Fighter>()->health, 90);
  TakeTold();
  // Must not reset anything: the player stays in the room.
  Rooms::SetOffline(true);  // it already is
  EXPECT_TRUE(Rooms::InRoom());
  Rooms::Leave();
  Play(0.1f);
  // There is no lobby to return to, but the client remains connected and ready for another room.
  EXPECT_EQ(TakeTold(), Lines{"room left ++--"});
  EXPECT_FALSE(dummy);
  Rooms::Disconnect();
  EXPECT_EQ(TakeTold(), Lines{"disconnected ----"});
  // Disconnecting also ends the offline mode.
  EXPECT_FALSE(Rooms::IsOffline());
}

}
