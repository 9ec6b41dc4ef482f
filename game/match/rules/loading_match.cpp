/*
 * Covers the screen before a match and decides when to uncover it. ShowLoading sets the countdown,
 * EachFrame runs it down, and HideLoading starts the routine that ends it. The master may end it
 * early in a tournament, and the other games follow when the room's Waiting property turns false.
 * The routine cancels a tournament match with too few players; otherwise it calls OnBeforeHide
 * and, a second later, OnHide. Close sets closed, which makes a routine that is still in its first
 * waits give up.
 */
#include "game/match/rules/loading_match.h"

#include "engine/time/time.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/connection_popups.h"
#include "game/account/own.h"
#include "game/account/tournament/game_on_api.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/last_match.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/utility_helper.h"
#include "services/device/remote_settings.h"
#include "services/rooms/client.h"

namespace {

constexpr int kTrainingSeconds = 2;
// Seconds until the screen starts to close, even if the countdown is shorter.
constexpr int kShortestSeconds = 5;
constexpr float kLateJoinerSeconds = 0.1f;  // seconds for the last player of a tournament match to join
constexpr float kLastSecond = 1;

}

void LoadingMatch::ShowLoading(const std::shared_ptr<Sprite>& map) {
  if (map) preview->sprite = map;
  closed = false;
  Owner().SetActive(true);
  if (!countdown) return;

  const auto profile = Own::Profile();
  isTournament = Own::IsInTournament() && Rooms::OthersCanCome();
  if (isTournament) {
    duration = RemoteSettings::GetInt("TLoadingMatchTime", 90);
    duration2 = RemoteSettings::GetInt("LoadingMatchTime2", 30);
  } else {
    const bool training = !profile || !profile->Progress.TrainingCompleted;
    duration = training ? kTrainingSeconds : RemoteSettings::GetInt("LoadingMatchTime", 20);
  }
  time = static_cast<float>(duration);
  // ShowSeconds compares with this value, so the text is first written when the whole seconds
  // change, which is right after the start: 20 becomes 19.98, displayed as 19.
  lastSeconds = duration;
  ShowState();
}

void LoadingMatch::WhenEnabled() {
  // Remembered so that WhenDisabled only takes back a cover that was really set. It must be
  // assigned before SetActive(false), which disables this component.
  coversScreen = !LastMatch::IsDisconnected;
  if (!coversScreen) return Owner().SetActive(false);
  CoverScreen(true);
}

void LoadingMatch::WhenDisabled() {
  if (coversScreen) CoverScreen(false);
}

// The master waits until the room is full or the time is up. All others wait for the master.
void LoadingMatch::EachFrame() {
  if (time <= 0) return;
  time -= Time::RealFrameTime();  // real time, even if frames are slow
  // Even a full tournament room waits for duration2 first: with 90 and 30, the match can't start
  // early until 60 seconds are left.
  const bool isFull = isTournament && std::ssize(Rooms::Players()) >= tournamentMinPlayers &&
                      static_cast<float>(duration) - time >= static_cast<float>(duration2);
  // ShowSeconds refreshes waiting only when the displayed second changes, so the other games may
  // follow the master up to a second late. HideLoading sets time to 0, which ends the countdown
  // and makes the call below display 0.
  if (time <= 0 || (Rooms::IsMaster() ? isFull : !waiting)) HideLoading();
  ShowSeconds();
}

void LoadingMatch::ShowSeconds() {
  const int seconds = static_cast<int>(time);
  if (std::exchange(lastSeconds, seconds) == seconds) return;
  const RoomInfo* room = Rooms::Room();
  waiting = room && Property<bool>(room->properties, PropiertiesKeys::Waiting);
  countdown->text = kv_UtilityHelper::GetTimeFormat(TimeSpan::FromSeconds(seconds));
  ShowState();
}

void LoadingMatch::ShowState() {
  if (!waitingState) return;
  const RoomInfo* room = Rooms::Room();
  const bool isOpen = room && !Property<bool>(room->properties, PropiertiesKeys::RoomClosed);
  waitingState->SetActive(lastSeconds > 0 && isOpen && Rooms::OthersCanCome());
  startingState->SetActive(!waitingState->ActiveSelf());
}

void LoadingMatch::HideLoading() {
  if (!Owner().ActiveSelf()) return;
  time = 0;
  // A repeated call restarts the wait instead of running a second routine, which would call both
  // callbacks twice.
  StopRoutines();
  // A training countdown of 2 seconds gets 3 more, which makes 5. A countdown of 20 gets none.
  StartRoutine(
      HideLoadingC(static_cast<float>(std::clamp(kShortestSeconds - duration, 0, kShortestSeconds))));
}

Routine LoadingMatch::HideLoadingC(float delay) {
  co_await Seconds(delay);
  if (isTournament) {
    co_await Seconds(kLateJoinerSeconds);
    // Counted again after the waits, because players may have joined or left in the meantime.
    if (!closed && std::ssize(Rooms::Players()) < tournamentMinPlayers) {
      LastMatch::playersNotFound = true;
      Close();
    }
  }
  if (closed) co_return;
  // This is what ends the wait in the other games. The player may have left the room during the
  // delays, so InRoom is checked now.
  if (Rooms::IsMaster() && Rooms::InRoom())
    Rooms::SetRoomProperties({{PropiertiesKeys::Waiting, false}, {PropiertiesKeys::MatchLobby, false}});
  if (OnBeforeHide) OnBeforeHide();
  co_await Seconds(kLastSecond);
  Owner().SetActive(false);  // also stops this routine at its next co_await, so there must be none below
  if (OnHide) OnHide();
}

void LoadingMatch::Close() {
  // Set even if no menu is found below, so that HideLoadingC stops in that case too.
  if (std::exchange(closed, true)) return;
  kv_GameManager* manager = kv_UtilityHelper::GetGameManager();
  kv_RoomMenu* menu = manager ? manager->Get<kv_RoomMenu>() : nullptr;
  if (!menu) return;
  // Leaving a tournament match from this screen submits a score of 0.
  if (Own::IsInTournament()) GameOnAPI::Instance()->SubmitScore(GameOnAPI::currentMatchId, 0);
  AnalyticsManager::Instance()->TrackChurn();
  menu->LeftOfRoom();
}
