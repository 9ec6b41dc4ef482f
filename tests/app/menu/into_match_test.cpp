// A player tries to enter a match while everything goes wrong: the connection, the services' answers, and the
// rooms of others.
#include "app/service_host.h"
#include "app/services.h"
#include "content/match/maps.h"
#include "engine/base/random.h"
#include "engine/net/http.h"
#include "engine/scene/application.h"
#include "engine/scene/frame.h"
#include "engine/storage/files.h"
#include "services/rooms/client.h"
#include "tests/app/menu/in_menu.h"
#include "tests/services/rooms/bare_clients.h"

namespace {

// Replaces the arenas with empty scenes, because these tests have no fights.
struct BareArenas : WorldTest {
  BareArenas() {
    // InMenu's base is constructed before InMenu itself, so these empty scenes are registered
    // before RegisterContent runs.
    for (const MatchMap& map : MatchMaps()) Scenes::Register(map.scene, [] {});
  }
};

// The backend, the tournament service and the room server all run inside the test, which can
// therefore delay, refuse or replace them at a chosen moment.
class IntoMatchTest : public InMenu<BareArenas>, public testing::WithParamInterface<int> {
 protected:
  IntoMatchTest() {
    Mount("/backend", &ServiceHost::AnswerBackend);
    Mount("/tournaments/v1", &ServiceHost::AnswerTournaments);
    StartServices({kServer, {}, false});
    // The server is looked up at each call, so a connection made after LoseLines reaches the new
    // server and not the destroyed one.
    Rooms::SetService([this] { return rooms_->Open(); });
    Rooms::SetPreferredRegion(Region::eu);
    Frame::At(Phase::Messages, [this] {
      // The server runs before the player's client receives, so its replies can arrive in the same
      // frame.
      rooms_->Run();
      if (stranger_) OpenRoom();
      Rooms::Receive();
    });
    Frame::At(Phase::Sending, Rooms::Send);
  }

  static bool IsInMenu() { return Scenes::Active().name == "MainScene"; }

  // Presses the first available button that leads towards a match.
  static void PressOn() {
    // The order is a priority: if both btnReconnect and btnBattle can be pressed, the lost
    // connection comes first. At most one button is pressed per call, because a press can change
    // what is on the screen.
    for (const char* button :
         {"btnReconnect", "btnOk", "btnStart", "btnBattle", "btnClose", "btnGoOn", "Close"}) {
      if (CanPress(button)) return Press(button);
    }
  }
  static void TurnBack() {
    for (const char* button : {"btnGoOn", "btnBack", "btnClose"}) {
      if (CanPress(button)) return Press(button);
    }
  }

  void LetSomethingHappen() {
    // Each value from 8 on presses a button that leads onwards, so the player makes progress more
    // often than any single disturbance happens.
    switch (dice_.Below(0, 14)) {
      case 0:
        return LoseLines();
      case 1:
        // Mount copies the delay into each answer, so this affects later requests but not answers
        // already given.
        return void(delay_ = dice_.Between(0.0f, 12.0f));
      case 2:
        return void(isReached_ = !isReached_);
      case 3:
        return Own::Store().GetCombinedInfo();
      case 4:
        return Pause(!isPaused_);
      case 5:
        // Replaces an earlier stranger, if there is one. The new one isn't connected yet: OpenRoom
        // does that step by step in the following frames.
        return void(stranger_ = std::make_unique<BareClient>(clock, "Zoe"));
      case 6:
        return stranger_.reset();
      case 7:
        return TurnBack();
      default:
        return PressOn();
    }
  }
  // Ends only the disturbances that would last. The stranger stays, and so does whatever page or
  // popup is open; the player has to cope with them.
  void CalmDown() {
    delay_ = 0;
    isReached_ = true;
    Pause(false);
  }

