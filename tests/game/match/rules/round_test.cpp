/*
 * Checks a round from its start to its stored result. The fixture registers a scene that builds
 * the match objects, so that each EnterMatch gives a new match in the same room. The first tests
 * follow the clock, the closing of the room and the change of master through the room's
 * properties. The later ones end a round with FinishMatch and compare the menu's results, the
 * known statistics and what a second device gets from the service. Those about tournaments also
 * answer the game's web requests themselves, to see which reports are repeated.
 */
#include "engine/net/http.h"
#include "engine/storage/resources.h"
#include "engine/time/time.h"
#include "game/account/tournament/game_on_api.h"
#include "game/match/bots/monster_waves.h"
#include "game/match/event_handler.h"
#include "game/match/match_results_info.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/round_time.h"
#include "game/match/rules/setting_propiertis.h"
#include "services/addresses.h"
#include "services/panels/panel.h"
#include "tests/game/match/room_test.h"

namespace {

// Holds the current match through references, which BuildMatch sets again each time the scene is
// loaded. The listeners stay for the whole test, so ends adds up the rounds of all its matches.
class RoundTest : public RoomTest {
 protected:
  RoundTest() {
    Scenes::Register("Splash", [] {});
    Scenes::Register("Dock", [this] { BuildMatch(); });
    kv_EventHandler::OnRoundTime.Add([this](const std::string& text) { told = text; });
    kv_EventHandler::OnRoundEnd.Add([this] { ++ends; });
  }
  void BuildMatch() {
    SceneObject& root = Create("match");
    gameManager = &root.Add<kv_GameManager>();
    // The value is copied while the scene is built, so a test must set isTutor before it loads the
    // scene.
    gameManager->IsTutor = isTutor;
    round = &root.Add<kv_RoundTime>();
    round->trainingMatchHint = &Create("hint");
    round->trainingMatchHint->SetActive(false);
    menu = &root.Add<kv_RoomMenu>();
    menu->SetEnabled(false);  // the tests fill its lists
  }
  void EnterMatch() {
    Scenes::Load("Dock");
    Play(0.1f);
    // The result object must exist before a round ends, and a new one keeps the results of two
    // matches apart.
    menu->MatchResults = std::make_shared<MatchResultsInfo>();
  }
  // The length is given in seconds. The room starts open, so a test can see when the round closes
  // it.
  static Properties Round(int seconds, const char* mode = "FFA") {
    return {{Keys::TimeRoomKey, seconds}, {Keys::GameModeKey, std::string(mode)}, {Keys::RoomClosed, false}};
  }
  static bool IsClosed() { return Property<bool>(OfRoom(), Keys::RoomClosed); }

