/*
 * Starts matches from the menu, as a quick match or as an own game, and checks which room the
 * player ends up in. The other player's client hosts the room to be found. Seconds of play let the
 * hub, the lobby and the rooms service exchange their messages, and then the static state of Rooms
 * and the active scene show the outcome. Tests with several rounds leave the room and load the
 * menu again between them, because rooms and scenes carry over from round to round.
 */
#include "engine/base/clock.h"
#include "game/account/connection_popups.h"
#include "game/menu/tournament/tournament_popups.h"
#include "tests/game/menu/hub/menu_test.h"

namespace {

class MatchmakingTest : public MenuTest {
 protected:
  // Shortens the room's name to the part before the first underscore, so "PellinorRoom 2_8"
  // becomes "PellinorRoom 2". A name without an underscore stays whole, as find() then returns
  // npos. " made" is added if this player is the master, which tells a new room from one that a
  // connected host had opened before.
  static std::string Entered() {
    const RoomInfo* room = Rooms::Room();
    return !room ? "none" : room->name.substr(0, room->name.find('_')) + (Rooms::IsMaster() ? " made" : "");
  }
  // Describes an open free-for-all room on the Dock, and lets `changes` override or add single
  // properties.
  static RoomOptions Options(const Properties& changes = {}) {
    RoomOptions options;
    options.properties = {{Keys::GameModeKey, std::string("FFA")},
                          {Keys::SceneNameKey, std::string("Dock")},
                          {Keys::RoomClosed, false},
                          {Keys::Tournament, false},
                          {Keys::MasterLevel, 1}};
    Merge(options.properties, changes);
    // The keys are collected after merging, so that the lobby also lists properties which only
    // `changes` contains. Matchmaking sees a room through that list.
    for (const auto& [key, value] : options.properties) options.lobbyKeys.push_back(key);
    return options;
  }
  // With a win on record, an own game may join other rooms. Without this call it opens a closed
  // one, as NewPlayersPlayInClosedRooms shows.
  void BeExperienced() { manager.SetStatistics("NumOfWins", 1); }
};

TEST_F(MatchmakingTest, BattleJoinsASuitableRoomOrCreatesOne) {
  struct Case {
    const char* what;
    Properties changes;
    // Whether a quick match joins this room, and whether an own match does (on the same map, free for all).
    bool joins, joinsOwnGame;
  };
  // The host's room has the default name "PellinorRoom 1_7", so it is on map 1, which the own game
  // asks for. The lowest int is a trap for the comparison of levels: subtracting it from a
  // player's level of 1 doesn't fit into an int.
  const Case cases[] = {
      {"fitting", {}, true, true},
      {"closed", {{Keys::RoomClosed, true}}, false, false},
      {"a tournament's", {{Keys::Tournament, true}}, false, false},
      {"in teams", {{Keys::GameModeKey, std::string("TDM")}}, true, false},
      {"against monsters", {{Keys::GameModeKey, std::string("GV")}}, false, false},
      {"without a mode", {{Keys::GameModeKey, Value()}}, true, true},
      {"with a senseless level", {{Keys::MasterLevel, std::numeric_limits<int>::min()}}, true, true},
      {"with a closing of another type", {{Keys::RoomClosed, std::string("yes")}}, true, true},
  };
  OpenMenu();
  BeExperienced();
  for (const Case& one : cases) {
    for (const bool ownGame : {false, true}) {
      SCOPED_TRACE(std::string(one.what) + (ownGame ? ", own game" : ""));
      const RoomOptions options = Options(one.changes);
      InviteOther(&options);
      if (ownGame) {
        hub->OwnGame(1, GameMode::FFA);
      } else {
        hub->BattleNow();
      }
      Play(3);
      EXPECT_TRUE(Rooms::InRoom());
      // The host is still connected and master of the room they opened. So this player is master
      // only if no room was joined and a new one was made.
      EXPECT_EQ(!Rooms::IsMaster(), ownGame ? one.joinsOwnGame : one.joins);
      // Both players go before the next round, so that neither is still in a room. Visit() then
      // builds a new menu and hub, and the four seconds let its loading screen disappear.
      Rooms::Leave();
      other.reset();
      Play(0.1f);
      Visit();
      Play(4);
    }
  }
}

TEST_F(MatchmakingTest, PlayersInTheMenuAreInNoMatch) {
  OpenMenu();
  // Sets the room name by hand, so the test needs no real match.
  login.SetPlayerLastRoomName("a match");
  Play(0.1f);
  Game friendly = Player("Bob");
  // Asks the backend as a friend would, since the friend's view counts here and not the local
  // state.
  const auto told = [&] {
    return friendly.Result("userOnlineStatusEXT", {{"playFabId", login.playFabId}}).get<std::string>();
  };
  EXPECT_THAT(told(), testing::HasSubstr("a match"));
  // Nothing but loading the menu again happens between the two answers, so this must be what
  // removes the room's name.
  Visit();
  Play(4);
  EXPECT_THAT(told(), testing::Not(testing::HasSubstr("a match")));
}

TEST_F(MatchmakingTest, LateAnswersDontPreventAMatch) {
  OpenMenu();
  for (const float seconds : {0.0f, 4.0f}) {  // until the service creates the room
    SCOPED_TRACE(seconds);
    hub->BattleNow();
    while (!IsLoading()) PlayFrame();
    // While `rooms` is null, the frame hook of MenuTest doesn't run the server, so requests stay
    // unanswered. The server itself lives on in `slow` and answers once it is put back, after no
    // time in the first round and after four seconds in the second.
    auto slow = std::move(rooms);
    hub->ShowUI();  // like after the account has loaded
    Play(seconds);
    rooms = std::move(slow);
    Play(4);
    EXPECT_NE(Scenes::Active().name, "Menu");
    Rooms::Leave();
    Play(0.1f);
    Visit();
    Play(4);
  }
}

TEST_F(MatchmakingTest, AMatchStartsWhateverOpensOrClosesInTheMeantime) {
  OpenMenu();
  AddPopup<PopupLostConnectionView>();
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"a failure, which uncovers the menu", [this] { hub->ShowPopupLostConnection(); }},
      {"no loader can show", [] { MainSceneConnection::IsDisconnected = true; }},
  };
  for (const auto& [name, happens] : cases) {
    SCOPED_TRACE(name);
    hub->BattleNow();
    while (Scenes::Active().name == "Menu" && !Rooms::InRoom()) happens(), PlayFrame();
    // Once more with the room already entered, before the three seconds in which the match has to
    // load.
    happens();
    Play(3);
    EXPECT_NE(Scenes::Active().name, "Menu");
    // This flag is static and outlives the scene, so it must be reset for the next round and for
    // other tests.
    MainSceneConnection::IsDisconnected = false;
    Rooms::Leave();
    Play(0.1f);
    Visit();
    Play(4);
  }
}

