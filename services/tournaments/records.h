// The data exchanged between the game and the tournament service. Dates are Unix milliseconds.
#pragma once

#include "engine/base/json.h"

namespace GameOn {

// Names the report of a score. The name stays the same when the game repeats the report.
inline constexpr const char* kReportHeader = "Idempotency-Key";

// Ranks count from 1 and include both ends. TournamentSchedule::Describe fills this by position,
// so reordering the members would put values into the wrong ones.
struct PrizeBundle {
  std::string description, imageUrl;
  // Describe gives a bundle one id, such as p-7-1 for the first prize of tournament 7.
  std::vector<std::string> prizeIds;
  int rankFrom = 0, rankTo = 0;
  std::string title;  // the item id of the container to win
  FIELDS(PrizeBundle, description, imageUrl, prizeIds, rankFrom, rankTo, title)
};

struct Tournament {
  bool canEnter = false;
  // dateEnd is when play ends, not when scores are closed: TournamentSchedule::TakesScores accepts
  // them for another 300 seconds.
  std::int64_t dateEnd = 0, dateStart = 0;
  std::string imageUrl;
  // Describe allows one match per player and sets the other two to the same number, the attempts
  // from the table.
  int matchesPerPlayer = 0, playerAttemptsPerMatch = 0, playersPerMatch = 0;
  std::vector<PrizeBundle> prizeBundles;
  // Describe sends HIGHEST and CUMULATIVE, which fits how AddScore sums up matches and how the
  // board puts the highest total first.
  std::string winType, scoreType;
  bool hasAccessKey = false;
  std::string accessKey, title, subtitle, description;
  std::string metadata;  // JSON as text: the game mode and the unlocked universes
  std::string tournamentId, creatorPlayerName, creatorExternalPlayerId;
  FIELDS(Tournament, canEnter, dateEnd, dateStart, imageUrl, matchesPerPlayer, playerAttemptsPerMatch,
         playersPerMatch, prizeBundles, winType, scoreType, hasAccessKey, accessKey, title, subtitle,
         description, metadata, tournamentId, creatorPlayerName, creatorExternalPlayerId)
};

struct GetDeveloperTournamentDetailsResponse : Tournament {
  std::string tournamentState;
  FIELDS_AFTER(Tournament, GetDeveloperTournamentDetailsResponse, tournamentState)
};
struct GetDeveloperTournamentListResponse {
  std::vector<Tournament> tournaments;
  FIELDS(GetDeveloperTournamentListResponse, tournaments)
};

// Inherits the tournament's members, so they stand beside its own. GetMatchDetailsResponse has
// them in a separate member that can be absent.
struct Match : Tournament {
  std::optional<int> attemptsRemaining;
  std::string matchId;
  FIELDS_AFTER(Tournament, Match, attemptsRemaining, matchId)
};
struct GetMatchListResponse {
  std::vector<Match> matches, playerMatches;
  FIELDS(GetMatchListResponse, matches, playerMatches)
};

// TournamentAwards::Open fills this by position from its query, with the container as prizeTitle.
// Keep the members and the query's columns in the same order.
struct AwardedPrize {
  std::string awardedPrizeId, status, prizeTitle;
  FIELDS(AwardedPrize, awardedPrizeId, status, prizeTitle)
};
struct GetMatchDetailsResponse {
  std::optional<int> attemptsRemaining;
  std::vector<AwardedPrize> awardedPrizes;
  bool canEnter = false;
  // Optional, so that a missing score or date can't be mistaken for 0, which as a date would be
  // the start of 1970.
  std::optional<std::int64_t> highScore, highScoreDate, lastScore, lastScoreDate;
  std::string playerName, matchId;
  std::optional<std::int64_t> score, scoreDate;
  std::optional<Tournament> tournamentDetails;
  FIELDS(GetMatchDetailsResponse, attemptsRemaining, awardedPrizes, canEnter, highScore, highScoreDate,
         lastScore, lastScoreDate, playerName, matchId, score, scoreDate, tournamentDetails)
};

struct EnterResponse {
  int attemptsRemaining = 0;
  std::string matchId, metadata, tournamentId;
  FIELDS(EnterResponse, attemptsRemaining, matchId, metadata, tournamentId)
};

struct SubmitScoreResponse {
  std::int64_t score = 0;  // the total
  FIELDS(SubmitScoreResponse, score)
};
struct AddAttemptsResponse {
  int attemptsRemaining = 0;
  FIELDS(AddAttemptsResponse, attemptsRemaining)
};

struct LeaderboardItem {
  std::string externalPlayerId;
  std::optional<bool> isCurrentPlayer;
  std::string playerName;  // "name,killSign,colour"
  // The rank counts from 1. The score is narrower than the 64-bit totals, so
  // TournamentEntries::Board limits it to what fits.
  int rank = 0, score = 0;
  FIELDS(LeaderboardItem, externalPlayerId, isCurrentPlayer, playerName, rank, score)
};
struct GetMatchLeaderboardResponse {
  std::optional<LeaderboardItem> currentPlayer;
  std::vector<LeaderboardItem> leaderboard, neighbors;
  std::optional<std::string> next;  // the path of the next page
  FIELDS(GetMatchLeaderboardResponse, currentPlayer, leaderboard, neighbors, next)
};

struct GetPrizeDetailsResponse {
  std::int64_t dateCreated = 0;
  std::optional<std::int64_t> dateOfExpiration;
  std::string description, imageUrl, prizeId, prizeInfoType, title;
  FIELDS(GetPrizeDetailsResponse, dateCreated, dateOfExpiration, description, imageUrl, prizeId,
         prizeInfoType, title)
};

struct ClaimPrizeListRequest {
  std::optional<std::vector<std::string>> awardedPrizeIds;
  FIELDS(ClaimPrizeListRequest, awardedPrizeIds)
};
struct Prize {
  // TournamentAwards::Take puts the container into prizeInfo with the type RAW and leaves
  // encryptedPrizeInfo empty. Its status is CLAIMED or FULFILLED.
  std::string matchId, encryptedPrizeInfo, prizeInfo, prizeInfoType, status;
  FIELDS(Prize, matchId, encryptedPrizeInfo, prizeInfo, prizeInfoType, status)
};
struct ClaimPrizeListResponse {
  std::string externalPlayerId;
  // A Prize doesn't carry the id of its award, so failures have to be named separately.
  std::vector<std::string> failedAwardedPrizeIds;
  std::vector<Prize> prizes;
  FIELDS(ClaimPrizeListResponse, externalPlayerId, failedAwardedPrizeIds, prizes)
};

}