  bool isTutor = false;
  Ref<kv_GameManager> gameManager;
  Ref<kv_RoundTime> round;
  Ref<kv_RoomMenu> menu;
  std::string told;
  int ends = 0;
};

TEST_F(RoundTest, TheMasterStartsTheRoundAndClosesTheRoomAMinuteLater) {
  Start();
  Profile()->Progress.TrainingCompleted = true;
  MeetInRoom(true, Round(120));
  EnterMatch();
  Play(5);
  // Loading alone doesn't start the clock: until SetReady, the room has no start time and the full
  // two minutes are shown.
  EXPECT_FALSE(OfRoom().Contains(Keys::StartTimeRoomKey));
  EXPECT_FALSE(IsClosed());
  EXPECT_EQ(told, "02:00");

  round->SetReady(true);
  Play(0.5f);
  // The time left is rounded up: after 0.5 s, 119.5 s still show as 02:00, and after 1.5 s, 118.5
  // s show as 01:59.
  EXPECT_EQ(told, "02:00");
  Play(1);
  EXPECT_EQ(told, "01:59");
  // The round is now 59.5 s old, and the next step brings it to 60.5 s, past the minute.
  Play(58);
  EXPECT_FALSE(IsClosed());
  Play(1);
  EXPECT_TRUE(IsClosed());

  Play(59);
  EXPECT_EQ(ends, 0);
  EXPECT_TRUE(Own::Store().match) << "the match needs its profile until its end";
  Play(1);
  EXPECT_EQ(told, "00:00");
  EXPECT_TRUE(menu->IsFinish);
  EXPECT_FALSE(Own::Store().match);
  // The game with the slowest clock still needs the bots in its list.
  EXPECT_TRUE(gameManager->BotCanSpawn());
  // The clock reached zero about a second and a half ago. By now the end has been announced and
  // the bots are no longer allowed.
  Play(1.1f);
  EXPECT_FALSE(gameManager->BotCanSpawn());
  EXPECT_EQ(ends, 1);
}

TEST_F(RoundTest, ANewMasterContinuesTheRound) {
  Start();
  Profile()->Progress.TrainingCompleted = true;
  MeetInRoom(false, Round(300));
  EnterMatch();
  round->SetReady(true);
  Play(1);
  EXPECT_EQ(round->TimeSinceRoundStart(), 0);  // nobody has started the round

  // The property holds a float, so the time is rounded to one here, and the later comparison can
  // be exact.
  const auto start = static_cast<float>(Rooms::Time());
  other.session.SetRoomProperties({{Keys::StartTimeRoomKey, start}, {Keys::RoomClosed, true}});
  Play(9.5f);
  // Of 300 s, 290.5 s are left, which are rounded up to 291 s, or 04:51.
  EXPECT_EQ(told, "04:51");
  other.session.Leave();
  Play(1);
  EnterMatch();  // still waiting for the match to begin
  EXPECT_TRUE(Rooms::IsMaster());
  round->SetReady(true);
  Play(0.1f);
  // The new master must keep the start time it finds. If it set its own, the clock would jump back
  // to 05:00 for everyone.
  EXPECT_EQ(Property<float>(OfRoom(), Keys::StartTimeRoomKey), start);
  EXPECT_TRUE(IsClosed());
  EXPECT_EQ(told, "04:50");
}

TEST_F(RoundTest, TeamsCanScoreEvenIfTheFirstMasterLeftWhileLoading) {
  MeetInRoom(false, Round(300, "TDM"));
  EnterMatch();
  gameManager->Owner().Add<kv_SettingPropiertis>();
  // The setup runs here while the other client is still the master, and it leaves only afterwards.
  Play(0.1f);
  other.session.Leave();
  Play(0.1f);
  PlayerProperties::PostTeamScore(Team::Delta, 10);
  PlayerProperties::PostTeamScore(Team::Recon, 20);
  // Both scores must exist by now and count from 0, whoever was the master during the setup.
  EXPECT_EQ(Property<int>(OfRoom(), Keys::Team1Score), 10);
  EXPECT_EQ(Property<int>(OfRoom(), Keys::Team2Score), 20);
}

TEST_F(RoundTest, NobodyCanJoinANewPlayersMatch) {
  MeetInRoom(true, Round(300));
  EnterMatch();
  round->SetReady(true);
  // The profile hasn't completed the training, so the room closes at once and not after a minute.
  EXPECT_TRUE(IsClosed());
  EXPECT_FALSE(round->trainingMatchHint->ActiveSelf());
  round->TryToShowTrainingMatchHint();
  EXPECT_TRUE(round->trainingMatchHint->ActiveSelf());
  round->trainingMatchHint->SetActive(false);
  // The hint appears once per match; a second request must leave it hidden.
  round->TryToShowTrainingMatchHint();
  EXPECT_FALSE(round->trainingMatchHint->ActiveSelf());
}

TEST_F(RoundTest, TheHintAboutBotsIsntShownAgainstMonsters) {
  MeetInRoom(true, Round(300, "GV"));
  EnterMatch();
  round->SetReady(true);
  EXPECT_TRUE(IsClosed());
  round->TryToShowTrainingMatchHint();
  EXPECT_FALSE(round->trainingMatchHint->ActiveSelf());
}

TEST_F(RoundTest, AnExpiredRoundEndsTenSecondsAfterLoading) {
  MeetInRoom(false, Round(5));
  other.session.SetRoomProperties({{Keys::StartTimeRoomKey, static_cast<float>(Rooms::Time())}});
  // The round of 5 s is over before the scene has even loaded.
  Play(10);
  EnterMatch();
  round->SetReady(true);
  Play(9);
  // A player who arrives late still gets ten seconds in the match: after 9 s it goes on, after
  // 10.5 s it has ended.
  EXPECT_EQ(ends, 0);
  Play(1.5f);
  EXPECT_EQ(ends, 1);

  EnterMatch();
  round->SetReady(true);
  // An explicit end doesn't wait for those ten seconds.
  round->FinishRoundNow();
  Play(0.1f);
  EXPECT_EQ(ends, 2);
}

TEST_F(RoundTest, AgainstMonstersTheClockCountsUpAndAFullRoomCloses) {
  Start();
  Profile()->Progress.TrainingCompleted = true;
  MeetInRoom(true, Round(3600, "GV"));
  EnterMatch();
  round->SetReady(true);
  Play(5.5f);
  // Time that counts up is rounded down, so 5.5 s show as 00:05.
  EXPECT_EQ(told, "00:05");
  EXPECT_FALSE(IsClosed());
  // Players who have left keep their places.
  gameManager->PlayersLeft.resize(6, std::make_shared<class Player>());
  // Six players who left and two who are present fill eight places. The room closes after 6.5 s,
  // long before the minute is over.
  Play(1);
  EXPECT_TRUE(IsClosed());
}

TEST_F(RoundTest, AFullSquadIsInItsMatchWhileItLoads) {
  Properties room = Round(3600, "GV");
  room[Keys::MatchLobby] = true;
  MeetInRoom(true, room);
  // With the two clients from MeetInRoom, six guests make a squad of eight.
  for (const char* guest : {"c", "d", "e", "f", "g", "h"}) Join(guest);
  EnterMatch();
  // SetReady hasn't been called yet: a full squad's room must close during loading, or it would
  // still look like a squad that gathers players.
  EXPECT_TRUE(IsClosed());
  EXPECT_FALSE(IsSquadGathering(OfRoom()));
}

TEST_F(RoundTest, TheTutorialHasItsOwnRoom) {
  isTutor = true;
  EnterMatch();
  EXPECT_TRUE(Rooms::IsOffline());
  ASSERT_TRUE(Rooms::InRoom());
  EXPECT_EQ(Rooms::LocalPlayer()->nickname, "Player 1");
  round->SetReady(true);
  Play(20);
  // The tutorial has no time limit that would end it after 20 s.
  EXPECT_EQ(ends, 0);

  isTutor = false;  // matches need other players
  // The match leaves for the first scene by itself here. EnterMatch would then write to a menu
  // that is gone.
  Scenes::Load("Dock");
  Play(0.1f);
  EXPECT_EQ(Scenes::Active().name, "Splash");
}

// --- the result of a match ---

class RoundStatisticsTest : public RoundTest {
 protected:
  // Sets the total experience that each level needs: 100 for level 2, 130 for level 3 and 5000 for
  // level 4.
  RoundStatisticsTest() {
    CatalogItem levels;
    levels.ItemId = "levels";
    levels.Tags = {"ScoresToLevelUp"};
    levels.CustomData = R"({"2": 100, "3": 130, "4": 5000})";
    economy.items.push_back(levels);
    economy.Index();
  }
  // Plays one match to its end with the given list of places, best first. Repeated calls stay in
  // the same room, but each loads the scene again and so has its own results.
  void FinishMatch(const std::string& mode, int score, const std::vector<std::string>& places) {
    clock.Advance(60);  // the service only accepts as many matches as can be played in the time
    if (!Rooms::InRoom()) MeetInRoom(true);
    // The mode must be in the room before the scene loads, because the new match reads it from
    // there.
    Rooms::SetRoomProperties({{Keys::GameModeKey, mode}});
    EnterMatch();
    Rooms::LocalPlayer()->SetProperties({{Keys::ScoreKey, score}, {Keys::KillsKey, 3}, {Keys::DeathsKey, 2}});
    for (const std::string& name : places) {
      // These entries aren't the players of the room: they have a nickname, and a leader other
      // than Ann also has one point more than she. Her place is therefore found by her name.
      menu->Playerlist.push_back(std::make_shared<class Player>());
      menu->Playerlist.back()->nickname = name;
      if (name == places.front() && name != "Ann")
        menu->Playerlist.back()->SetProperties({{Keys::ScoreKey, score + 1}});
    }
    // The own team's score is compared with a fixed 50, so 51 wins, 50 is a draw and 49 loses.
    menu->Team_1_Score = teamScore;
    menu->Team_2_Score = 50;
    round->SetReady(true);
    round->FinishRoundNow();
    Play(0.1f);
  }
  int Known(const char* statistic) { return PlayFabManager::Instance()->GetStatistics(statistic); }

