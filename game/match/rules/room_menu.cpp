// The panel over the match, and spawning. See room_menu_leaving.cpp for the way back to the menu.
#include "game/match/rules/room_menu.h"

#include "engine/base/text.h"
#include "engine/picture/camera.h"
#include "engine/picture/screen.h"
#include "engine/time/time.h"
#include "engine/ui/widget_animator.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/core/popup_manager.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/bots/trees_controller.h"
#include "game/match/hud/hud.h"
#include "game/match/hud/pause_screen.h"
#include "game/match/hud/settings_screen.h"
#include "game/match/match_results_info.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/live_score.h"
#include "game/match/rules/loading_match.h"
#include "game/match/rules/round_time.h"
#include "game/match/weapons/crosshair.h"
#include "services/rooms/client.h"

using Controls = CrossPlatformInputManager;

namespace {

constexpr float kShownOut = -1;  // countdowns end here instead of at 0, so that 0 stays visible for a second
constexpr float kQuitButtonLocked = 1;  // seconds; the player may still be pressing buttons to fight

// Rounds up, so 2.1 is shown as 3 and 0 appears only when the time is really up. Values down to
// kShownOut are shown as 0 too.
std::string WholeSeconds(float left) {
  return ToText(static_cast<int>(std::ceil(std::max(left, 0.0f))));
}

}

bool kv_RoomMenu::IsTutor() const {
  return GM && GM->IsTutor;
}

// --- the start ---

void kv_RoomMenu::WhenCreated() {
  GM = Get<kv_GameManager>();
  roundTime = Get<kv_RoundTime>();
  _crossHair = Get<kv_Crosshair>();
  MatchResults = std::make_shared<MatchResultsInfo>();
  if (loadingMatch) loadingMatch->Owner().SetActive(true);  // visible from the first frame
}

void kv_RoomMenu::WhenStarted() {
  if (fadeBlack) fadeBlack->Owner().SetActive(false);
  if (!isConnected()) return SetEnabled(false);  // kv_RoundTime then loads the menu
  if (loadingMatch) {
    // Keeps EachFrame from counting down or deploying behind the waiting screen. ShowPausePanel
    // sets it again when that screen is gone.
    showMenu = false;
    // The bots come while the screen still covers the scene, one second before OnHide opens the
    // panel.
    loadingMatch->OnBeforeHide = [this] { StartRoutine(SpawnBots()); };
    loadingMatch->OnHide = [this] {
      ShowPausePanel();
      roundTime->SetReady(true);
    };
    loadingMatch->ShowLoading();
  } else {
    ShowPausePanel();
    StartRoutine(SpawnBots());
  }
  ShowHud(false);
  if (GamePlayHUD) GamePlayHUD->OnBackKeyEvent.Add(this, &kv_RoomMenu::ShowPause);
  if (IsTutor()) Settings()->View().OnBackBtnClickEvent.Add(this, &kv_RoomMenu::OnTutorSettingsBackBtnClick);
  CheckRecentPlayers();
}

Routine kv_RoomMenu::SpawnBots() {
  const auto profile = Own::Profile();
  if (!profile) co_return;
  const bool isAmongPlayers = profile->Tournament.TournamentMode() && Rooms::OthersCanCome();
  // No bots are wanted in a tournament match that other people can join. This must be set before
  // BotCanSpawn is asked below.
  if (isAmongPlayers) GM->SetBotCanSpawn(false);
  co_await NextFrame();
  // Bots spare players for some time after the TreesController was created. So every game creates it now, not
  // only the master's: otherwise, all bots would stop attacking players when another game becomes the master.
  if (GM->BotCanSpawn()) TreesController::Instance();
  // Only one game may create the bots, and only if there are none yet, or the match would get a
  // second set.
  if (Rooms::IsMaster() && GM->Bots().empty()) GM->SpawnBots();
}

// --- the panel ---

void kv_RoomMenu::ShowPause() {
  if (IsFinish) return;
  ShowPausePanel();
  ShowHud(false);
  _crossHair->HideAim();
}

