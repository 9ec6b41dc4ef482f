// The menu with the real tournament service, whose answers can fail.
#include "game/menu/tournament/game_on_manager.h"

#include "engine/base/text.h"
#include "engine/net/http.h"
#include "game/match/rules/utility_helper.h"
#include "game/menu/tournament/mode_switch.h"
#include "game/menu/tournament/tournament_results.h"
#include "services/addresses.h"
#include "services/panels/panel.h"
#include "services/tournaments/game_key.h"
#include "services/tournaments/server.h"
#include "tests/game/menu/hub/menu_test.h"
#include "tests/support/computers_clock.h"
#include "tests/support/log_lines.h"

namespace {

constexpr int kCupsUniverse = 2;

TournamentTable WeeklyCups() {
  TournamentTable table;
  table.firstStart = DateTime(2024, 5, 13, 0, 0, 0, DateTime::Kind::Utc);
  table.plans = {{"Weekly Cup", "", "", "TDM", {kCupsUniverse}, {{"prize_gold", 1, 1}}}};
  return table;
}

// Runs the menu against a tournament server inside the test, with the test's clock and a database
// in memory. The handler first enrols the player, then counts requests for unclaimed prizes, and
// returns either the chosen failure or the server's answer, after the given delay. Since failing,
// failure and delay are read on each request, a test can break and restore the service at any
// point. The database and the table must be declared before the server, which is built from them.
class GameOnManagerTest : public MenuTest {
 protected:
  GameOnManagerTest() {
    Http::Mount(Addresses::Tournaments(), [this](const HttpRequest& request) {
      cups.Enroll(GameOnAPI::Instance()->PlayerToken(), login.playFabId);
      looks += request.query.Get("filterBy") == "unclaimed-prizes";
      // Every path begins with an empty text, so without the second condition, choosing no path
      // would make every request fail.
      const auto fails = request.path.starts_with(failing) && !failing.empty();
      HttpAnswer answer = fails ? failure : cups.Handle(request);
      answer.delay = delay;
      return answer;
    });
  }
  GameOnManager& Manager() { return *hub->gameOnManager; }
  // Enters a tournament as the menu's buttons do.
  void Join(const std::string& tournament, double end) {
    // An empty ID leads the player out of the tournament and back to the career.
    const auto join = [&](PlayerSettingsData::TournamentData& data) {
      data.currentTournament = tournament;
      data.dateEnd = end;
    };
    ModeSwitch::Start(hub, join, {kCupsUniverse});
    Play(7);
  }
  // In milliseconds, like the date in the profile: 19 May 2024 at 23:00 UTC is 1716159600 seconds,
  // hence 1716159600000.
  double EndOfCup() const {
    return DateTime(2024, 5, 19, 23, 0, 0, DateTime::Kind::Utc).UnixSeconds() * 1000;
  }

