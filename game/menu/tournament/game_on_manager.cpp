/*
 * Finds the game's tournament and the player's live match through a chain of requests, then shows
 * results of past tournaments. StartGameOn leads through FindTournament and, where needed,
 * registration and sign-in to GetTournaments, whose answer goes to OnTournaments. That stores the
 * tournament, checks whether the player's own has lapsed, and asks for details and matches.
 * LookForNext later repeats parts of this on a timer. The tournament, the match id and the
 * leaderboard are also kept in statics, so they outlive this component.
 */
#include "game/menu/tournament/game_on_manager.h"

#include "engine/base/text.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/tournament/tournament_time.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/hub/popup_queue.h"
#include "game/menu/shell/menu_pages.h"
#include "game/menu/tournament/mode_switch.h"
#include "game/menu/tournament/tournament_popups.h"
#include "game/menu/tournament/tournament_results.h"
#include "services/rooms/client.h"

// Answers may arrive after the menu has been destroyed, so each callback here needs IfAlive.

namespace {

constexpr const char* kPrefix = "[RELEASE]";  // marks the game's own tournaments in their titles
constexpr float kLongestStart = 15;           // seconds, so that a slow service doesn't keep the menu closed
constexpr double kLastEntryMinutes = 8;       // this long before the end, the last match can be started
constexpr float kBetweenLooks = 30;           // seconds between checks for the next tournament
constexpr int kLooksForResults = 20;          // checks, for ten minutes: results follow five after the end
constexpr int kBoardEntries = 25;
constexpr int kNoContent = 204, kConflict = 409;

using Turn = PopupQueue::Turn;

std::string boardOf;  // the player and tournament of GameOnAPI::LeaderboardInfo

void NoResults() {
  PopupQueue::Drop(Turn::TournamentResults);
}

// Also takes matches, which carry the title of their tournament.
bool IsOurs(const GameOn::Tournament& tournament) {
  return tournament.title.find(kPrefix) != std::string::npos;
}

GameOnManager::TournamentMetadata ReadMetadata(const std::string& text) {
  using Metadata = GameOnManager::TournamentMetadata;
  // Text that isn't a JSON object, or that can't be read, gives the defaults: loadout 2 and the
  // mode FFA. The result is therefore usable even for a tournament without metadata.
  if (!text.starts_with('{')) return {};
  return ReadJson<Metadata>(text, "The tournament's metadata").value_or(Metadata{});
}

// Players can leave a tournament before its end.
bool IsRunning(const GameOnManager::MaybeTournament& offered, const std::string& tournamentId) {
  return offered && offered->tournamentId == tournamentId && !offered->IsOver();
}

// The player may have chosen another universe before the tournament was known.
void ReturnToUniverse(const std::vector<int>& allowed, MenuPages* pages) {
  const auto profile = Own::Profile();
  if (!Own::IsInTournament()) return;
  const int loadout =
      ModeSwitch::AllowedLoadout(profile->CurrentLoadout, allowed, std::ssize(profile->Loadouts));
  if (profile->CurrentLoadout == loadout) return;
  // The equipment's pages would put the other universe's items into this loadout.
  if (pages && !pages->IsHome()) {
    // Popups and pages are closed before the loadout changes, so that none of them still works on
    // the old one.
    PopupManager::Instance()->CloseAllPopups();
    pages->GoHome();
  }
  profile->CurrentLoadout = loadout;
  PlayFabManager::Instance()->SetUserData("CurrentLoadout", ToText(loadout), true);
  profile->updateNeeded = true;  // shows the other character
}

}

bool GameOnManager::TournamentInfo::IsToCome() const {
  // Strictly greater, so at the exact moment of the start the tournament already counts as
  // running. IsOver includes the exact moment of the end in the same way.
  return UntilStart() > TimeSpan();
}
bool GameOnManager::TournamentInfo::IsOver() const {
  return UntilEnd() <= TimeSpan();
}
TimeSpan GameOnManager::TournamentInfo::UntilStart() const {
  return dateStart - Own::Store().UtcNow();
}
TimeSpan GameOnManager::TournamentInfo::UntilEnd() const {
  return dateEnd - Own::Store().UtcNow();
}

bool GameOnManager::TournamentInfo::IsTooLate() const {
  // With exactly 8 minutes left it is already too late; with 8 minutes and 1 second it isn't.
  return UntilEnd() <= TimeSpan::FromMinutes(kLastEntryMinutes);
}

void GameOnManager::WhenCreated() {
  photonConnection = Get<MainSceneConnection>();
}