  // Leaves the match, sometimes through "Next match", and sometimes because the connection is lost.
  void GoHome() {
    // The factor decides between no next match and the same one again: a current id of 3 gives 0
    // or 3.
    MainSceneConnection::nextMatchId = dice_.Below(0, 2) * MainSceneConnection::currentMatchId;
    MainSceneConnection::IsDisconnected = dice_.Below(0, 3) == 0;
    // The flag and the real state of the connection must agree, because the menu finds both when
    // it loads.
    MainSceneConnection::IsDisconnected ? Rooms::Disconnect() : Rooms::Leave();
    Play(0.1f);
    Scenes::Load("MainScene");
    Play(0.1f);
  }

  // The same seed repeats the same sequence of events, so a failed run can be repeated by its
  // parameter.
  Random dice_{static_cast<std::uint64_t>(GetParam())};

 private:
  static constexpr const char* kServer = "http://server:1";

  void Mount(const std::string& path, HttpAnswer (ServiceHost::*answer)(const HttpRequest&)) {
    Http::Mount(kServer + path, [this, answer](const HttpRequest& request) {
      // Without a connection the host never sees the request, so nothing changes there. The error
      // is delayed like any other answer.
      HttpAnswer given = isReached_ ? (host_.*answer)(request) : HttpAnswer{.error = "no route"};
      given.delay = delay_;
      return given;
    });
  }
  std::unique_ptr<LocalRoomServer> NewRooms() const {
    return std::make_unique<LocalRoomServer>(clock, [](auto...) { return true; });
  }
  void LoseLines() {
    // The stranger's session was opened on the old server, so it has to go before that server is
    // destroyed.
    stranger_.reset();
    rooms_ = NewRooms();
  }
  void Pause(bool paused) {
    // Tells the application only about real changes; CalmDown can thus call this when nothing is
    // paused.
    if (std::exchange(isPaused_, paused) != paused) Application::SetPaused(paused);
  }
  // Opens a room of another player, who never starts the match in it.
  void OpenRoom() {
    // Called in each frame while there is a stranger: the first state leads to a connection, the
    // lobby to a room, and in all other states the session only gets its turn.
    auto& session = stranger_->session;
    if (session.GetState() == RoomSession::State::Off) {
      wire::Hello hello;
      hello.application = Own::Login().PhotonAppId;
      hello.version = Application::VersionText() + "_Universal";
      hello.region = Region::eu;
      hello.username = "Zoe";
      session.Connect(rooms_->Open(), hello);
    } else if (session.GetState() == RoomSession::State::Lobby) {
      RoomOptions options{8, {{"LevelName", std::string("Kestrun")}, {"GameMode", std::string("FFA")}}, {}};
      options.lobbyKeys = {"LevelName", "GameMode"};
      session.Create("PellinorRoom 1_1", options);
    }
    stranger_->Turn();
  }

  ServiceHost host_{Files::PlayerFolder() / "services", LoadEconomy(), {}};
  std::unique_ptr<LocalRoomServer> rooms_ = NewRooms();
  // Declared after rooms_ and so destroyed before it, in the same order as in LoseLines.
  std::unique_ptr<BareClient> stranger_;
  float delay_ = 0;
  bool isReached_ = true, isPaused_ = false;
};

TEST_P(IntoMatchTest, PlayersGetIntoAMatchWhateverHappensInTheMeantime) {
  EnterMenu("Ann");
  for (int match = 0; match < 4; ++match) {
    SCOPED_TRACE(match);
    // Ends as soon as a match is entered, or after 25 events, which take at most 50 seconds of
    // play.
    for (int events = 0; events < 25 && IsInMenu(); ++events) {
      LetSomethingHappen();
      Play(dice_.Between(0.02f, 2.0f));
    }
    CalmDown();
    // Once all is calm, a minute with one press per second must be enough, whatever state the
    // events have left behind.
    for (int seconds = 0; seconds < 60 && IsInMenu(); ++seconds) {
      PressOn();
      Play(1);
    }
    ASSERT_FALSE(IsInMenu());
    GoHome();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, IntoMatchTest, testing::Range(0, 8));

}