// Opens the panel for three situations: a living player gets Resume, a dead one with RespawnIn
// above 0 gets Respawn, and otherwise Deploy is shown. Both countdowns start anew each time, so
// CountDown always begins with the wait after a death.
void kv_RoomMenu::ShowPausePanel() {
  using enum PauseView::BottomButton;
  KeepPicture();
  PauseView& panel = PausePanel->View();
  panel.SetDeployCountdown(ToText(deployAfter));
  panel.SetRespawnInCountdown(WholeSeconds(RespawnIn));
  // Stop locks the button again, so the delay applies after each death or end of play, but not
  // when a living player reopens the panel later.
  if (!canUseQuitButton) StartRoutine(UseQuitButton());
  showMenu = true;
  // A living player keeps their own view behind the panel.
  if (!isPlaying) GM->RoomCameraActivated(true);
  SwitchResults(false);
  PausePanel->Owner().SetActive(true);
  panel.ToggleResumeButton(isPlaying ? Resume : RespawnIn > 0 ? Respawn : Deploy);
  deployTimeout = deployAfter;
  respawnInTimeout = RespawnIn;
}

Routine kv_RoomMenu::UseQuitButton() {
  co_await Seconds(kQuitButtonLocked);
  canUseQuitButton = true;
}

// Clearing isPlaying is what makes the next ShowPausePanel offer Respawn or Deploy instead of
// Resume, and lets Deploy spawn the player again.
void kv_RoomMenu::Stop() {
  canUseQuitButton = false;
  isPlaying = showMenu = false;
  HidePanel();
}

void kv_RoomMenu::HidePanel() {
  SwitchResults(true);
  PausePanel->Owner().SetActive(false);
  if (Settings()) Settings()->Owner().SetActive(false);
}

void kv_RoomMenu::SwitchResults(bool inPlay) {
  if (ResultsPanel) ResultsPanel->View().SwitchView(inPlay);
}

void kv_RoomMenu::ShowHud(bool shown) {
  if (GamePlayHUD) GamePlayHUD->Owner().SetActive(shown);
  if (PlayerControls) PlayerControls->SetActive(shown);
}

Ref<SettingsController> kv_RoomMenu::Settings() const {
  return PausePanel->View().SettingsController;
}

void kv_RoomMenu::OnTutorSettingsBackBtnClick() {
  _crossHair->ShowAim();
}

// --- each frame ---

void kv_RoomMenu::EachFrame() {
  ReadPauseButton();
  // Runs before WantsToPlay, so the player is deployed in the same frame in which the time runs
  // out. For a living player, no time passes here.
  if (showMenu && !isPlaying) CountDown();
  if (showMenu && !IsFinish && WantsToPlay()) Deploy();
  // Deploy clears showMenu, so if both buttons are released in the same frame, playing wins over
  // quitting.
  if (showMenu && canUseQuitButton && Controls::GetButtonUp("leftroom")) QuitMatch();
  ReadScoreBoardButton();
  if (RotateCamera && !isPlaying) TurnOverview();
}

void kv_RoomMenu::ReadPauseButton() {
  if (!IsTutor()) {
    if (Controls::GetButtonUp("Pause")) ShowPause();
  } else if (Controls::GetButtonUp("Settings")) {
    // The tutorial opens the settings directly, without the pause panel, so there is no page to go
    // back to. OnTutorSettingsBackBtnClick brings the crosshair back.
    Settings()->SetPreviousPage(nullptr);
    Settings()->Owner().SetActive(true);
    _crossHair->HideAim();
  }
}

// Counts down the wait after a death first, then the time for choosing equipment.
void kv_RoomMenu::CountDown() {
  PauseView& panel = PausePanel->View();
  // A RespawnIn of 3 takes four seconds: 3, 2, 1 and 0 are shown for one second each, and at -1
  // the button changes to Deploy. The time for choosing equipment starts in the next frame.
  if (respawnInTimeout > kShownOut) {
    respawnInTimeout -= Time::FrameTime();
    if (respawnInTimeout <= kShownOut) return panel.ToggleResumeButton(PauseView::BottomButton::Deploy);
    // The text is only set when the number changes, not in each frame.
    if (const auto text = WholeSeconds(respawnInTimeout); text != panel.RespawnInCountdown())
      panel.SetRespawnInCountdown(text);
  } else if (deployTimeout > kShownOut) {
    const bool isCovered =
        (Settings() && Settings()->Owner().ActiveSelf()) || PopupManager::Instance()->IsShowing();
    // This time stands still while the settings or a popup cover the panel, so nobody is sent into
    // the match from behind them. The wait after a death isn't paused.
    if (!isCovered) deployTimeout -= Time::FrameTime();
    if (const auto text = WholeSeconds(deployTimeout); text != panel.DeployCountdown())
      panel.SetDeployCountdown(text);
  }
}

