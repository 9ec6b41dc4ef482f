// Leaving a match, and remembering the players met in it.
#include "engine/ui/widget_animator.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/character/customization_factory.h"
#include "game/account/just_unlocked.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/tournament/game_on_api.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/bots/trees_controller.h"
#include "game/match/hud/gauges.h"
#include "game/match/match_results_info.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/round_time.h"
#include "game/match/rules/setting_propiertis.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/weapons/crosshair.h"
#include "services/rooms/client.h"

namespace {

constexpr float kFadeSeconds = 0.5f;
constexpr float kMomentSeconds = 0.05f;  // seconds to wait before loading a scene
// Maximum seconds for reloading the account; a single request takes less.
constexpr float kLongestRefresh = 12;
constexpr float kLonePlayerSeconds = 15;
constexpr float kPatienceSeconds = 3;  // seconds to wait for a service that doesn't answer
constexpr const char* kPatience = "Patience";
constexpr int kRecentPlayers = 25;

}

bool kv_RoomMenu::IsTournament() {
  return Own::IsInTournament();
}

// --- leaving ---

void kv_RoomMenu::QuitMatch() {
  AnalyticsManager::Instance()->TrackChurn();
  LeftOfRoom();
  if (IsTournament()) GameOnAPI::Instance()->SubmitScore(GameOnAPI::currentMatchId, 0);
}

void kv_RoomMenu::LeftOfRoom() {
  TreesController::Instance()->DisableAllTrees();
  if (isConnected() && Rooms::InRoom()) {
    Rooms::Leave();
  } else {
    WhenRoomLeft();
  }
}

// If the match has finished, the result pages stay open. They return to the menu later.
void kv_RoomMenu::WhenRoomLeft() {
  if (std::exchange(RequestLeft, true)) return;
  StopRoutine(lonePlayer_);
  if (roundTime) roundTime->SetEnabled(false);
  GM->RoomCameraActivated(true);
  GM->SetBotCanSpawn(false);
  ShowHud(false);
  _crossHair->HideAim();
  if (!IsFinish) return FadeOut(false);
  GM->DestroyPlayer();
  HidePanel();
  if (_crossHair->CrossRoot()) _crossHair->CrossRoot()->Owner().SetActive(false);
}

void kv_RoomMenu::FadeOut(bool updateData) {
  StartRoutine(FadeOutC(updateData));
}

Routine kv_RoomMenu::FadeOutC(bool updateData) {
  CustomizationFactory::Clear();
  if (fadeBlack) {
    fadeBlack->Owner().SetActive(true);
    fadeBlack->SetTrigger("FadeOut");
  }
  co_await Seconds(kFadeSeconds);
  if (!updateData) StartTimer(kPatience, kPatienceSeconds, 0, &kv_RoomMenu::GoHome);
  if (auto* setUp = Get<kv_SettingPropiertis>()) setUp->SettingPropiertis();
  if (updateData && PlayFabManager::Instance()->IsClientAuthenticated()) {
    RefreshData();
  } else {
    SetRecentPlayers(IfAlive(this, [this] { GoHome(); }));
  }
  // Don't wait longer: requests queued behind unanswered ones can take a minute.
  co_await Seconds(kLongestRefresh);
  GoHome();
}

// Reloads the account, which the match has changed, then returns to the menu, even if loading fails.
void kv_RoomMenu::RefreshData() {
  const auto loaded = [this](bool) {
    const auto profile = Own::Profile();
    const int oldLevel = MatchResults->OldLevel;  // 0 if the match has brought no experience
    if (profile && oldLevel > 0 && MarkJustUnlocked(*profile, oldLevel, profile->Progress.CurrentLevel)) {
      PlayFabManager::Instance()->SendUserData(IfAlive(this, [this] { GoHome(); }));
    } else {
      GoHome();
    }
  };
  Own::Store().GetCombinedInfo(IfAlive(this, loaded));
}

void kv_RoomMenu::GoHome() {
  StopTimer(kPatience);
  StartRoutine(LoadRoomReturnScene());
}

Routine kv_RoomMenu::LoadRoomReturnScene() {
  co_await Seconds(kMomentSeconds);
  kv_UtilityHelper::LoadLevel(LeftRoomReturnScene);
}

// --- other players ---

void kv_RoomMenu::WhenPlayerJoined(const PlayerPtr& player) {
  CheckRecentPlayers(player);
  StopRoutine(lonePlayer_);
}

void kv_RoomMenu::WhenPlayerLeft(const PlayerPtr& player) {
  if (!isConnected()) return;
  CheckRecentPlayers(player);
  CheckPlayersForTournament();
}

// Ends a tournament match early if there are no opponents left and nobody joins.
void kv_RoomMenu::CheckPlayersForTournament() {
  const RoomInfo* room = Rooms::Room();
  if (!IsTournament() || IsFinish || !room || Rooms::Players().size() > 1) return;
  if (!Property<bool>(room->properties, PropiertiesKeys::Waiting))
    lonePlayer_ = StartRoutine(FinishMatchWithDelay());
}

Routine kv_RoomMenu::FinishMatchWithDelay() {
  co_await Seconds(kLonePlayerSeconds);
  if (!IsFinish) roundTime->FinishRoundNow();
}

void kv_RoomMenu::CheckRecentPlayers(const PlayerPtr& player) {
  if (player) CheckRecentPlayer(player);
  for (const PlayerPtr& other : Rooms::Players()) {
    if (!other->isLocal) CheckRecentPlayer(other);
  }
}

void kv_RoomMenu::CheckRecentPlayer(const PlayerPtr& player) {
  if (!std::ranges::count(recentPlayers, player)) recentPlayers.push_back(player);
}

void kv_RoomMenu::ApplyRecentPlayers(PlayerSettingsData& profile) {
  auto& known = profile.Progress.RecentPlayers;
  for (const PlayerPtr& met : recentPlayers) {
    // Players publish their id only after joining.
    const auto id = Property<std::string>(met->Table(), PropiertiesKeys::PlayFabIdKey);
    if (id.empty()) continue;
    const auto isHe = [&id](const RecentPlayer& one) { return one.PlayFabId == id; };
    // The service sets this flag, too, but the game would only read it at its next start.
    if (std::erase_if(known, isHe) == 0) profile.Progress.HasNewRecentPlayers = true;
    known.push_back({met->nickname, id});
  }
  if (std::ssize(known) > kRecentPlayers) known.erase(known.begin(), known.end() - kRecentPlayers);
}

void kv_RoomMenu::SetRecentPlayers(std::function<void()> onCompleted) {
  auto& backend = *PlayFabManager::Instance();
  const auto profile = backend.PlayerSettings();
  if (!profile || !backend.IsClientAuthenticated()) return onCompleted();
  ApplyRecentPlayers(*profile);
  if (recentPlayers.empty()) return onCompleted();
  backend.SetUserData("Progress", Json(profile->Progress).dump(), false);
  backend.SendUserData(std::move(onCompleted));
}