// --- the start ---

// Does nothing until a new player has chosen a name, because the service would get a made-up one.
bool GameOnManager::StartGameOn() {
  if (hidesLoading) return true;  // called again while still loading
  // Returning here leaves gameOnStarted false, so a later call can still start once the profile
  // and the name are there.
  if (gameOnStarted || !Own::Profile() || Trim(Rooms::LocalPlayer()->nickname).empty()) return false;
  // Both flags are set before the first request, because HideLoading does nothing unless
  // hidesLoading is true.
  gameOnStarted = hidesLoading = true;
  // Runs once, and only matters if no answer has hidden the loading screen by then.
  StartTimer("HideLoading", kLongestStart, 0, &GameOnManager::HideLoading);
  StartTimer("LookForNext", kBetweenLooks, kBetweenLooks, &GameOnManager::LookForNext);
  FindTournament();
  return true;
}

void GameOnManager::FindTournament() {
  GameOnAPI& service = *GameOnAPI::Instance();
  if (!service.PlayerRegistred()) {
    service.RegisterPlayer(IfAlive(this, [this](const std::string&) { AuthenticatePlayer(); }), Failed());
  } else if (service.IsAuthenticatedPlayer() && knownAs == GameOnAPI::NickName()) {
    GetTournaments(false);
  } else {
    AuthenticatePlayer();
  }
}

void GameOnManager::AuthenticatePlayer() {
  // The name is copied now, so that knownAs records what was really sent, even if the player's
  // name changes before the answer.
  const std::string name = GameOnAPI::NickName();
  const auto authenticated = [this, name] {
    knownAs = name;
    GetTournaments(false);
  };
  GameOnAPI::Instance()->AuthenticatePlayer({name, {}}, IfAlive(this, authenticated), Failed());
}

void GameOnManager::HideLoading() {
  StopTimer("HideLoading");
  // The exchange lets only the first call through. After the time limit has hidden the screen,
  // late answers and errors can call this again without effect.
  if (std::exchange(hidesLoading, false) && photonConnection) photonConnection->HideLoading();
}

GameOnAPI::OnError GameOnManager::Failed() {
  return IfAlive(this, [this](const GameOnAPIError& error) { OnError(error); });
}

// kNoContent isn't a failure. It means that there is nothing to return.
void GameOnManager::OnError(const GameOnAPIError& error) {
  if (error.code != kNoContent) Log::Warning(error.ToString());
  HideLoading();
}

GameOnManager::TournamentNicknameData GameOnManager::TournamentNicknameData::DeserializeJson(
    const std::string& text) {
  // Missing pieces keep their defaults: a name alone gets image_killsign_00 and 00D390, and a name
  // with a kill sign still gets 00D390.
  const auto pieces = Split(text, ",");
  TournamentNicknameData data{pieces[0]};
  if (pieces.size() > 1) data.KillSignImgName = pieces[1];
  if (pieces.size() > 2) data.KillSignColor = pieces[2];
  return data;
}

// --- the tournament on offer ---

void GameOnManager::GetTournaments(bool upcoming) {
  // The first request has no filter; only if it finds nothing suitable does a second one ask for
  // upcoming tournaments. The flag tells the answer which of the two it belongs to.
  const auto loaded = [this, upcoming](const GameOn::GetDeveloperTournamentListResponse& answer) {
    OnTournaments(answer.tournaments, upcoming);
  };
  const auto failed = [this, upcoming](const GameOnAPIError& error) {
    // For the first request, kNoContent means that nothing is on now. The player's own tournament
    // is checked before asking for upcoming ones, and if the check fails the menu reloads, so no
    // further request is sent.
    if (error.code != kNoContent || upcoming) return OnError(error);
    if (CheckTournament()) GetTournaments(true);
  };
  GameOnAPI::Attributes query;
  if (upcoming) query.Set("filterBy", "upcoming");
  GameOnAPI::Instance()->GetTournaments(IfAlive(this, loaded), IfAlive(this, failed), query);
}

