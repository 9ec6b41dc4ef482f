/*
 * Plays the menus and the match without a person, from one component that survives scene changes.
 * Every frame it decides whether a Fighter may steer the avatar; about twice a second it looks at
 * what the screen shows and takes one step, such as answering a popup, starting a match or leaving
 * the results. Input from a person suspends both for kYields seconds. The flags wasInMatch_ and
 * hasTold_ carry what has happened across scenes, so that no second match is started and the
 * scores are written once.
 */
#include "app/autopilot.h"

#include "app/fighter.h"
#include "content/match/maps.h"
#include "engine/base/text.h"
#include "engine/input/input.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "engine/ui/button.h"
#include "engine/ui/widget_animator.h"
#include "game/account/connection_popups.h"
#include "game/framework/core/popup_manager.h"
#include "game/framework/core/tutorial.h"
#include "game/framework/core/virtual_input.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/hud/pause_screen.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/menu/hub/first_visit.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/results/lootbox.h"
#include "game/menu/results/match_results.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/shell_popups.h"
#include "game/menu/squad/match_lobby.h"
#include "game/widgets/navigation.h"
#include "services/panels/panel.h"
#include "services/rooms/client.h"

namespace {

template <class T>
bool IsShown(const Ref<T>& part) {
  return part && part->Owner().Active();
}
// Being no template, this overload wins for scene objects, which are asked directly instead of
// through an owner.
bool IsShown(const Ref<SceneObject>& object) {
  return object && object->Active();
}

class Autopilot : public Component {
 public:
  int roundSeconds = 0;  // 0: against monsters

 private:
  static constexpr float kReaction = 0.5f;  // seconds between two checks of the screen
  static constexpr float kReads = 1.5f;     // the same, for the results after the match
  static constexpr float kYields = 5;       // seconds without playing after a person has used the controls
  static constexpr float kBreath = 0.01f;   // pixels to move the mouse: idle players are removed

  // Runs before the scene's own components, because presses and releases of buttons are only reported during
  // one frame.
  void EachFrame() override {
    // Without input this falls to zero and below, and the autopilot takes over again; any input
    // puts it back to 5 seconds.
    rests_ = IsAnybodyThere() ? kYields : rests_ - Time::FrameTime();
    const bool fights = rests_ <= 0 && match_ && match_->isPlaying && !match_->showMenu && !match_->IsFinish;
    // Destroying the fighter releases its controls, so nothing stays pressed in a pause, after the
    // end or once a person takes over.
    if (!fights) fighter_.reset();
    if (fights && !fighter_) fighter_.emplace(*match_->GameManager());
    if (fighter_) fighter_->Play(Time::FrameTime());
    wait_ -= Time::FrameTime();
    if (rests_ > 0 || wait_ > 0) return;
    // Set before Look(), because LookAtMatch() may replace it with the longer kReads.
    wait_ = kReaction;
    Look();
  }
  static bool IsAnybodyThere() {
    // LookAtMatch() feeds movements of kBreath itself. The threshold is twice that, 0.02 pixels,
    // or the autopilot would take its own movement for a person and stop.
    const bool looksAround = !Input::IsAway() && glm::length(Input::MouseMovement()) > 2 * kBreath;
    return looksAround || Input::AnyHeld() || Input::RawAxis("Horizontal") != 0 ||
           Input::RawAxis("Vertical") != 0;
  }
  void Look() {
    if (Panel* offer = Panel::Top()) return offer->Decline();  // or it would cover the next match
    if (!match_) match_ = Find<kv_RoomMenu>();
    if (match_) {
      wasInMatch_ = true;
      LookAtMatch(*match_);
    } else if (auto* hub = Find<MainSceneConnection>()) {
      LookAtMenu(*hub);
    }
  }

