#include "game/menu/hub/lost_connection.h"

#include "engine/net/http.h"
#include "game/account/connection_popups.h"
#include "game/account/own.h"
#include "tests/game/menu/hub/menu_test.h"

namespace {

class LostConnectionTest : public MenuTest {};

TEST_F(LostConnectionTest, ALostConnectionShowsItsNumberAndIsRestored) {
  OpenMenu();
  auto& view = AddPopup<PopupLostConnectionView>();
  auto& controller = view.Owner().Add<PopupLostConnectionController>();
  controller.SetView(view);
  controller.mainSceneConnection = hub;
  view.Title = &Child<class Text>(view.Owner(), "Title");

  Rooms::Disconnect();
  MainSceneConnection::LastDisconnectCause = 1040;
  hub->ShowPopupLostConnection();
  EXPECT_EQ(view.Title->text, "ERROR 1040 .");
  MainSceneConnection::LastDisconnectCause = 0;
  hub->ShowPopupLostConnection();
  EXPECT_EQ(view.Title->text, "ERROR 1040 .") << "the popup is already open, so its text must not change";

  view.OnBtnReconnect();
  EXPECT_FALSE(view.Owner().ActiveSelf());
  Play(4);
  EXPECT_TRUE(IsMenuShown());
  EXPECT_TRUE(Rooms::InLobby());
}

TEST_F(LostConnectionTest, ALostConnectionIsReportedAndRestored) {
  OpenMenu();
  auto& popup = AddPopup<PopupLostConnectionView>();
  hub->RoomIsCheking = true;
  hub->LoadingPrefab->SetActive(true);
  rooms.reset();
  Play(0.1f);
  EXPECT_TRUE(popup.Owner().ActiveSelf());
  EXPECT_FALSE(IsLoading());  // the loading screen would cover the popup's button
  EXPECT_GT(MainSceneConnection::LastDisconnectCause, 0);
  EXPECT_FALSE(hub->RoomIsCheking);

  rooms = NewServer();
  popup.Owner().SetActive(false);
  hub->Reconnection(0);
  Play(4);
  EXPECT_TRUE(Rooms::InLobby());
  EXPECT_TRUE(IsMenuShown());
}

// The account is used in a newer game, so the rooms service has closed this game's connection.
TEST_F(LostConnectionTest, NothingCoversTheMessageThatTheAccountIsInUse) {
  OpenMenu();
  const auto& lost = AddPopup<PopupLostConnectionView>();
  AddPopup<PopupAlreadyLoggedInView>().Show();
  rooms.reset();
  Play(0.1f);
  EXPECT_FALSE(Rooms::IsConnected());
  EXPECT_FALSE(lost.Owner().ActiveSelf());
}

TEST_F(LostConnectionTest, MenuNewsAppearEvenIfTheClientReconnectsByItself) {
  OpenMenu();
  auto& popup = AddPopup<PopupLostConnectionView>();
  int shown = 0;
  hub->OnMenuShown.Add([&shown] { ++shown; });
  hub->ShowPopupLostConnection();
  popup.Owner().SetActive(false);
  hub->Reconnection(0);
  Play(4);
  EXPECT_TRUE(IsMenuShown());
  EXPECT_EQ(shown, 1);
}

TEST_F(LostConnectionTest, PlayersDroppedWhileIdleReconnectAutomatically) {
  struct Opened : MainSceneConnection {
    using MainSceneConnection::WhenConnectionFailed;
  };
  OpenMenu();
  auto& popup = AddPopup<PopupLostConnectionView>();
  Rooms::Disconnect();
  ((*hub).*&Opened::WhenConnectionFailed)(static_cast<int>(Cause::Crowded));
  Play(4);
  EXPECT_TRUE(Rooms::InLobby());
  EXPECT_FALSE(popup.Owner().ActiveSelf());
}

// The service has ended the session while the player is in the menu.
TEST_F(LostConnectionTest, ChangesAreStoredAfterTheSessionHasEndedInTheMenu) {
  OpenMenu();
  data.Run("DELETE FROM tickets");
  for (const char* progress : {R"({"CurrentLevel":6})", R"({"CurrentLevel":7})"}) {
    manager.SetUserData("Progress", progress, true);
    Play(0.1f);
    ASSERT_FALSE(manager.IsClientAuthenticated());
  }
  Play(8);
  EXPECT_TRUE(Rooms::InLobby());
  EXPECT_TRUE(IsMenuShown());
  auto stored = data.Read("SELECT text FROM user_data WHERE key = 'Progress'");
  ASSERT_TRUE(stored.Next());
  EXPECT_THAT(stored.Text(0), testing::HasSubstr(R"("CurrentLevel":7)"));
}

// The popup appears because the player was searching for someone when the session ended.
TEST_F(LostConnectionTest, ALoadingScreenDoesntCoverTheMessageThatTheSessionHasEnded) {
  OpenMenu();
  const auto& lost = AddPopup<PopupLostConnectionView>();
  data.Run("DELETE FROM tickets");
  login.GetAnotherAccountInfo("Bob", {}, {});
  for (int tenth = 0; tenth < 80; ++tenth, Play(0.1f)) ASSERT_FALSE(IsLoading());
  EXPECT_TRUE(lost.Owner().ActiveSelf());
}

// The computer slept during a match, for so long that its session has ended.
TEST_F(LostConnectionTest, AComputerThatWakesUpDoesntEndTheGameOnAnotherDevice) {
  OpenMenu();
  Rooms::Disconnect();
  data.Run("DELETE FROM tickets");
  Game tablet = SignInOn("tablet");
  const auto hasEnded = [&] {
    return tablet.Result("checkAlreadyLoggedIn", {{"sessionTicket", tablet.ticket}});
  };
  login.CheckInvitation([](const auto&) {});
  Play(0.1f);
  ASSERT_FALSE(manager.IsClientAuthenticated());
  Visit();
  Play(4);
  EXPECT_EQ(hasEnded(), false);
  hub->Reconnection(0);  // "Connect again"
  Play(4);
  EXPECT_EQ(hasEnded(), true);
}

// The server is updated while the game runs. The old game could still enter the rooms, but would be alone
// there.
class ServerUpdateTest : public LostConnectionTest {
 protected:
  ServerUpdateTest() {
    Http::Mount("http://service", [this](const HttpRequest& request) { return Reply(Read(request)); });
    BackendClient::SetShared(std::make_unique<BackendClient>("http://service"));
  }
  ~ServerUpdateTest() override {
    BackendClient::SetShared(nullptr);
    Http::Mount("http://service", {});
  }
  HttpAnswer Reply(const BackendRequest& asked) {
    const bool isForVersion = JsonText(asked.arguments).find("getVersion") != std::string::npos;
    isSilent |= asked.operation == silentFrom;
    if (isSilent || (isForVersion && !tellsVersion)) return {.error = "lost"};
    const std::string answer = JsonText(Json(backend->Handle(asked)));
    if ((isForVersion || asked.operation == "RealtimeTicket") && std::exchange(isUpdated, false)) {
      options.applicationVersion += ".1";
      backend.emplace(data, economy, clock, dice, options);
    }
    return {.status = 200, .body = answer};
  }
  void ComeBack(float seconds) {
    Rooms::Disconnect();
    hub->Reconnection(0);
    Play(seconds);
  }
  bool IsOnTheWay() const { return Rooms::IsConnecting() || Rooms::IsConnected(); }

