// Works out what the local player earns for a match (experience, rating, statistics) and reports it to the
// backend.
#include "engine/time/time.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/just_unlocked.h"
#include "game/account/levels.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/tournament/game_on_api.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/rooms/player_properties.h"
#include "game/framework/texts/localization.h"
#include "game/match/bots/monster_waves.h"
#include "game/match/match_results_info.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/round_time.h"
#include "services/rooms/client.h"

namespace {

constexpr const char* kMonsterRecord = "GV_BestScore";
constexpr float kBeforeNextEntry = 5;  // seconds between a failed request to enter a tournament and the next
constexpr int kWinRating = 15, kSecondRating = 10, kThirdRating = 5;

enum class Outcome { None, Win, Draw, Loss };

struct Match {
  PlayFabManager& backend;
  PlayerSettingsData& profile;
  kv_GameManager& manager;
  kv_RoomMenu& menu;
  std::shared_ptr<MatchResultsInfo> results;
  bool finishedEarly = false;
  int score = 1, kills = 0, deaths = 0;

  void Add(const std::string& statistic, int amount) const {
    backend.SetStatistics(statistic, backend.GetStatistics(statistic) + amount);
  }
  void Raise(const std::string& statistic, int value) const {
    backend.SetStatistics(statistic, std::max(value, backend.GetStatistics(statistic)));
  }
};

bool IsAtPlace(const kv_RoomMenu::PlayerList& list, std::size_t place) {
  return place < list.size() && list[place]->nickname == Rooms::LocalPlayer()->nickname;
}

// Decides what the account counts. In a match without teams, the player in first place wins if they have
// scored, or were alone. The results page (scoreboard.cpp) judges differently: there, 0:0 is a defeat.
Outcome Judge(const kv_RoomMenu& menu, int score) {
  const auto& list = menu.Playerlist;
  switch (menu.GetGameMode()) {
    case GameMode::FFA:
      if (list.empty()) return Outcome::None;
      return IsAtPlace(list, 0) && (score > 1 || list.size() == 1) ? Outcome::Win : Outcome::Loss;
    case GameMode::TDM:
      if (menu.Team_1_Score == menu.Team_2_Score) return Outcome::Draw;
      return menu.Team_1_Score > menu.Team_2_Score ? Outcome::Win : Outcome::Loss;
    default:
      return Outcome::None;
  }
}

int RatingFor(Outcome outcome, const kv_RoomMenu& menu) {
  if (outcome == Outcome::Win) return kWinRating;
  if (outcome != Outcome::Loss || menu.GetGameMode() != GameMode::FFA) return 0;
  return IsAtPlace(menu.Playerlist, 1) ? kSecondRating : IsAtPlace(menu.Playerlist, 2) ? kThirdRating : 0;
}

void CountFigures(const Match& match, const std::string& prefix, int score) {
  match.Raise(prefix + "BestScore", score);
  match.Raise(prefix + "MaxKills", match.kills);
  match.Add(prefix + "NumOfDeaths", match.deaths);
  match.Add(prefix + "NumOfKills", match.kills);
  match.Add(prefix + "NumOfBattles", 1);
}

std::int64_t SecondsPlayed() {
  return static_cast<std::int64_t>(Time::SinceLoad());
}

// The account is reloaded on the way to the menu, so all changes must be sent before.
void StoreProfile(const Match& match) {
  PlayerSettingsData& profile = match.profile;
  match.menu.ApplyRecentPlayers(profile);
  match.backend.SetUserData("Progress", JsonText(profile.Progress), false);
  if (profile.Tournament.TournamentMode()) {
    match.backend.SetUserData("Tournament", JsonText(profile.Tournament), false);
  } else {
    match.backend.SetUserData("Weapons", JsonText(profile.Weapons), false);
    match.backend.SetUserData("Items", JsonText(profile.Items), false);
  }
  match.backend.SendUserData();
}

// The results page displays rewards only if isPaid is true. Returns a callback for the case that the service
// refuses them.
Callback MarkRefused(const Match& match) {
  match.results->isPaid = true;
  return [results = match.results] { results->isPaid = false; };
}

// --- tournament matches ---

void ShowLeaderboard(const std::shared_ptr<MatchResultsInfo>& results) {
  const auto show = [results](const std::optional<GameOn::GetMatchLeaderboardResponse>& board) {
    results->LeaderboardInfo = board;
    results->OnLeaderboardInfoUpdated.Raise(board);
  };
  GameOnAPI::Instance()->GetLeaderboard(GameOnAPI::currentMatchId, show,
                                        [show](const GameOnAPIError&) { show({}); });
}

void TellWhyNotCounted(const char* key) {
  PlatformUtil::ShowAlert("", Localization::GetValue(key, {}));
}

// The service refuses points if the match has ended too long after the tournament. After an outage, its
// answer may arrive during the next match, which a message would cover.
void ReportScore(const Match& match) {
  const std::string& cup = GameOnAPI::currentMatchId;
  if (cup.empty()) return TellWhyNotCounted("cup_not_entered");
  const auto answered = [results = match.results](bool hasCounted) {
    hasCounted ? ShowLeaderboard(results) : TellWhyNotCounted("cup_was_over");
  };
  GameOnAPI::Instance()->ReportScore(cup, match.score, IfAlive(&match.menu, answered));
}

void SaveTournamentMatch(const Match& match) {
  MatchResultsInfo& results = *match.results;
  results.TournamentScore = match.score;
  // Matches against monsters always end early: when the last player has died.
  results.forceFinish = match.finishedEarly && match.menu.GetGameMode() != GameMode::GV;
  results.OnLeaderboardInfoUpdated.Clear();
  results.LeaderboardInfo.reset();
  ReportScore(match);

  auto& tournament = match.profile.Tournament;
  tournament.timeInBattle += SecondsPlayed();
  CountFigures(match, "TNM_", match.score);
  const Outcome outcome = Judge(match.menu, match.score);
  const bool victory = outcome == Outcome::Win || outcome == Outcome::Draw;
  if (victory) match.Add("TNM_NumOfWins", 1);
  if (victory && match.menu.GetGameMode() == GameMode::FFA) ++tournament.winsForSkins;
  if (outcome == Outcome::Loss) match.Add("TNM_NumOfLesions", 1);
  StoreProfile(match);
  match.backend.PlayFabStore().TournamentMatchEnded(match.score, match.kills, match.deaths, victory,
                                                    MarkRefused(match));
}

// --- matches against monsters ---

void SaveMonsterMatch(const Match& match) {
  const auto spawner = match.manager.MorkinSpawnManager;
  MatchResultsInfo& results = *match.results;
  results.EXP = match.score;
  results.KilledWavesMorkins = spawner ? spawner->WavesCount - 1 : 0;
  results.NewRecord = match.score > match.backend.GetStatistics(kMonsterRecord);
  match.Raise(kMonsterRecord, match.score);
  match.profile.Progress.TimeInBattle += SecondsPlayed();
  StoreProfile(match);
  // Requested before this match is reported.
  match.backend.PlayFabGameService().GetLeaderboard(kMonsterRecord, 0, 1, false);
  match.backend.PlayFabStore().GravemoorMatchEnded(match.score, results.KilledWavesMorkins,
                                                   MarkRefused(match));
  AnalyticsManager::Instance()->SetLastMatchResult(MatchResultState::None);
}

// --- all other matches ---

// Includes the bonus of an experience boost.
int GainedExperience(const Match& match) {
  const int boosted = RoundToInt(static_cast<float>(match.score) * match.manager.BoostExperienceCoef);
  if (!match.manager.BoostExperienceActivated()) {
    match.results->BoostExperienceLateActivation = boosted;
    return match.score;
  }
  match.results->BoostEXP = boosted - match.score;
  return boosted;
}

int GainExperience(const Match& match) {
  auto& progress = match.profile.Progress;
  MatchResultsInfo& results = *match.results;
  results.OldLevel = progress.CurrentLevel;
  results.OldEXP = progress.Experience;
  results.EXP = match.score;
  results.AdEXP = 0;
  const int gained = GainedExperience(match);
  progress.Experience += gained;
  RaiseLevel(progress);
  if (progress.CurrentLevel > results.OldLevel)
    MarkJustUnlocked(match.profile, results.OldLevel, progress.CurrentLevel);
  return gained;
}

void ChangeRating(const Match& match, Outcome outcome) {
  match.results->Rating = RatingFor(outcome, match.menu);
  const int rating = match.backend.GetStatistics("Rating") + match.results->Rating;
  if (rating < 0) match.results->Rating = 0;
  match.backend.SetStatistics("Rating", std::max(rating, 0));
}

void TrackMatch(const PlayFabManager& backend, bool victory) {
  auto& analytics = *AnalyticsManager::Instance();
  analytics.TrackKills(backend.GetStatistics("NumOfKills"));
  if (victory) {
    analytics.TrackWins(backend.GetStatistics("NumOfWins"));
  } else {
    analytics.TrackLose();
  }
  analytics.TrackBattle(backend.GetStatistics("NumOfBattles"));
}

void SaveOrdinaryMatch(const Match& match) {
  const int gained = GainExperience(match);
  CountFigures(match, "", gained);
  const Outcome outcome = Judge(match.menu, gained);
  const bool victory = outcome == Outcome::Win || outcome == Outcome::Draw;
  if (outcome == Outcome::Win) match.Add("NumOfWins", 1);
  if (outcome == Outcome::Loss) match.Add("NumOfLesions", 1);
  ChangeRating(match, outcome);
  match.profile.Progress.TimeInBattle += SecondsPlayed();
  StoreProfile(match);
  match.backend.PlayFabStore().MatchEnded(gained, match.kills, match.deaths, victory, match.results->Rating);
  TrackMatch(match.backend, victory);
}

}