void GameOnManager::OnTournaments(const std::vector<GameOn::Tournament>& offered, bool upcoming) {
  currentTournamentInfo = CurrentTournamentInfo = nullptr;
  // The search itself stores the tournament: UpdateCurrentTournamentInfo runs for each of the
  // game's own and stops the search at the first supported one.
  const bool isFound = std::any_of(offered.begin(), offered.end(), [this](const GameOn::Tournament& one) {
    return IsOurs(one) && UpdateCurrentTournamentInfo(one);
  });
  // Must come before the request for upcoming tournaments, because it compares the player's
  // tournament with the one found now. If it returns false, the menu is about to reload and the
  // rest would be wasted.
  if (!upcoming && !CheckTournament()) return;
  const bool asksOn = !isFound && !upcoming;
  if (asksOn) GetTournaments(true);
  // Raised even when nothing was found, so that listeners get null and drop the old tournament.
  OnTournamentInfoUpdated.Raise(currentTournamentInfo);
  // Metadata can be dereferenced here because UpdateCurrentTournamentInfo always fills it, if need
  // be with defaults.
  if (isFound && !upcoming)
    ReturnToUniverse(currentTournamentInfo->metadata->unlockedUniverses, Get<MenuPages>());
  if (isFound) {
    GetTournament(currentTournamentInfo->tournamentId);
    if (!upcoming) GetMatches();
  }
  // While the second request is under way the loading screen stays; its answer or its error hides
  // it.
  if (!asksOn) HideLoading();
}

// The menu may stay open for longer than a tournament or the player's session lasts. If the player's
// tournament is over, they must first return to the career.
void GameOnManager::LookForNext() {
  // Each check does at most one thing: look for a tournament, send a changed name, or look for
  // results. The others wait for a later check.
  const bool isOver = currentTournamentInfo && currentTournamentInfo->IsOver();
  if (isOver && Own::IsInTournament()) return;
  if (!currentTournamentInfo || isOver || !GameOnAPI::Instance()->IsAuthenticatedPlayer()) {
    FindTournament();
  } else if (const std::string name = GameOnAPI::NickName(); name != knownAs) {  // with another kill sign
    // Needs no IfAlive: the callback only writes the static knownAs and doesn't touch this
    // component.
    GameOnAPI::Instance()->AuthenticatePlayer({name, {}}, [name] { knownAs = name; }, {});
  } else if (looksForResults > 0) {
    --looksForResults;
    LookForResults();
  }
}

void GameOnManager::GetTournament(const std::string& tournamentId) {
  // The details replace the entry from the list without raising OnTournamentInfoUpdated. If their
  // kind isn't supported, the entry from the list stays.
  const auto loaded = [this](const GameOn::Tournament& details) { UpdateCurrentTournamentInfo(details); };
  GameOnAPI::Instance()->GetTournamentDetails(tournamentId, IfAlive(this, loaded), Failed());
}

bool GameOnManager::UpdateCurrentTournamentInfo(const GameOn::Tournament& tournament) {
  // Checked before anything is stored, so a rejected tournament leaves the current one as it is.
  if (tournament.scoreType != "CUMULATIVE" || tournament.winType != "HIGHEST") return false;
  TournamentInfo info;
  info.tournamentId = tournament.tournamentId;
  info.title = Replace(tournament.title, kPrefix, "");
  info.subtitle = tournament.subtitle;
  info.description = tournament.description;
  info.metadata = ReadMetadata(tournament.metadata);
  info.prizeBundles = tournament.prizeBundles;
  info.dateEnd = DateTime::FromUnixMilliseconds(tournament.dateEnd);
  info.dateStart = DateTime::FromUnixMilliseconds(tournament.dateStart);
  // A new object is made instead of changing the old one, so anyone who still holds the previous
  // pointer keeps consistent data. The member and the static share the new one.
  currentTournamentInfo = CurrentTournamentInfo = std::make_shared<TournamentInfo>(std::move(info));
  return true;
}

// --- the player's match ---

// Until there is an answer, the menu shows the board as it was before the last match.
void GameOnManager::GetMatches() {
  // Until a live match is found, the empty id makes EnterMatch enter the tournament instead of a
  // match.
  GameOnAPI::currentMatchId.clear();
  const std::string board = Own::Id() + " " + currentTournamentInfo->tournamentId;
  // The stored board survives a change of menu, so it is dropped as soon as the player or the
  // tournament differs from the one it was loaded for.
  if (std::exchange(boardOf, board) != board) GameOnAPI::LeaderboardInfo.reset();
  leaderboardInfo = GameOnAPI::LeaderboardInfo;
  OnLeaderboardInfoUpdated.Raise(leaderboardInfo);
  const auto loaded = [this](const GameOn::GetMatchListResponse& answer) {
    const auto& matches = answer.matches;
    const auto runs = [](const GameOn::Match& match) {
      return IsOurs(match) && !TournamentTime::HasCome(static_cast<double>(match.dateEnd));
    };
    const auto match = std::find_if(matches.begin(), matches.end(), runs);
    if (match == matches.end()) return;
    GameOnAPI::currentMatchId = match->matchId;
    // No callback is needed, because OnLeaderboardInfoUpdated passes the board on. The 0 leaves
    // the player's neighbours out of the query.
    GetLeaderboard({}, 0, kBoardEntries);
  };
  GameOnAPI::Instance()->GetMatches(IfAlive(this, loaded), Failed(), {{"filterBy", "live"}});
}