bool kv_RoomMenu::WantsToPlay() const {
  // AllowSpawnPlayer only holds back the automatic start, not the button. For a living player,
  // deployTimeout keeps the value from ShowPausePanel, so an open panel doesn't close by itself.
  const bool isOverdue = deployTimeout <= kShownOut && AllowSpawnPlayer;
  return (isOverdue || Controls::GetButtonUp("resume")) && Rooms::InRoom();
}

// Serves both resuming and spawning. Only ComeToLife sets isPlaying, so the checks before it still
// tell the two apart, and it has to stay last. A player who has asked to leave isn't spawned.
void kv_RoomMenu::Deploy() {
  KeepPicture();
  ReportDeployment();
  if (!isPlaying) PausePanel->View().OnDeployEvent.Raise();
  HidePanel();
  ShowHud(true);
  _crossHair->ShowAim();
  showMenu = false;
  if (!RequestLeft && !isPlaying) ComeToLife();
}

void kv_RoomMenu::ReportDeployment() {
  auto& analytics = *AnalyticsManager::Instance();
  // Reports the start once for this component, however often the player dies and returns. The
  // battle that is starting is added to the statistic: after 4 battles, 5 is sent.
  if (!std::exchange(isTrackEventStartBattle, true)) {
    analytics.TrackBattleStart(PlayFabManager::Instance()->GetStatistics("NumOfBattles") + 1);
    if (IsTournament() && Rooms::IsMaster()) analytics.TrackTournamentMatchSuccess();
  }
  if (IsTutor()) return;  // its character and gun are borrowed
  analytics.TrackGunDeployed();
  analytics.TrackIPDeployed();
}

void kv_RoomMenu::ComeToLife() {
  // Has to come before SpawnPlayer, which is given the team that is read again from the player's
  // properties.
  if (GetTeamEnum(Rooms::LocalPlayer()) == Team::None) GM->SetPlayerTeam(Rooms::LocalPlayer());
  if (!IsTutor() && roundTime) roundTime->TryToShowTrainingMatchHint();
  GM->SpawnPlayer(GetTeamEnum(Rooms::LocalPlayer()));
  isPlaying = true;
}

void kv_RoomMenu::ReadScoreBoardButton() {
  if (!ResultsPanel) return;
  // The crosshair is only touched while the panel is closed, because opening the panel has already
  // hidden it. If there were no scores to show, releasing the button does nothing, since the table
  // isn't active.
  if (Controls::GetButtonDown("ScoreBoard") && !IsFinish && HasScores()) {
    ResultsPanel->ShowPopupResults();
    if (!showMenu) _crossHair->HideAim();
  }
  // No "else": a short press may begin and end in the same frame.
  if (Controls::GetButtonUp("ScoreBoard") && ResultsPanel->View().PopupResults->ActiveSelf()) {
    ResultsPanel->HidePopupResults();
    if (!showMenu) _crossHair->ShowAim();
  }
}

// Tells whether the table would have any rows. Teams have a list each, while modes without teams
// share Playerlist.
bool kv_RoomMenu::HasScores() const {
  switch (GetGameMode()) {
    case GameMode::TDM:
      return !Playerlist1.empty() || !Playerlist2.empty();
    case GameMode::CTF:
      return false;
    default:
      return !Playerlist.empty();
  }
}

// Turns the camera's parent, which has no other children.
void kv_RoomMenu::TurnOverview() const {
  SceneObject* holder = GM->m_RoomCamera ? GM->m_RoomCamera->Owner().Parent() : nullptr;
  // Scaled by the frame time, so RotSpeed counts per second: a speed of 10 turns by 0.2 per frame
  // at 50 frames per second.
  if (holder) holder->Turn({0, RotSpeed * Time::FrameTime(), 0});
}