  int teamScore = 0;
};

TEST_F(RoundStatisticsTest, PlacesDecideRatingAndWins) {
  struct Case {
    const char* mode;
    int score, teamScore;
    std::vector<std::string> places;
    int rating, wins, losses;
  };
  // The first three places earn 15, 10 and 5 points of rating, but only the first is a win. With a
  // score of 0, even the first place loses against others; alone, it still wins. A draw between
  // teams changes nothing.
  const Case cases[] = {
      {"FFA", 40, 0, {"Ann", "Bo", "Cy"}, 15, 1, 0},
      {"FFA", 40, 0, {"Bo", "Ann", "Cy"}, 10, 0, 1},
      {"FFA", 40, 0, {"Bo", "Cy", "Ann"}, 5, 0, 1},
      {"FFA", 40, 0, {"Bo", "Cy", "Di", "Ann"}, 0, 0, 1},
      {"FFA", 0, 0, {"Ann", "Bo"}, 0, 0, 1},
      {"FFA", 0, 0, {"Ann"}, 15, 1, 0},
      {"TDM", 40, 51, {}, 15, 1, 0},
      {"TDM", 40, 50, {}, 0, 0, 0},
      {"TDM", 40, 49, {}, 0, 0, 1},
  };
  Start();
  for (const Case& one : cases) {
    SCOPED_TRACE(std::string(one.mode) + " " + std::to_string(&one - cases));
    // Sets the values known to this game back to 0, so that each case shows only its own change.
    for (const char* name : {"Rating", "NumOfWins", "NumOfLesions"}) Store().CommitStatistics(name, 0);
    teamScore = one.teamScore;
    FinishMatch(one.mode, one.score, one.places);
    EXPECT_EQ(menu->MatchResults->Rating, one.rating);
    EXPECT_EQ(Known("Rating"), one.rating);
    EXPECT_EQ(Known("NumOfWins"), one.wins);
    EXPECT_EQ(Known("NumOfLesions"), one.losses);
  }
  Game stored = SignInOn("phone");
  // The service has added up all nine matches: 15 + 10 + 5 + 15 + 15 makes 60 points of rating,
  // and 9 times 3 makes 27 kills.
  EXPECT_EQ(stored.Statistic("Rating"), 60);
  EXPECT_EQ(stored.Statistic("NumOfWins"), 3);
  EXPECT_EQ(stored.Statistic("NumOfKills"), 27);
}

TEST_F(RoundStatisticsTest, ExperienceRaisesSeveralLevelsAtOnce) {
  Start();
  Profile()->Progress.CurrentLevel = 1;
  Profile()->Progress.Experience = 90;
  FinishMatch("FFA", 45, {"Ann"});
  // 90 + 45 makes 135, which passes both 100 and 130, so the player goes from level 1 to 3 in one
  // match.
  EXPECT_EQ(Profile()->Progress.CurrentLevel, 3);
  EXPECT_EQ(menu->MatchResults->OldLevel, 1);
  EXPECT_EQ(menu->MatchResults->BoostExperienceLateActivation, 90);
  FinishMatch("FFA", 0, {"Ann"});  // a score of 0 counts as 1
  EXPECT_EQ(Profile()->Progress.Experience, 136);
  const auto stored = SignInOn("phone").Stored<PlayerSettingsData::PlayerProgress>("Progress");
  EXPECT_EQ(stored.CurrentLevel, 3);
  EXPECT_EQ(stored.Experience, 136);
}

// Players may close the game without leaving the results by their button.
TEST_F(RoundStatisticsTest, NewWeaponsAreStoredTogetherWithTheLevel) {
  Resources::Add("Configs/Universes",
                 std::make_shared<TextResource>(R"([{"Name": "KESTRUN", "Tags": ["Kestrun"]}])"));
  CatalogItem& rifle = economy.items.front();
  rifle.Tags.emplace_back("Kestrun");
  Json data = Json::parse(rifle.CustomData);
  // The 110 points of the match reach level 2, which needs 100, so this weapon is unlocked by the
  // result itself.
  data["LevelToUnlock"] = 2;
  rifle.CustomData = data.dump();
  Start();
  Profile()->Progress.CurrentLevel = 1;
  FinishMatch("FFA", 110, {"Ann"});
  // Signing in on a second device shows what the service has stored, without any step in the
  // results menu.
  const auto stored = SignInOn("phone").Stored<std::vector<WeaponState>>("Weapons");
  const auto gun = std::ranges::find(stored, data["GunID"].get<int>(), &WeaponState::GunID);
  ASSERT_NE(gun, stored.end());
  EXPECT_TRUE(gun->JustUnlocked);
}

// The menu loads the profile again, so the wins must be stored before.
TEST_F(RoundStatisticsTest, TournamentWinsAreSavedImmediately) {
  Start();
  Profile()->Tournament.currentTournament = "cup";
  Profile()->Tournament.dateEnd = 4e12;
  FinishMatch("FFA", 40, {"Ann", "Bo"});
  EXPECT_EQ(menu->MatchResults->TournamentScore, 40);
  EXPECT_TRUE(menu->MatchResults->forceFinish);
  // A win in a tournament has its own statistic and doesn't count among the normal wins.
  EXPECT_EQ(Known("TNM_NumOfWins"), 1);
  EXPECT_EQ(Known("NumOfWins"), 0);
  Game stored = SignInOn("phone");
  EXPECT_EQ(stored.Stored<PlayerSettingsData::TournamentData>("Tournament").winsForSkins, 1);
  EXPECT_EQ(stored.Statistic("TNM_NumOfWins"), 1);

  FinishMatch("GV", 40, {"Ann"});
  EXPECT_FALSE(menu->MatchResults->forceFinish) << "the player has died, and nobody has left";
}

TEST_F(RoundStatisticsTest, TournamentScoresAreReportedUntilTheServiceAnswers) {
  std::vector<std::string> reports;
  int status = 500;
  Http::Mount(Addresses::Tournaments(), [&](const HttpRequest& request) {
    if (request.path == "/players/auth")
      return HttpAnswer{.status = 200, .body = R"({"sessionApiKey": "key", "sessionId": "session"})"};
    // The key is noted before the answer is chosen, so rejected reports are counted too. Only
    // reports get the status under test; signing in and reading the ranks succeed.
    if (request.method == "PUT") reports.push_back(request.Header("Idempotency-Key"));
    if (request.method == "PUT" && status != 200) return HttpAnswer{.status = status};
    return HttpAnswer{.status = 200, .body = R"({"score": 40, "currentPlayer": {"rank": 7, "score": 40}})"};
  });
  Start();
  Profile()->Tournament.currentTournament = "cup";
  Profile()->Tournament.dateEnd = 4e12;
  Profile()->Progress.tournamentToken = "token";
  ASSERT_TRUE(GameOnAPI::Instance()->PlayerRegistred());
  GameOnAPI::Instance()->AuthenticatePlayer({"Ann", {}}, {}, {});
  Play(0.1f);
  // The match already has an id, so it doesn't have to enter the tournament first.
  GameOnAPI::currentMatchId = "m-0";
  std::set<std::string> matches;
  // After 500, 429 and 0 the report is repeated, after the others it isn't. 401 comes last because
  // the step after the loop continues with its unsent report.
  for (const auto& [answer, isTheLast] : {std::pair(500, false),
                                          {429, false},
                                          {0, false},
                                          {400, true},
                                          {404, true},
                                          {409, true},
                                          {401, true}}) {
    reports.clear();
    status = answer;
    FinishMatch("FFA", 40, {"Ann", "Bo"});
    // A minute leaves time for repeats, so exactly one report means that the game has stopped
    // trying.
    Play(60);
    EXPECT_EQ(reports.size() == 1, isTheLast) << answer;
    EXPECT_FALSE(menu->MatchResults->LeaderboardInfo);
    EXPECT_EQ(Panel::Top() != nullptr, isTheLast && answer != 401)
        << answer << ": the player must be told if the match doesn't count";
    // Closes the message, so that the next answer starts without one.
    if (Panel::Top()) Panel::Top()->Choose(0);
    status = 200;
    Play(10);
    // Once the service answers again, a report that was still being repeated gets through and
    // brings the ranks.
    EXPECT_EQ(menu->MatchResults->LeaderboardInfo.has_value(), !isTheLast) << answer;
    EXPECT_EQ(std::set(reports.begin(), reports.end()).size(), 1u)
        << "repeated reports must have the same key, so that the service recognises them";
    EXPECT_TRUE(matches.insert(reports.front()).second) << "each match needs its own key";
  }

  // After 401 the report has been waiting for a new session, and signing in again lets it through.
  GameOnAPI::Instance()->AuthenticatePlayer({"Ann", {}}, {}, {});
  Play(10);
  EXPECT_TRUE(menu->MatchResults->LeaderboardInfo)
      << "a rejected session must not stop the report from being repeated";

  status = 500;
  FinishMatch("FFA", 40, {"Ann", "Bo"});
  // The next match begins while the report of the last one is still being repeated; the final
  // answer arrives during it.
  EnterMatch();
  status = 409;
  reports.clear();
  Play(10);
  EXPECT_EQ(reports.size(), 1u);
  EXPECT_FALSE(Panel::Top()) << "a message must not cover the next match";

  status = 500;
  FinishMatch("FFA", 40, {"Ann", "Bo"});
  // The account changes while a report is still unsent, and the service goes on answering 500, so
  // any repeat would show in the list.
  Profile()->Progress.tournamentToken = "another account's";
  GameOnAPI::Instance()->PlayerRegistred();
  GameOnAPI::Instance()->AuthenticatePlayer({"Bo", {}}, {}, {});
  Play(0.1f);
  reports.clear();
  Play(20);
  EXPECT_TRUE(reports.empty()) << "points must not be reported for another account";
}

// Custom games don't enter the tournament in the menu.
TEST_F(RoundStatisticsTest, AMatchEntersTheTournamentUntilTheServiceAnswers) {
  std::vector<std::string> requests;
  int status = 500;
  Http::Mount(Addresses::Tournaments(), [&](const HttpRequest& request) {
    requests.push_back(request.path);
    // Unlike in the test above, the status applies to signing in as well, so the game can't get a
    // session at first.
    if (status != 200) return HttpAnswer{.status = status};
    if (request.path == "/players/auth")
      return HttpAnswer{.status = 200, .body = R"({"sessionApiKey": "key", "sessionId": "session"})"};
    return HttpAnswer{.status = 200, .body = R"({"matchId": "m-1", "score": 40})"};
  });
  const auto count = [&](const char* path) { return std::ranges::count(requests, path); };
  Start();
  Profile()->Tournament.currentTournament = "t-1";
  Profile()->Tournament.dateEnd = 4e12;
  Profile()->Progress.tournamentToken = "token";
  ASSERT_TRUE(GameOnAPI::Instance()->PlayerRegistred());
  // Without an id, the match itself has to enter the tournament.
  GameOnAPI::currentMatchId.clear();
  MeetInRoom(true, Round(300));
  EnterMatch();
  Play(12);  // the service can't be reached, and the player has no session yet
  // Signing in has been tried three times within 12 s, and no attempt to enter went before it.
  EXPECT_EQ(count("/players/auth"), 3);
  status = 200;
  Play(12);
  // As soon as the service answers, the match signs in and enters once, and the id it gets is the
  // one its score is reported under.
  EXPECT_EQ(count("/tournaments/t-1/enter"), 1);
  EXPECT_EQ(GameOnAPI::currentMatchId, "m-1");
  FinishMatch("FFA", 40, {"Ann", "Bo"});
  EXPECT_EQ(count("/matches/m-1/score"), 1);
  EXPECT_FALSE(Panel::Top());

  GameOnAPI::currentMatchId.clear();
  status = 409;  // the tournament has ended
  requests.clear();
  FinishMatch("FFA", 40, {"Ann", "Bo"});
  Play(12);
  // A 409 is final: there is no second attempt in 12 s, and no score is sent for a match that
  // hasn't entered.
  EXPECT_EQ(requests.size(), 1u);
  EXPECT_TRUE(Panel::Top()) << "the player must be told that the match doesn't count";
}

TEST_F(RoundStatisticsTest, TheWorldRecordIsRequestedBeforeTheOwnScoreIsReported) {
  Start();
  Profile()->Progress.TimeInBattle = 100;
  FinishMatch("GV", 70, {"Ann"});
  // If the own 70 points were reported first, the service would already name them as the record,
  // and 70 wouldn't beat it.
  EXPECT_TRUE(menu->MatchResults->NewRecord);
  EXPECT_TRUE(menu->MatchResults->NewWorldRecord);
  FinishMatch("GV", 60, {"Ann"});
  EXPECT_FALSE(menu->MatchResults->NewRecord);
  EXPECT_FALSE(menu->MatchResults->NewWorldRecord);
  // 80 points beat the own 70, but Bo leads the same match with 81.
  FinishMatch("GV", 80, {"Bo", "Ann"});
  EXPECT_TRUE(menu->MatchResults->NewRecord);
  EXPECT_FALSE(menu->MatchResults->NewWorldRecord) << "the world record belongs to Bo";

  Game stored = SignInOn("phone");
  EXPECT_EQ(stored.Statistic("GV_BestScore"), 80);
  // The time in battle may only grow from the 100 it started with.
  EXPECT_GE(stored.Stored<PlayerSettingsData::PlayerProgress>("Progress").TimeInBattle, 100);
}

}