TEST_F(MatchmakingTest, NextMatchKeepsTheMapAndMode) {
  OpenMenu();
  BeExperienced();
  hub->OwnGame(2, GameMode::TDM);
  Play(3);
  ASSERT_TRUE(Rooms::InRoom());
  // Equal ids make the next hub start a match on its own: no BattleNow or OwnGame follows below.
  // They are set before leaving, so that the menu finds them when it loads.
  MainSceneConnection::nextMatchId = MainSceneConnection::currentMatchId;  // as "Next match" does
  Rooms::Leave();
  Play(0.1f);
  Visit();
  Play(6);
  ASSERT_TRUE(Rooms::InRoom());
  EXPECT_EQ(Property<std::string>(Rooms::Room()->properties, Keys::GameModeKey), "TDM");
  EXPECT_EQ(Property<std::string>(Rooms::Room()->properties, Keys::SceneNameKey), "Roofs");
}

TEST_F(MatchmakingTest, NextMatchRepeatsTheModeOfAFriendsRoom) {
  OpenMenu();
  BeExperienced();
  const RoomOptions monsters = Options({{Keys::GameModeKey, std::string("GV")}}), battle = Options();
  InviteOther(&monsters);
  // Moving the client out of `other` keeps this host connected, as the next InviteOther() replaces
  // `other`.
  const auto friendly = std::move(other);
  Rooms::Join("PellinorRoom 1_7");
  Play(0.5f);
  hub->Owner().SetActive(false);  // as during a match
  // An ordinary free-for-all room as a temptation. A plain quick match would take it and never a
  // "GV" room, so the mode at the end proves that the friend's mode was repeated.
  InviteOther(&battle, "PellinorRoom 1_8");
  hub->Owner().SetActive(true);
  MainSceneConnection::nextMatchId = MainSceneConnection::currentMatchId;  // as "Next match" does
  Rooms::Leave();
  Play(6);
  ASSERT_TRUE(Rooms::InRoom());
  EXPECT_EQ(Property<std::string>(Rooms::Room()->properties, Keys::GameModeKey), "GV");
}

TEST_F(MatchmakingTest, TheRoomClosestToThePlayersLevelIsJoined) {
  OpenMenu();
  BeExperienced();
  Profile()->Progress.CurrentLevel = 10;
  // For a player of level 10, the levels 12 and 2 are 2 and 8 away. The farther room is opened
  // first, so taking simply the first one would fail the test.
  const RoomOptions near = Options({{Keys::MasterLevel, 12}}), far = Options({{Keys::MasterLevel, 2}});
  InviteOther(&far);
  const auto first = std::move(other);
  InviteOther(&near, "PellinorRoom 2_8");
  Play(0.5f);  // the lobby's list is only updated from time to time
  hub->BattleNow();
  Play(3);
  EXPECT_EQ(Entered(), "PellinorRoom 2");
}