// Points count only once the player has entered the tournament. Quick battles do that in the menu. For custom
// games, this repeats the request until the service has answered. It uses no attempt.
void kv_RoundTime::EnterTournament() {
  if (!GameOnAPI::currentMatchId.empty() || !Own::IsInTournament()) return;
  GameOnAPI& service = *GameOnAPI::Instance();
  const auto entered = [](const GameOn::EnterResponse& answer) {
    GameOnAPI::currentMatchId = answer.matchId;
  };
  const auto failed = [this](const GameOnAPIError& error) {
    if (!error.IsFinal()) StartTimer("EnterTournament", kBeforeNextEntry, 0, &kv_RoundTime::EnterTournament);
  };
  if (service.IsAuthenticatedPlayer()) {
    service.EnterTournament(Own::Profile()->Tournament.currentTournament, IfAlive(this, entered),
                            IfAlive(this, failed));
  } else {
    service.AuthenticatePlayer({GameOnAPI::NickName(), {}}, IfAlive(this, [this] { EnterTournament(); }),
                               IfAlive(this, failed));
  }
}

void kv_RoundTime::SaveStatistics() {
  auto& backend = *PlayFabManager::Instance();
  const auto profile = backend.PlayerSettings();
  const PlayerPtr player = Rooms::LocalPlayer();
  if (!profile || !player->Table().Contains(PropiertiesKeys::ScoreKey)) return;

  Match match{backend, *profile, *GM, *RoomMenu, RoomMenu->MatchResults, finishNow};
  const int score = PlayerProperties::GetPlayerScore(player);
  match.score = score == 0 ? 1 : score;
  match.kills = std::max(0, PlayerProperties::GetKills(player));
  match.deaths = std::max(0, PlayerProperties::GetDeaths(player));
  if (profile->Tournament.TournamentMode()) {
    SaveTournamentMatch(match);
  } else if (RoomMenu->GetGameMode() == GameMode::GV) {
    SaveMonsterMatch(match);
  } else {
    SaveOrdinaryMatch(match);
  }
}

// After a defeat by the monsters, compares the score with the world record. Only the best player of the match
// can set a new one.
void kv_RoundTime::OnLeaderboardListLoaded(const std::string& statName,
                                           const PlayFabGameService::Entries& leaderboard, bool, bool) {
  if (statName != kMonsterRecord || !finishNow) return;
  const int best = leaderboard && !leaderboard->empty() ? leaderboard->front().value : 0;
  MatchResultsInfo& results = *RoomMenu->MatchResults;
  const int own = PlayerProperties::GetPlayerScore(Rooms::LocalPlayer());
  const bool isFirst = std::ranges::none_of(RoomMenu->Playerlist, [own](const PlayerPtr& other) {
    return PlayerProperties::GetPlayerScore(other) > own;
  });
  results.NewWorldRecord = isFirst && best < results.EXP;
  results.OnGetBestScoreLeaderboard.Raise(best);
}