void GameOnManager::EnterMatch(std::function<void()> onSuccess, std::function<void()> onError) {
  // Copied, because the static id may change while the request is under way, and both callbacks
  // must know which kind of entry was asked for.
  const std::string known = GameOnAPI::currentMatchId;
  const auto entered = [known, onSuccess](const GameOn::EnterResponse& answer) {
    // Entering a known match again keeps its id; only a new entry into the tournament takes the id
    // from the answer.
    GameOnAPI::currentMatchId = known.empty() ? answer.matchId : known;
    onSuccess();
  };
  const auto refused = [this, known, onSuccess, onError](const GameOnAPIError& error) {
    const bool hasEnded = error.code == kConflict && error.message.find("ended") != std::string::npos;
    if (hasEnded && !known.empty()) {
      // Clearing the id sends the second attempt to EnterTournament. That attempt has no known
      // match, so if it is refused too, it ends in onError instead of trying again.
      GameOnAPI::currentMatchId.clear();
      EnterMatch(onSuccess, onError);  // enters the tournament again
    } else {
      onError();
      // The service knows better than the device's clock.
      if (hasEnded) currentTournamentInfo = CurrentTournamentInfo = nullptr;
    }
    OnError(error);
  };
  const GameOnAPI::OnSuccess<GameOn::EnterResponse> onEntered = IfAlive(this, entered);
  if (!known.empty()) {
    GameOnAPI::Instance()->EnterMatch(known, onEntered, IfAlive(this, refused));
  } else if (currentTournamentInfo) {
    GameOnAPI::Instance()->EnterTournament(currentTournamentInfo->tournamentId, onEntered,
                                           IfAlive(this, refused));
  } else {
    Log::Warning("EnterMatch() currentTournamentInfo == null");
    onError();
  }
}

void GameOnManager::GetLeaderboard(std::function<void(const MaybeLeaderboard&)> onSuccess,
                                   int currentPlayerNeighbors, int limit) {
  if (GameOnAPI::currentMatchId.empty()) return Log::Warning("GetLeaderboard currentMatchId == null");
  const auto tell = [this, onSuccess](const MaybeLeaderboard& board) {
    // Both copies are set before the event and the callback, so that listeners who read them see
    // the new board.
    leaderboardInfo = GameOnAPI::LeaderboardInfo = board;
    OnLeaderboardInfoUpdated.Raise(board);
    if (onSuccess) onSuccess(board);
  };
  const auto loaded = [tell](const GameOn::GetMatchLeaderboardResponse& answer) {
    tell(std::make_shared<GameOn::GetMatchLeaderboardResponse>(answer));
  };
  const auto failed = [this, tell](const GameOnAPIError& error) {
    // Only kNoContent counts as an empty board and is passed on as null; other errors leave the
    // stored board unchanged.
    error.code == kNoContent ? tell(nullptr) : OnError(error);
  };
  GameOnAPI::Attributes query;
  if (currentPlayerNeighbors > 0) query.Set("currentPlayerNeighbors", ToText(currentPlayerNeighbors));
  if (limit > 0) query.Set("limit", ToText(limit));
  GameOnAPI::Instance()->GetLeaderboard(GameOnAPI::currentMatchId, IfAlive(this, loaded),
                                        IfAlive(this, failed), query);
}

// --- tournaments that are over ---

bool GameOnManager::CheckTournament() {
  const auto profile = Own::Profile();
  // The player's tournament has lapsed if none is on offer, if its stored end has come, or if the
  // offered one has another id. The null check comes first, so the id is only read from an
  // existing tournament.
  const bool hasLapsed = profile && profile->Tournament.TournamentMode() &&
                         (!currentTournamentInfo || TournamentTime::HasCome(profile->Tournament.dateEnd) ||
                          currentTournamentInfo->tournamentId != profile->Tournament.currentTournament);
  if (hasLapsed) {
    Own::Store().ResetCurrentTournament();
    // The menu reloads from the callback, after the reset data has been sent, so that it opens
    // again in the career.
    PlayFabManager::Instance()->SendUserData(IfAlive(this, [] { Scenes::Load(Scenes::Active().index); }));
    return false;
  }
  const std::string last = profile ? profile->Tournament.lastTournament : "";
  // No repeated checks are needed without a last tournament, or while that one is still running,
  // because it has no final results yet.
  looksForResults = last.empty() || IsRunning(currentTournamentInfo, last) ? 0 : kLooksForResults;
  // The turn is reserved before the search, because LookForResults may give it up at once, for
  // example if the player isn't signed in.
  PopupQueue::Expect(Turn::TournamentResults);  // later popups, such as the next tournament's offer, wait
  LookForResults();
  return true;
}

