/*
 * Changes the player's mode in the profile and has the menu reload with it. Start lets the caller
 * rewrite the tournament data, then prepares the profile for whichever mode results and stores the
 * changed records. After that it leaves through the hub, if there is one, and PushAndReload sends
 * the records before loading the scene again.
 */
#include "game/menu/tournament/mode_switch.h"

#include "engine/scene/scenes.h"
#include "game/account/playfab_manager.h"
#include "game/account/tournament/tournament_time.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/tournament/game_on_manager.h"

namespace {

// Goes by the loading screen that belongs to the hub, so without a hub the answer is no.
bool IsUnderWay(const Ref<MainSceneConnection>& hub) {
  return hub && hub->LoadingGameModeStartPrefab->ActiveSelf();
}

void PrepareCareer(PlayerSettingsData& profile) {
  auto& backend = *PlayFabManager::Instance();
  const bool hasFought = !GameOnAPI::currentMatchId.empty();
  // Results are awaited if the player has a match in the tournament and its end date has come.
  if (hasFought && TournamentTime::HasCome(profile.Tournament.dateEnd))
    GameOnManager::resultsInProcess = true;
  if (backend.PlayFabStore().CheckItemsInLoadouts())
    backend.SetUserData("Loadouts", JsonText(profile.Loadouts), false);
}

void PrepareTournament(PlayerSettingsData& profile, const std::vector<int>& universes) {
  // If the player never played in the last tournament, it has no results. Keeping it would hide the results
  // of all later ones.
  profile.Tournament.lastTournament.clear();
  GameOnAPI::currentMatchId.clear();  // it belongs to the last tournament
  const int own = profile.CurrentLoadout;
  // With loadout 4 chosen, universes {2} and 6 loadouts, the current one becomes 2 and
  // careerLoadout keeps 4. If 4 is allowed, careerLoadout isn't touched.
  profile.CurrentLoadout = ModeSwitch::AllowedLoadout(own, universes, std::ssize(profile.Loadouts));
  if (profile.CurrentLoadout != own) profile.Tournament.careerLoadout = own;
}

// Doesn't reload if a match has begun before the answer.
void PushAndReload() {
  // Remembers which load of the scene asked. If another load is active when the answer comes, the
  // menu has already been left and must not be loaded over it.
  PlayFabManager::Instance()->SendUserData([menu = Scenes::Active()] {
    if (Scenes::Active().load == menu.load) Scenes::Load(menu.index);
  });
}

}

void ModeSwitch::Start(Ref<MainSceneConnection> hub,
                       const std::function<void(PlayerSettingsData::TournamentData&)>& rewrite,
                       const std::vector<int>& unlockedUniverses) {
  auto& backend = *PlayFabManager::Instance();
  const auto profile = backend.PlayerSettings();
  if (!profile || IsUnderWay(hub)) return;
  GameOnManager::showPopupGameMode = false;  // the player has made this choice
  rewrite(profile->Tournament);
  profile->TakeCareerLoadout();
  // Must follow `rewrite`, because the mode is read from the data that it has just changed.
  if (profile->Tournament.TournamentMode()) {
    PrepareTournament(*profile, unlockedUniverses);
  } else {
    PrepareCareer(*profile);
  }
  backend.SetUserData("CurrentLoadout", ToText(profile->CurrentLoadout), false);
  backend.SetUserData("Tournament", JsonText(profile->Tournament), false);
  if (!hub) return PushAndReload();
  hub->ShowGameModeLoading(true);
  hub->LeaveMenu(PushAndReload);
}

int ModeSwitch::AllowedLoadout(int chosen, const std::vector<int>& universes, std::ptrdiff_t count) {
  // For universes {3, 5} and 8 loadouts, 5 stays 5 and 1 becomes 3. For {9}, 1 stays 1, since
  // there is no loadout 9. An empty list allows everything.
  const bool isAllowed = universes.empty() || std::ranges::count(universes, chosen) > 0;
  const bool exists = !universes.empty() && universes.front() >= 0 && universes.front() < count;
  return isAllowed || !exists ? chosen : universes.front();  // the service may send any number
}

void ModeSwitch::KeepLastTournament(PlayerSettingsData::TournamentData& tournament) {
  // An earlier tournament whose results are still unseen takes precedence. Call this before
  // clearing currentTournament, or there is nothing left to copy.
  if (tournament.lastTournament.empty()) tournament.lastTournament = tournament.currentTournament;
}
