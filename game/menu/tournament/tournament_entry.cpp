/*
 * Decides what a press on the tournament button leads to. Outside a tournament, the level, a
 * running tournament and the time left are checked in turn, and the first obstacle opens its
 * popup. A player already inside skips these checks and goes straight back to the career.
 */
#include "game/menu/tournament/tournament_entry.h"

#include "game/account/own.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/tournament/game_mode_popup.h"
#include "game/menu/tournament/tournament_popups.h"

namespace {

bool IsLive(const Ref<GameOnManager>& manager) {
  const auto info = manager ? manager->currentTournamentInfo : nullptr;
  return info && info->IsRunning();
}

}

void TournamentEntry::Press(const Ref<GameOnManager>& manager, const Ref<MainSceneConnection>& hub) {
  const auto link = [&](auto& popup) {
    popup.gameOnManager = manager;
    popup.photonConnection = hub;
  };
  const auto profile = Own::Profile();
  const bool isInside = Own::IsInTournament();
  const int level = profile ? profile->Progress.CurrentLevel : 0;
  // Captures copies, so it can still run after Press has returned. It repeats every check, as the
  // tournament may have changed in the meantime.
  const auto again = [=] { Press(manager, hub); };
  // Keep this order: the lateness check below dereferences the manager and its tournament, which
  // IsLive has by then shown to exist.
  if (!isInside && level < GameOnManager::requiredLevel) {
    ShowPopup<PopupTournamentLockedView>(link);
  } else if (!isInside && !IsLive(manager)) {
    ShowPopup<PopupNextTournamentSoonView>(link);
  } else if (!isInside && manager->currentTournamentInfo->IsTooLate() &&
             AskFirst<PopupTournamentLateView>(again)) {
    return;
  } else if (auto* popup = PopupManager::Instance()->GetRegisteredPopup<PopupGameModeView>()) {
    link(*popup);  // the popup stays hidden: this only calls its click handlers
    popup->tournamentMode = isInside;
    isInside ? popup->OnCareerButtonClick() : popup->OnTournamentButtonClick();
  }
}