  TournamentTable table = WeeklyCups();
  Database cupData = Database::InMemory();
  TournamentServer cups{cupData, table, clock, {TournamentGameKey()}};
  std::string failing;  // beginning of the paths that fail
  HttpAnswer failure;
  double delay = 0;
  int looks = 0;  // how often the menu has asked for results
};

// The cases range from no connection at all to a well-formed answer with values of the wrong type.
// The last two share the status 409 and differ only in the body. Only the one about an ended match
// makes the game enter a new match instead of giving up.
const std::pair<const char*, HttpAnswer> kFailures[] = {
    {"gone", {.error = "no route"}},
    {"broken", {.status = 500}},
    {"nonsense", {.status = 200, .body = R"({"tournaments": 7, "matches": 7, "matchId": 7})"}},
    {"nothing", {.status = 204}},
    {"refused", {.status = 409, .body = "Not open yet"}},
    {"ended", {.status = 409, .body = "The match has ended"}}};

TEST_F(GameOnManagerTest, ATournamentIncludesItsStartButNotItsEnd) {
  GameOnManager::TournamentInfo cup;
  // The first step of the clock lands exactly on the start and the second exactly on the end, so
  // the two limits themselves are checked.
  cup.dateStart = clock.Utc() + TimeSpan::FromSeconds(1);
  cup.dateEnd = clock.Utc() + TimeSpan::FromSeconds(2);
  EXPECT_TRUE(cup.IsToCome());
  clock.Advance(1);
  EXPECT_TRUE(cup.IsRunning());
  clock.Advance(1);
  EXPECT_TRUE(cup.IsOver());
}

TEST_F(GameOnManagerTest, SummerTimeDoesntMoveATournament) {
  OpenMenu();
  const auto cup = Manager().currentTournamentInfo;
  const TimeSpan left = cup->UntilEnd();
  clock.SetZoneOffset(clock.ZoneOffset() + TimeSpan::FromHours(1));
  EXPECT_EQ(cup->UntilEnd(), left);
  EXPECT_EQ(kv_UtilityHelper::GetUnixTimestampMS(cup->dateEnd), EndOfCup())
      << "the date must be the same as the one that the profile stores";
}

TEST_F(GameOnManagerTest, AComputerWhoseClockIsWrongHasTheSameTournament) {
  OpenMenu();
  const auto cup = Manager().currentTournamentInfo;
  const double left = cup->UntilEnd().TotalSeconds();
  ComputersClock computer(clock);
  // A negative value sets the computer's clock back after the tournament is known. The time left
  // may differ by no more than a second.
  computer.SetForward(-3);
  EXPECT_NEAR(cup->UntilEnd().TotalSeconds(), left, 1);
}

TEST_F(GameOnManagerTest, TheMenuOpensDespiteFailuresOfTheService) {
  Start();
  login.UpdateDisplayName("Ann", true);
  Settings::SetInt("RookfallGDPRIsRead", 1);
  Play(0.3f);
  // Four steps with six failures each make 24 visits, and the menu must open within 4 seconds
  // every time.
  for (const char* step : {"/players/register", "/players/auth", "/tournaments", "/matches"}) {
    for (const auto& [name, answer] : kFailures) {
      SCOPED_TRACE(std::string(step) + " " + name);
      failing = step, failure = answer;
      Visit();
      Play(4);
      EXPECT_TRUE(IsMenuShown());
    }
  }
  failing.clear();
  for (const double seconds : {7.0, 1e9}) {  // a slow service, then one that never answers
    delay = seconds;
    Visit();
    // With a delay of 1e9 seconds no answer arrives during the test, so the menu must give up
    // waiting within these 19 seconds.
    Play(19);
    EXPECT_TRUE(IsMenuShown()) << seconds;
  }
  hub->OwnGame(1, GameMode::FFA);
  Play(4);
  EXPECT_EQ(Scenes::Active().name, "Dock");
}

TEST_F(GameOnManagerTest, TheMenuAppearsOnceTheTournamentIsKnown) {
  OpenMenu();
  delay = 3;
  ModeSwitch::Start(hub, [&](PlayerSettingsData::TournamentData& data) {
    data.currentTournament = "t-0";
    data.dateEnd = EndOfCup();
  });
  Play(3);
  ASSERT_FALSE(Manager().currentTournamentInfo);
  hub->HideLoading();  // as every way into the lobby does
  // At 5.6 seconds after the switch, the loading screen must still cover the menu in spite of
  // HideLoading. Another 8 seconds later it must be gone.
  Play(2.6f);
  EXPECT_TRUE(IsLoading());
  Play(8);
  EXPECT_FALSE(IsLoading());
}

TEST_F(GameOnManagerTest, AnOpenMenuShowsTheNextTournament) {
  // Moves the clock to one minute before the end of the cup. The 90 seconds of play then cross
  // that end while the menu is open.
  clock.Advance(EndOfCup() / 1000 - clock.Utc().UnixSeconds() - 60);
  OpenMenu();
  ASSERT_EQ(Manager().currentTournamentInfo->tournamentId, "t-0");
  Play(90);
  EXPECT_EQ(Manager().currentTournamentInfo->tournamentId, "t-1");
}

TEST_F(GameOnManagerTest, ThePlayersTournamentLoadsOnceTheServiceIsBack) {
  OpenMenu();
  Join("t-0", EndOfCup());
  failing = "/tournaments", failure = {.error = "no route"};
  MainSceneConnection::nextMatchId = 1;  // as "Next match" does
  Visit();
  Play(20);
  EXPECT_FALSE(Manager().currentTournamentInfo);
  Profile()->CurrentLoadout = 0;  // the menu can't know yet that the tournament doesn't allow this universe
  failing.clear();
  // An open menu must ask for the tournament again by itself within this time. Only then does it
  // learn the allowed universe and switch the loadout, and it must no longer go on to the match
  // that nextMatchId asked for 51 seconds earlier.
  Play(31);
  EXPECT_TRUE(Manager().currentTournamentInfo);
  EXPECT_EQ(Profile()->CurrentLoadout, kCupsUniverse);
  EXPECT_FALSE(Rooms::InRoom()) << "the player must stay in the menu";
  EXPECT_TRUE(Profile()->Tournament.TournamentMode());
}

TEST_F(GameOnManagerTest, ANewPlayerIsSignedInUnderTheirOwnName) {
  Settings::SetInt("RookfallGDPRIsRead", 1);
  Visit();
  Play(4);
  EXPECT_FALSE(IsLoading());
  EXPECT_FALSE(GameOnAPI::Instance()->PlayerRegistred());
  login.UpdateDisplayName("Ann", true);
  Play(0.1f);
  hub->_namePopupController->Owner().SetActive(false);
  hub->ConnectPhoton();
  Play(4);
  ASSERT_TRUE(Manager().currentTournamentInfo);
  EXPECT_EQ(Manager().currentTournamentInfo->title, "Weekly Cup");
  EXPECT_EQ(Manager().currentTournamentInfo->metadata->gameMode, "TDM");
  // Reads the name that the service has stored, or an empty text before the player is registered.
  // The name also carries the kill sign, so the checks only compare its beginning.
  const auto knownAs = [this] {
    auto row = cupData.Read("SELECT name FROM cup_players");
    return row.Next() ? row.Text(0) : "";
  };
  EXPECT_THAT(knownAs(), testing::StartsWith("Ann"));
  login.UpdateDisplayName("Bea", true);
  Play(0.1f);
  Rooms::SetNickname(" ");  // like when the menu is loaded again
  Visit();
  Play(4);
  EXPECT_THAT(knownAs(), testing::StartsWith("Bea"));
  Profile()->Progress.KillSign = "image_killsign_03";  // while the menu stays open
  Play(31);
  EXPECT_THAT(knownAs(), testing::StartsWith("Bea,image_killsign_03"));
}

TEST_F(GameOnManagerTest, AnExpiredTournamentLeadsBackToTheCareer) {
  const double over = clock.Utc().UnixSeconds() * 1000 - 1;
  const std::tuple<const char*, std::string, double, bool> cases[] = {
      {"runs", "t-0", EndOfCup(), true}, {"another", "t-7", EndOfCup(), false}, {"over", "t-0", over, false}};
  OpenMenu();
  const int own = Profile()->CurrentLoadout;
  // The checks below tell the two modes apart by their loadouts, so they would prove nothing if
  // these were the same.
  ASSERT_NE(own, kCupsUniverse);
  for (const auto& [name, tournament, end, stays] : cases) {
    SCOPED_TRACE(name);
    Join(tournament, end);
    EXPECT_EQ(Profile()->CurrentLoadout, stays ? kCupsUniverse : own);
    EXPECT_EQ(Profile()->Tournament.TournamentMode(), stays);
    // A tournament that the player was led out of is remembered here. One that goes on leaves this
    // empty.
    EXPECT_EQ(Profile()->Tournament.lastTournament, stays ? "" : tournament);
    EXPECT_TRUE(IsMenuShown());
    Join("", -1);
    EXPECT_EQ(Profile()->CurrentLoadout, own);
  }
}

TEST_F(GameOnManagerTest, AnEndedMatchIsEnteredAgain) {
  OpenMenu();
  Profile()->Loadouts.resize(2, Profile()->Loadouts.front());
  Join("t-0", EndOfCup());
  Settings::SetInt("showTournamentControlsInfo", 0);
  // No known match, a running one and an ended one must all lead into m-0, with exactly one call
  // of the first callback.
  for (const char* known : {"", "m-0", "m-ended"}) {
    SCOPED_TRACE(known);
    GameOnAPI::currentMatchId = known;
    failing = "/matches/m-ended", failure = {.status = 409, .body = "The match has ended"};
    int entered = 0, refused = 0;
    Manager().EnterMatch([&] { ++entered; }, [&] { ++refused; });
    Play(0.2f);
    EXPECT_EQ(entered, 1);
    EXPECT_EQ(refused, 0);
    EXPECT_EQ(GameOnAPI::currentMatchId, "m-0");
  }
  // The server doesn't know this match. Unlike an ended one, it isn't replaced by a new entry, so
  // the game has to refuse.
  GameOnAPI::currentMatchId = "m-9";
  int refused = 0;
  Manager().EnterMatch([] {}, [&] { ++refused; });
  Play(0.2f);
  EXPECT_EQ(refused, 1);
  hub->BattleNow();
  Play(0.2f);
  ASSERT_TRUE(Panel::Top()) << "the player must be told why no match begins";
  Panel::Top()->Choose(0);

  GameOnAPI::currentMatchId = "m-0";
  hub->BattleNow();
  Play(4);
  ASSERT_TRUE(Rooms::InRoom());
  EXPECT_EQ(Property<std::string>(Rooms::Room()->properties, Keys::GameModeKey), "TDM");
  for (const bool lineIsLost : {false, true}) {
    MainSceneConnection::nextMatchId = MainSceneConnection::currentMatchId;  // as "Next match" does
    if (lineIsLost) {
      Rooms::Disconnect();
      MainSceneConnection::IsDisconnected = true;
    }
    Rooms::Leave();
    Play(0.1f);
    Visit();
    Play(8);
    EXPECT_TRUE(Rooms::InRoom()) << lineIsLost;
  }
  auto attempts = cupData.Read("SELECT attempts FROM cup_entries");
  ASSERT_TRUE(attempts.Next());
  EXPECT_EQ(attempts.Int(0), 997);  // three of 1000 were used; entering the tournament itself costs none
}

TEST_F(GameOnManagerTest, EveryAnswerToAnEntryEitherStartsABattleOrFails) {
  OpenMenu();
  Join("t-0", EndOfCup());
  Manager().EnterMatch([] {}, [] { ADD_FAILURE(); });
  Play(0.2f);
  for (const char* step : {"/matches/m-0/enter", "/tournaments/t-0/enter"}) {
    for (const auto& [name, answer] : kFailures) {
      SCOPED_TRACE(std::string(step) + " " + name);
      failing = step, failure = answer;
      // The path of the match is only used if the game knows a match. Without one, it enters
      // through the tournament.
      GameOnAPI::currentMatchId = failing.starts_with("/matches") ? "m-0" : "";
      std::string outcome;
      Manager().EnterMatch([&] { outcome += "entered"; }, [&] { outcome += "refused"; });
      Play(0.2f);
      // An ended match leads to a new entry through the tournament, whose path doesn't fail in
      // this round.
      const bool isEnteredAnew = failing.starts_with("/matches") && name == std::string("ended");
      // Comparing the whole text also catches a callback that is called twice, or both of them, as
      // in "enteredrefused".
      EXPECT_EQ(outcome, isEnteredAnew ? "entered" : "refused");
      EXPECT_TRUE(IsMenuShown());
    }
  }
}

TEST_F(GameOnManagerTest, ResultsAppearBeforeTheNextTournamentIsOffered) {
  OpenMenu();
  Join("t-0", EndOfCup());
  Manager().EnterMatch([] {}, [] { ADD_FAILURE(); });
  Play(0.2f);
  clock.Advance(60);
  GameOnAPI::Instance()->SubmitScore("m-0", 50);
  Play(0.2f);
  clock.Advance(7 * 86400);
  Visit();  // returns the player to the career mode
  Play(8);

  delay = 1.5;  // longer than the menu needs to open
  // Tells what the player gets first after a visit. The offer waits in the queue for the turn of
  // the game modes, so once it has run, no result is holding it back. The answer "nothing" means
  // that neither has appeared in the given time.
  const auto comesFirst = [this](float seconds) {
    Visit();
    auto& result = AddPopup<PopupTournamentCompletedView>();
    result.badge = &result.Owner().AddChild("badge").Add<TournamentBadge>();
    Assemble(*result.badge);
    for (auto* button : {&result.ClaimButton, &result.GotItButton})
      *button = &result.Owner().AddChild("button");
    bool isOffered = false;
    PopupQueue::Add(PopupQueue::Turn::GameMode, [&] { isOffered = true; });
    Play(seconds);
    return isOffered ? "offer" : result.Owner().ActiveSelf() ? "result" : "nothing";
  };
  for (const char* step : {"/matches", "/matches/m-0"}) {
    for (const auto& [name, answer] : kFailures) {
      SCOPED_TRACE(std::string(step) + " " + name);
      failing = step, failure = answer;
      EXPECT_STREQ(comesFirst(9), "offer")
          << "offers must not wait for a result when the service has answered with an error";
    }
  }
  failing.clear();
  EXPECT_STREQ(comesFirst(9), "result");
  delay = 1e9;
  EXPECT_STREQ(comesFirst(40), "offer");
}

// The service accepts late scores for five minutes before it works out the results.
TEST_F(GameOnManagerTest, ResultsAppearInAnOpenMenu) {
  OpenMenu();
  Join("t-0", EndOfCup());
  Manager().EnterMatch([] {}, [] { ADD_FAILURE(); });
  Play(0.2f);
  clock.Advance(60);
  GameOnAPI::Instance()->SubmitScore("m-0", 50);
  Play(0.2f);
  clock.Advance(EndOfCup() / 1000 - clock.Utc().UnixSeconds() + 1);
  Visit();  // returns the player to the career mode
  Play(8);
  auto& result = AddPopup<PopupTournamentCompletedView>();
  result.badge = &result.Owner().AddChild("badge").Add<TournamentBadge>();
  Assemble(*result.badge);
  for (auto* button : {&result.ClaimButton, &result.GotItButton})
    *button = &result.Owner().AddChild("button");
  // By the end of this minute, the cup has been over for about 70 seconds and the service still
  // accepts scores, so there can't be a result. The jump of 300 seconds after it goes past the
  // five minutes.
  Play(60);
  EXPECT_FALSE(result.Owner().ActiveSelf());
  clock.Advance(300);
  delay = 12;  // three answers take longer than the time between two checks
  Play(70);
  EXPECT_TRUE(result.Owner().ActiveSelf());
  result.Close();
  Play(70);
  EXPECT_FALSE(result.Owner().ActiveSelf()) << "the results must appear only once";
}

TEST_F(GameOnManagerTest, TheMenuOnlyAsksForResultsWhileTheyMayCome) {
  OpenMenu();
  Join("t-0", EndOfCup());
  ModeSwitch::Start(hub, [](PlayerSettingsData::TournamentData& data) {  // the player leaves before the end
    // Must come before the ID is cleared, or there would be nothing left to keep.
    ModeSwitch::KeepLastTournament(data);
    data.currentTournament.clear();
  });
  Play(7);
  const int before = looks;
  Play(61);
  EXPECT_EQ(looks, before) << "the tournament is still running";
  clock.Advance(EndOfCup() / 1000 - clock.Utc().UnixSeconds() + 1);
  Play(300);
  // More than 8 requests in 300 seconds means about one every half minute. After 400 more seconds
  // without a result, the menu must have stopped asking.
  EXPECT_GT(looks, before + 8);
  Play(400);
  const int atLast = looks;
  Play(61);
  EXPECT_EQ(looks, atLast) << "the player has no results, because they haven't played";
}

TEST_F(GameOnManagerTest, AFailedRequestKeepsTheLastKnownPlace) {
  OpenMenu();
  Join("t-0", EndOfCup());
  Manager().EnterMatch([] {}, [] { ADD_FAILURE(); });
  Play(0.2f);
  clock.Advance(60);
  GameOnAPI::Instance()->SubmitScore("m-0", 50);
  for (const char* broken : {"", "/matches"}) {
    failing = broken, failure = {.error = "no route"};
    Manager().GetLeaderboard({}, 0, 25);
    Play(0.2f);
    ASSERT_TRUE(Manager().leaderboardInfo) << broken;
    EXPECT_EQ(Manager().leaderboardInfo->currentPlayer->score, 50);
  }
  failing = "/matches/m-0/leaderboard";  // after the player's next match
  Visit();
  Play(4);
  ASSERT_TRUE(Manager().leaderboardInfo);
  EXPECT_EQ(Manager().leaderboardInfo->currentPlayer->score, 50);
  failing.clear();
  clock.Advance(7 * 86400);
  Visit();  // leads back into the career, where the next cup is on offer
  Play(8);
  EXPECT_EQ(Manager().currentTournamentInfo->tournamentId, "t-1");
  EXPECT_FALSE(Manager().leaderboardInfo);
}

TEST_F(GameOnManagerTest, NamesContainTheKillSignAndItsColour) {
  OpenMenu();
  Profile()->Progress.KillSign = "image_killsign_03";
  Profile()->Progress.KillSignColor = "00D390";
  // Characters such as the comma, which separates the parts, are removed, and a name with nothing
  // left becomes Player777. A long name is sent without the kill sign, and its length is counted
  // in characters: the Cyrillic name has 17, though 33 bytes in UTF-8, and keeps the sign, while
  // the last one has 25 and loses it.
  const std::pair<const char*, const char*> cases[] = {
      {"Ann", "Ann,image_killsign_03,00D390"},
      {"<A:n,n>", "Ann,image_killsign_03,00D390"},
      {"{}$", "Player777,image_killsign_03,00D390"},
      {"Александра Ночная", "Александра Ночная,image_killsign_03,00D390"},
      {"A name of twenty-five all", "A name of twenty-five all"}};
  for (const auto& [name, told] : cases) {
    Rooms::SetNickname(name);
    EXPECT_EQ(GameOnAPI::NickName(), told);
  }
  // A text without a colour is read with 00D390.
  const auto read = GameOnManager::TournamentNicknameData::DeserializeJson("Ann,sign");
  EXPECT_EQ(read.NickName + read.KillSignImgName + read.KillSignColor, "Annsign00D390");
}

TEST_F(GameOnManagerTest, FiftyChangesOfModeLeakNothing) {
  OpenMenu();
  const auto change = [this](int times) {
    // Even steps enter the tournament and odd ones leave it, so an even number of changes ends in
    // the career and the counts can be compared. The first two changes may create parts that stay,
    // but the next 48 must add none.
    for (int i = 0; i < times; ++i) Join(i % 2 ? "" : "t-0", EndOfCup());
    return FindAll<Component>().size();
  };
  const std::size_t parts = change(2);
  const LogLines warnings(Log::Kind::Warning);
  EXPECT_EQ(change(48), parts);
  EXPECT_TRUE(IsMenuShown());
  EXPECT_THAT(warnings.With(""), testing::IsEmpty());
}

}