TEST_F(MatchmakingTest, ACustomGameOnMapOneDoesntJoinMapTen) {
  OpenMenu();
  BeExperienced();
  const RoomOptions options = Options();
  // "PellinorRoom 10" begins with "PellinorRoom 1", so comparing only the beginning of the names
  // would join the wrong map. The scene property is the Dock in both cases and can't tell them
  // apart.
  InviteOther(&options, "PellinorRoom 10_7");
  hub->OwnGame(1, GameMode::FFA);
  Play(3);
  EXPECT_EQ(Entered(), "PellinorRoom 1 made");
}

TEST_F(MatchmakingTest, NewPlayersPlayInClosedRooms) {
  OpenMenu();
  const RoomOptions options = Options();
  // A room on the wanted map which an experienced player could join. BeExperienced() is left out
  // on purpose.
  InviteOther(&options, "PellinorRoom 2_8");
  const auto host = std::move(other);
  // The second client stays in the lobby, to see the list of rooms as an outsider.
  InviteOther();
  hub->OwnGame(2, GameMode::FFA);
  Play(1);
  ASSERT_TRUE(Rooms::InRoom());
  EXPECT_EQ(Entered(), "PellinorRoom 2 made");
  // The second map of BuildMenu gives both scene names, and entry 1 of its room times {300, 600}
  // gives the 600.
  EXPECT_EQ(Sorted(Rooms::Room()->properties),
            (std::map<std::string, std::string>{{"CustomSceneName", "The Roofs"},
                                                {"FirstBlood", "0"},
                                                {"GameMode", "FFA"},
                                                {"LevelName", "Roofs"},
                                                {"MasterLevel", "1"},
                                                {"MatchLobby", ToText(false)},
                                                {"RoomClosed", ToText(true)},
                                                {"TimeRoom", "600"},
                                                {"Tournament", ToText(false)},
                                                {"Waiting", ToText(true)}}));
  EXPECT_EQ(Rooms::Room()->maximum, 8);
  // The lobby's list shows all properties of this room, except the one for the first kill.
  EXPECT_EQ(other->session.List().size(), 2u);
  EXPECT_EQ(other->session.List().back().properties.Size(), 9u);
  EXPECT_EQ(Scenes::Active().name, "Menu");
  Play(2);  // long enough to show the loading screen
  EXPECT_EQ(Scenes::Active().name, "Roofs");
}

TEST_F(MatchmakingTest, MonsterMatchesHaveFourPlaces) {
  OpenMenu();
  hub->OwnGame(1, GameMode::GV);
  Play(1);
  ASSERT_TRUE(Rooms::InRoom());
  EXPECT_EQ(Rooms::Room()->maximum, 4);
}

TEST_F(MatchmakingTest, WithoutAMapNoMatchStarts) {
  OpenMenu();
  // BuildMenu has only three maps, so number 7 doesn't exist. The flag must be down afterwards, or
  // the hub would still count as searching.
  hub->OwnGame(7, GameMode::FFA);
  Play(3);
  EXPECT_FALSE(hub->RoomIsCheking);
  // The scene could be loaded, but its title is "TEST", and a quick match doesn't pick such a map.
  hub->m_scenes = {{"TEST", "Dock", {}}};
  hub->BattleNow();
  Play(3);
  EXPECT_TRUE(Rooms::InLobby());
  EXPECT_TRUE(IsMenuShown());
}

TEST_F(MatchmakingTest, TournamentMatchesCanStartUntilEightMinutesBeforeTheEnd) {
  struct Case {
    double minutesLeft;
    int showControls;
    const char* popup;
  };
  // The limit of eight minutes lies between 7.9 and 8.1. With 8.1 minutes left, the setting
  // decides whether the controls are explained first or no popup appears.
  const Case cases[] = {{0, 1, "finished"}, {7.9, 1, "expired"}, {8.1, 1, "controls"}, {8.1, 0, ""}};
  OpenMenu();
  Profile()->Tournament.currentTournament = "cup";
  auto& finished = AddPopup<PopupTournamentFinishedView>();
  auto& expired = AddPopup<PopupTournamentExpiredView>();
  auto& controls = AddPopup<PopupTournamentControlsView>();
  for (const Case& one : cases) {
    SCOPED_TRACE(one.popup);
    auto tournament = std::make_shared<GameOnManager::TournamentInfo>();
    tournament->dateEnd = Store().UtcNow() + TimeSpan::FromMinutes(one.minutesLeft);
    hub->gameOnManager->currentTournamentInfo = tournament;
    Settings::SetInt("showTournamentControlsInfo", one.showControls);
    hub->BattleNow();
    // The names are joined, so two popups at once would fail as well. No frame is played before,
    // which means that BattleNow() has to open the popup directly.
    std::string shown;
    if (finished.Owner().ActiveSelf()) shown += "finished";
    if (expired.Owner().ActiveSelf()) shown += "expired";
    if (controls.Owner().ActiveSelf()) shown += "controls";
    EXPECT_EQ(shown, one.popup);
    PopupManager::Instance()->CloseAllPopups();
  }
  clock.Advance(20);  // Custom games begin even after that, and if the tournament can't be entered.
  hub->OwnGame(1, GameMode::FFA);
  Play(1);
  EXPECT_TRUE(Rooms::InRoom());
}

}