void GameOnManager::LookForResults() {
  // The steps are written last one first: the request for unclaimed prizes gets withoutPrizes as
  // its fallback, which asks for matches without prizes and in turn gets withoutAny.
  const auto withoutAny = [] {
    if (!resultsInProcess) return NoResults();
    PopupQueue::Add(Turn::TournamentResults, [] {
      // Cleared only when the popup's turn comes, so the notice isn't lost if the menu closes
      // while it is still queued.
      resultsInProcess = false;
      ShowPopup<PopupTournamentResultsInProcessView>();
    });
  };
  const auto withoutPrizes = [this, withoutAny] {
    const auto data = Own::Profile();
    if (!data || data->Tournament.lastTournament.empty()) return NoResults();
    CheckUnclaimedPrizes(true, withoutAny);
  };
  CheckUnclaimedPrizes(false, withoutPrizes);
}

// Calls onNone if there are no prizes, or if the request fails.
void GameOnManager::CheckUnclaimedPrizes(bool noPrizesWon, std::function<void()> onNone) {
  if (!GameOnAPI::Instance()->IsAuthenticatedPlayer()) return NoResults();
  const auto loaded = [this, noPrizesWon, onNone](const GameOn::GetMatchListResponse& answer) {
    const auto& matches = answer.matches;
    const auto profile = Own::Profile();
    // Unclaimed prizes may come from any tournament, so the first match will do. Matches without
    // prizes are only of interest for the last tournament, and an empty id accepts any match.
    const std::string last = profile && noPrizesWon ? profile->Tournament.lastTournament : "";
    const auto match = std::find_if(matches.begin(), matches.end(), [&last](const GameOn::Match& one) {
      return last.empty() || one.tournamentId == last;
    });
    if (match != matches.end()) return ShowResults(match->matchId);
    matches.empty() ? NoResults() : onNone();
  };
  // kNoContent arrives here as well, so an answer without content also moves on to the next step.
  const auto failed = [this, onNone](const GameOnAPIError& error) {
    onNone();
    OnError(error);
  };
  GameOnAPI::Instance()->GetMatches(IfAlive(this, loaded), IfAlive(this, failed),
                                    {{"filterBy", noPrizesWon ? "no-prizes-won" : "unclaimed-prizes"}});
}

void GameOnManager::ShowResults(const std::string& matchId) {
  const auto loaded = [this, matchId](const GameOn::GetMatchDetailsResponse& details) {
    using Board = GameOn::GetMatchLeaderboardResponse;
    // Takes an optional so that one function serves both outcomes: a loaded board converts to it,
    // and a failed request passes nullopt.
    const auto show = [this, matchId, details](const std::optional<Board>& board) {
      // Results have been found, so LookForNext stops asking for them.
      looksForResults = 0;
      PopupQueue::Add(Turn::TournamentResults, [this, matchId, details, board] {
        // If the service is slow, several checks may return the same results.
        if (std::exchange(shownResults, matchId) == matchId) return;
        ShowPopup<PopupTournamentCompletedView>([&](PopupTournamentCompletedView& popup) {
          popup.OnLeaderboardInfoUpdated(board ? &*board : nullptr);
          popup.matchDetailsResponse = details;
        });
      });
    };
    const auto withoutBoard = [show](const GameOnAPIError& error) {
      // An empty board means that the service has no entries, while nullopt means that the board
      // couldn't be loaded and reaches the popup as null. The results are shown in both cases.
      show(error.code == kNoContent ? std::optional<Board>(Board()) : std::nullopt);
    };
    GameOnAPI::Instance()->GetLeaderboard(matchId, IfAlive(this, show), IfAlive(this, withoutBoard));
  };
  const auto failed = [this](const GameOnAPIError& error) {
    // Gives up the turn so that later popups don't wait for results that didn't load.
    // looksForResults is kept, so remaining checks can still find them.
    NoResults();
    OnError(error);
  };
  GameOnAPI::Instance()->GetMatchDetails(matchId, IfAlive(this, loaded), IfAlive(this, failed));
}
