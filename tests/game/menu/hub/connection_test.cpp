/*
 * Tests how the menu connects players to the rooms: on a first visit, on the way back from a
 * match, after a lost connection and after the tutorial. Each test enters the menu with Visit,
 * lets time run with Play and checks which page or scene has appeared. Those about returning
 * players open the menu once and then load another scene.
 */
#include "tests/game/menu/hub/menu_test.h"

namespace {

class ConnectionTest : public MenuTest {};

TEST_F(ConnectionTest, NewPlayersGiveConsentAndANameBeforeConnecting) {
  Visit();
  auto& consent = hub->_protectionRegulationPopupController->View();
  auto& name = hub->_namePopupController->View();
  EXPECT_TRUE(hub->LoadingPrefab->ActiveSelf());
  Play(4);
  EXPECT_TRUE(consent.Owner().ActiveSelf());
  EXPECT_TRUE(consent.newUser);
  EXPECT_FALSE(IsLoading());

  consent.OnGDPREnd.Raise(true);
  EXPECT_TRUE(name.Owner().ActiveSelf());
  // Consent alone must not start the connection, because the name is still missing.
  EXPECT_FALSE(Rooms::IsConnecting());
  login.UpdateDisplayName("Ann", true);
  Play(0.1f);
  hub->ConnectPhoton();
  name.Owner().SetActive(false);
  Play(4);
  EXPECT_TRUE(Rooms::InLobby());
  EXPECT_TRUE(IsMenuShown());
  EXPECT_TRUE(hub->careerGO->Active() && !hub->tournamentGO->Active());
  EXPECT_EQ(Rooms::LocalPlayer()->nickname, "Ann");
}

TEST_F(ConnectionTest, ReturningPlayersSeeTheMenu) {
  OpenMenu();
  Scenes::Load("Dock");
  Play(0.1f);
  Visit();
  EXPECT_TRUE(hub->_menuHUDController->Owner().ActiveSelf());
  EXPECT_TRUE(IsLoading());
  Play(3);
  EXPECT_TRUE(IsMenuShown());

  Scenes::Load("Dock");
  Play(0.1f);
  MainSceneConnection::nextMatchId = 2;  // the match that the player requested last hasn't started yet
  Visit();
  Play(4);
  EXPECT_EQ(Scenes::Active().name, "Roofs");
}

// Players may continue with a button other than the one in the popup for the lost connection.
TEST_F(ConnectionTest, TheNextMatchStartsAfterALostConnection) {
  OpenMenu();
  Scenes::Load("Dock");
  Play(0.1f);
  Rooms::Disconnect();
  MainSceneConnection::IsDisconnected = true;
  // The requested match must survive the lost connection and start without an answer to a popup.
  MainSceneConnection::nextMatchId = 2;
  Visit();
  Play(6);
  EXPECT_EQ(Scenes::Active().name, "Roofs");
}

// In the tutorial, the player has another name and profile.
TEST_F(ConnectionTest, TheMenuConnectsAgainAfterTheTutorial) {
  OpenMenu();
  Scenes::Load("Dock");
  Play(0.1f);
  // These three lines imitate what the tutorial leaves behind: offline rooms, a foreign nickname
  // and no profile. The menu has to replace all three.
  Rooms::SetOffline(true);
  Rooms::SetNickname("Player 1");
  Store().SetPlayerSettings(nullptr);
  Visit();
  Play(4);
  EXPECT_TRUE(Rooms::InLobby());
  EXPECT_TRUE(IsMenuShown());
  EXPECT_EQ(Rooms::LocalPlayer()->nickname, "Ann");
}

}