  BackendOptions options = Options();
  std::optional<BackendServer> backend{std::in_place, data, economy, clock, dice, options};
  bool isUpdated = false;  // updates the server after the next answer that leads back to the rooms
  bool tellsVersion = true;
  std::string silentFrom;  // starting with the first request of this name, the service doesn't answer
  bool isSilent = false;
};

TEST_F(ServerUpdateTest, ReconnectingDuringAnUpdateShowsTheNewVersion) {
  OpenMenu();
  auto& update = AddPopup<PopupNewUpdateView>();
  ComeBack(4);
  EXPECT_TRUE(Rooms::InLobby());
  EXPECT_FALSE(update.Owner().ActiveSelf());
  isUpdated = true;
  ComeBack(4);
  EXPECT_FALSE(IsOnTheWay());
  EXPECT_TRUE(update.Owner().ActiveSelf());
}

TEST_F(ServerUpdateTest, ReconnectingFailsIfTheServersVersionIsUnknown) {
  OpenMenu();
  auto& lost = AddPopup<PopupLostConnectionView>();
  tellsVersion = false;
  ComeBack(35);
  EXPECT_FALSE(IsOnTheWay());
  EXPECT_TRUE(lost.Owner().ActiveSelf());
  EXPECT_FALSE(IsLoading());
  tellsVersion = true;
  lost.Owner().SetActive(false);
  ComeBack(4);
  EXPECT_TRUE(Rooms::InLobby());
}

// Whichever request is the first without an answer.
TEST_F(ServerUpdateTest, AServerSilentDuringSignInLeadsBackToTheMenuLater) {
  OpenMenu();
  auto& lost = AddPopup<PopupLostConnectionView>();
  KeepAcrossScenes(lost.Owner());
  for (const char* operation : {"Login", "GetAccountInfo", "Catalog", "RealtimeTicket", "PlayerData"}) {
    SCOPED_TRACE(operation);
    Rooms::Disconnect();
    Rooms::SetNickname("");
    Store().Reset();
    login.ReloginNeeded = true;
    silentFrom = operation;
    Visit();
    Play(45);
    ASSERT_TRUE(isSilent);
    EXPECT_TRUE(lost.Owner().ActiveSelf());
    EXPECT_FALSE(IsLoading());
    silentFrom.clear();
    isSilent = false;
    Application::SetPaused(true);  // like after checking the connection in another program
    Application::SetPaused(false);
    Play(4);
    EXPECT_FALSE(IsLoading());  // the loading screen would cover the popup's button
    lost.Owner().SetActive(false);
    hub->Reconnection(0);
    Play(4);
    EXPECT_TRUE(IsMenuShown());
    EXPECT_TRUE(Profile());
    EXPECT_EQ(Rooms::LocalPlayer()->nickname, "Ann");
  }
}

// The questions stay on the screen, even if someone else takes the suggested name in the meantime.
TEST_F(ServerUpdateTest, QuestionsStayOpenIfTheConnectionIsLostOnTheFirstVisit) {
  silentFrom = "PlayerData";
  Visit();
  auto& lost = AddPopup<PopupLostConnectionView>();
  const auto connectAgain = [&] {
    EXPECT_TRUE(lost.Owner().ActiveSelf());
    lost.Owner().SetActive(false);
    hub->Reconnection(0);
    Play(4);
    EXPECT_FALSE(IsLoading());
    EXPECT_FALSE(Rooms::IsConnected());
  };
  Play(45);
  silentFrom.clear();
  isSilent = false;
  connectAgain();
  auto& consent = hub->_protectionRegulationPopupController->View();
  ASSERT_TRUE(consent.Owner().ActiveSelf());
  consent.OnContinueClick();
  Play(1);
  hub->ShowPopupLostConnection();
  connectAgain();
  auto& name = hub->_namePopupController->View();
  ASSERT_TRUE(name.Owner().ActiveSelf());
  name.OnSignInButtonClick();
  Play(4);
  EXPECT_TRUE(IsMenuShown());
  EXPECT_TRUE(Profile());
}

// The service is told about the end of the old squad before it hears of the next one.
TEST_F(ServerUpdateTest, ASquadThatEndedDuringAnOutageBlocksNoInvitations) {
  Game bob = Player("Bob");
  OpenMenu();
  const auto seen = [&] { return JsonText(bob.Result("checkInvitation")); };
  const auto gatherAndEnd = [&] {
    login.InvitePlayer(bob.id, "squad");
    Play(0.1f);
    bob.Result("acceptInvitation", {{"inviter", Own::Id()}});
    isSilent = true;
    login.ResetInvitation(true, false, false, false, {}, false, false, Own::Id());
    Play(35);
    EXPECT_THAT(seen(), testing::HasSubstr("accepted"));
    isSilent = false;
  };
  gatherAndEnd();
  Play(2);
  EXPECT_EQ(seen(), "null");

  gatherAndEnd();
  login.InvitePlayer(bob.id, "next squad");
  Play(2);
  EXPECT_THAT(seen(), testing::AllOf(testing::HasSubstr("next squad"), testing::HasSubstr("invited")));
}

// The message that the guest has left arrives late. By then, the host has freed the place and invites them
// again.
TEST_F(ServerUpdateTest, GuestsWhoLeftDuringAnOutageSeeNewInvitations) {
  Game bob = Player("Bob");
  OpenMenu();
  const Json guest{{"playFabId", Own::Id()}, {"room", "squad"}};
  const Json place{
      {"inviter", bob.id}, {"allSockets", false}, {"socket1", true}, {"socket2", false}, {"socket3", false}};
  bob.Result("invitePlayer", guest);
  login.CheckInvitation([](const auto&) {});
  Play(0.1f);
  login.AcceptInvitation(bob.id);
  Play(0.1f);
  isSilent = true;
  login.ResetInvitation(false, true, false, false, {}, false, true, bob.id);
  Play(35);
  bob.Result("resetInvitation", place);
  bob.Result("invitePlayer", guest);
  isSilent = false;
  Play(2);
  EXPECT_THAT(JsonText(bob.Result("checkInvitation")), testing::HasSubstr(Own::Id()));
}

// The service no longer knows the player, for example after a restart without its data.
TEST_F(LostConnectionTest, AnExpiredSignInIsReportedAndRenewed) {
  OpenMenu();
  auto& popup = AddPopup<PopupLostConnectionView>();
  data.Run("DELETE FROM tickets");
  login.CheckInvitation([](const auto&) {});
  Play(0.1f);
  ASSERT_FALSE(PlayFabManager::Instance()->IsClientAuthenticated());
  Rooms::Disconnect();
  hub->CheckConnection(false);
  Play(1);
  EXPECT_TRUE(popup.Owner().ActiveSelf());
  EXPECT_FALSE(IsLoading());
  popup.Owner().SetActive(false);
  hub->Reconnection(0);
  Play(4);
  EXPECT_TRUE(Rooms::InLobby());
}

TEST_F(LostConnectionTest, APauseDisconnectsUntilTheGameResumes) {
  OpenMenu();
  Application::SetPaused(true);
  EXPECT_FALSE(Rooms::IsConnected());
  Application::SetPaused(false);
  Play(0.2f);
  EXPECT_TRUE(Rooms::InLobby());

  Rooms::Disconnect();
  Rooms::SetNickname(" ");  // nobody has signed in yet
  Application::SetPaused(true);
  Application::SetPaused(false);
  Play(0.2f);
  EXPECT_FALSE(Rooms::IsConnected());
}

}