  void LookAtMenu(MainSceneConnection& hub) {
    // Each branch returns after one click, so the next check, half a second later, judges the
    // screen afresh.
    if (IsShown(hub._protectionRegulationPopupController))
      return hub._protectionRegulationPopupController->View().OnContinueClick();
    if (IsShown(hub._namePopupController)) return hub._namePopupController->View().OnSignInButtonClick();
    auto* lost = PopupManager::Instance()->GetRegisteredPopup<PopupLostConnectionView>();
    if (lost && lost->Owner().Active()) return lost->OnBtnReconnect();
    auto* training = PopupManager::Instance()->GetRegisteredPopup<PopupTrainingCompletedView>();
    if (training && training->Owner().Active()) return training->OnSkipButtonClick();  // or it plays alone
    const bool isLoading = IsShown(hub.LoadingPrefab) || IsShown(hub.LoadingMatchPrefab) ||
                           IsShown(hub.LoadingGameModeStartPrefab) || IsShown(hub.LoadingGameModeEndPrefab);
    // After a match, popups are still answered above, but nothing new is started. A loading screen
    // means waiting, or a match could be requested twice.
    if (wasInMatch_ || isLoading || !IsShown(hub._menuHUDController)) return;
    const Ref squad = hub.Get<MenuPages>()->Find<MatchLobbyController>();
    if (IsShown(squad)) return squad->View().OnBtnStartClick();  // after training, matches start here
    if (!Rooms::InLobby()) return;
    if (roundSeconds == 0) return hub.OwnGame(MapWithMonsters(), GameMode::GV);
    hub.SetRoundTime(roundSeconds);
    hub.BattleNow();
  }
  static int MapWithMonsters() {
    const auto& maps = MatchMaps();
    // Counts maps from 1: if the third is the first with monsters, the distance is 2 and the
    // result 3.
    return 1 + static_cast<int>(std::ranges::find_if(maps, &MatchMap::hasMonsters) - maps.begin());
  }

  // Presses "resume" to start each life. A pause in the middle of one is left alone: a person must have
  // opened it.
  void LookAtMatch(const kv_RoomMenu& menu) {
    // Between the end of the match and the arrival of the results, this is null and the code below
    // still runs.
    if (auto* results = menu.IsFinish ? Find<MatchResultsController>() : nullptr) {
      wait_ = kReads;
      // The exchange returns the old value, so only the first of these repeated checks writes the
      // scores.
      if (!std::exchange(hasTold_, true)) TellScores(menu);
      if (!IsShown(menu.fadeBlack)) LookAtResults(results->View());
      return;
    }
    auto& controls = CrossPlatformInputManager::Touch();
    if (IsShown(menu.PausePanel) && !menu.isPlaying) controls.Press("resume");
    controls.Release("resume");
    Input::FeedMouseMovement({kBreath, 0});
  }

  static void TellScores(const kv_RoomMenu& match) {
    std::string text;
    for (const auto* side : {&match.Playerlist, &match.Playerlist1, &match.Playerlist2}) {
      for (const PlayerPtr& player : *side)
        text += Format("{0} {1} ", player->nickname, PlayerProperties::GetPlayerScore(player));
    }
    Log::Write("The match has ended: " + text);
  }
  // Goes through all pages and boxes, then returns to the menu.
  static void LookAtResults(MatchResultsView& view) {
    auto* boxes = Find<MatchResultsRewardsController>();
    // The order matters: boxes first, then further pages, and quitting only when neither is left.
    // Each check does one of these.
    if (boxes && boxes->AvailableBoxes() > 0) return OpenBox();
    if (view.NextNavButton->Enabled()) return view.OnBtnNextClick();
    for (const auto& quit : {view.QuitButton, view.GreenQuitButton}) {
      if (IsShown(quit) && quit->interactable) return view.OnBtnQuitClick();
    }
  }
  static void OpenBox() {
    const auto boxes = FindAll<LootboxController>();
    // Opens one box per check; if none is closed at the moment, it does nothing until the next
    // one.
    const auto next = std::ranges::find_if(boxes, &LootboxController::Closed);
    if (next != boxes.end()) (*next)->OnLootboxClick();
  }

  Ref<kv_RoomMenu> match_;
  std::optional<Fighter> fighter_;  // only during a fight
  float wait_ = kReaction, rests_ = 0;
  bool wasInMatch_ = false, hasTold_ = false;
};

}

void StartAutopilotAgainstMonsters() {
  StartAutopilot(0);
}
void StartAutopilot(int roundSeconds) {
  Tutorial::SetDone();
  SceneObject& object = Create("Autopilot");
  // Set after the component exists, but in time: the first Look() comes only when wait_ has run
  // down from kReaction.
  object.Add<Autopilot>().roundSeconds = roundSeconds;
  KeepAcrossScenes(object);
}
