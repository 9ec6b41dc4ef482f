/*
 * Builds the pause menu of a match and the popups above it. AddPause creates a dark ground and a
 * page, both hidden, and connects PauseView and PauseController with the title, the ways out, the
 * loadouts, the settings and three buttons for entering the match. Several parts share one place
 * and rely on the view to show the right one. AddMatchPopups is separate, so that a caller can add
 * the popups after the other pages.
 */
#include "content/match/screen/pause.h"

#include "content/match/screen/match_look.h"
#include "content/menu/menu_look.h"
#include "content/menu/shop/popups.h"
#include "content/menu/social/social.h"
#include "content/menu/upgrades.h"
#include "content/tournament_badge.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/hud/pause_screen.h"
#include "game/match/hud/settings_screen.h"
#include "game/menu/loadout/pause_loadouts.h"
#include "game/widgets/replay_kit.h"
#include "game/widgets/tournament_badge.h"

using namespace MatchLook;

namespace {

constexpr Color kDarkness{0, 0, 0, 0.8f};  // the match remains faintly visible
constexpr float kLeft = 48;
constexpr float kWayWidth = 250, kWayGap = 24;

void AddTitle(SceneObject& page, PauseView& view) {
  view.ModeName = Localized(page, "Mode", {Anchor::TopLeft, {kLeft, -20}, {620, 68}}, "mode_title_monsters",
                            Look::kTitle, Anchor::Left)
                      .Get<LocalizationTextUI>();
  // The line for the career and the tournament badge share this place, so only one of them should
  // be visible.
  const Place below{Anchor::TopLeft, {kLeft, -86}, {620, 44}};
  view.careerGO = &Localized(page, "Career", below, "pause_career", kSmallest, Anchor::Left).Owner();
  view.tournamentGO = &page.AddChild("Tournament");
  PlaceOf(*view.tournamentGO) = below;
  view.tournamentBadge = &AddBadge(*view.tournamentGO);
  // This has to be a reference to the badge's own field. The text that came with the badge is
  // hidden, and the assignment below then makes the badge use the new text in its stead.
  Ref<SceneObject>& noPlace = view.tournamentBadge->leaderboardRankNone;
  noPlace->SetActive(false);
  noPlace =
      &Localized(*view.tournamentGO, "NoPlace", Place(), "pause_tournament", kSmallest, Anchor::Left).Owner();
}

ReplayKitInfo& AddRecorder(SceneObject& page, const std::string& name) {
  // Counted from the right, settings take 48 to 298 and leaving takes 322 to 572. The recorder
  // follows at 48 + 2 * 274 = 596.
  const Place place{Anchor::TopRight, {-kLeft - 2 * (kWayWidth + kWayGap), -16}, {kFinger, kFinger}};
  Button& button = Pieces::TextButton(page, name, place, {});
  auto& recorder = button.Owner().Add<ReplayKitInfo>();
  const Place inside{Anchor::Center, {0, 0}, {56, 56}};
  recorder.iconON = &Picture(button.Owner(), "On", inside, "Sprites/circle", Look::kBad).Owner();
  recorder.iconOFF = &Picture(button.Owner(), "Off", inside, "Sprites/ring", Look::kText).Owner();
  return recorder;
}

void AddWaysOut(SceneObject& page, PauseView& view, PauseController& controller) {
  PlainButton(page, "btnSettings", {Anchor::TopRight, {-kLeft, -16}, {kWayWidth, kFinger}}, "pause_settings",
              Look::kButton, "Settings");
  const Place place{Anchor::TopRight, {-kLeft - kWayWidth - kWayGap, -16}, {kWayWidth, kFinger}};
  // Leaving is not immediate: the controller is asked to show the question first.
  PlainButton(page, "btnLeave", place, "pause_leave", Look::kBad)
      .OnClick.Add(&controller, &PauseController::ShowPopupConfirm);
  // Both recorder buttons have the same place and call the same method of the view, so they should
  // not be visible together.
  view.BtnReplayKitRecord = &AddRecorder(page, "btnRecord");
  view.BtnReplayKitBroadcast = &AddRecorder(page, "btnBroadcast");
  view.BtnReplayKitRecord->Get<Button>()->OnClick.Add(&view, &PauseView::OnBtnRecordClick);
  view.BtnReplayKitBroadcast->Get<Button>()->OnClick.Add(&view, &PauseView::OnBtnRecordClick);
}

// Adds the button for entering the match, in the middle of the bottom edge.
SceneObject& AddWayIn(SceneObject& page, const std::string& name, const std::string& key,
                      const std::string& control) {
  const Place place{Anchor::Bottom, {0, 24}, {620, 120}};
  // Without a control, the button is just a sign: it has the plain colour and can't be pressed.
  // The one for waiting to respawn is built like this.
  const Color color = control.empty() ? Look::kButton : Look::kAccent;
  Button& button = PlainButton(page, name, place, key, color, control);
  button.interactable = !control.empty();
  button.Child<Text>("Label").size = 52;
  return button.Owner();
}

void AddLeaveQuestion(SceneObject& popups) {
  using namespace MenuLook;
  const auto [question, card] = AddPopup<PopupConfirmView>(popups, {900, 420}, "pause_leave_title");
  Sentence(card, "pause_leave_text");
  // "No" only closes the question. "Yes" works through the control "leftroom" instead of a handler
  // here.
  Answer(card, Anchor::BottomLeft, "btnNo", "pause_leave_no")
      .OnClick.Add(&question, &PopupConfirmView::Close);
  Answer(card, Anchor::BottomRight, "btnYes", "pause_leave", "leftroom").With<Image>().tint = Look::kBad;
}

}

PauseController& AddPause(SceneObject& screen) {
  // The ground is beside the page, not in it, so the opacity of the page's group doesn't affect
  // it. The controller gets it separately.
  SceneObject& darkness = Pieces::Panel(screen, "PauseGround", Place(), kDarkness).Owner();
  darkness.SetActive(false);
  SceneObject& page = screen.AddChild("Pause");
  page.SetActive(false);
  page.Add<CanvasGroup>();
  auto& view = page.Add<PauseView>();
  auto& controller = page.Add<PauseController>();
  controller.SetView(view);
  controller.pauseBG = &darkness;

  AddTitle(page.AddChild("Title"), view);
  AddWaysOut(page, view, controller);
  auto& loadouts = AddLoadouts(page);
  view.loadouts = &loadouts.Owner();
  // The player gets the character and equipment that the page shows.
  view.OnDeployEvent.Add(&loadouts, &PauseLoadouts::EquipmentLoadoutController::OnEquipmentApplyBtn);
  // All three buttons are in the same place, and PauseView::ToggleResumeButton selects one.
  // Deploying and resuming share the control "resume".
  view.deployButton = &AddWayIn(page, "deploy", "pause_deploy", "resume");
  view.resumeButton = &AddWayIn(page, "resume", "pause_resume", "resume");
  view.respawnInButton = &AddWayIn(page, "respawn", "pause_respawn", "");
  // The countdowns are written into the buttons' own labels, so the buttons have to exist by now.
  view._deployCountdownText = view.deployButton->GetBelow<LocalizationTextUI>(true);
  view._respawnInCountdownText = view.respawnInButton->GetBelow<LocalizationTextUI>(true);
  view.SettingsController = &AddMatchSettings(screen);
  // The settings are a page of their own beside this one, so they need their own recorder buttons.
  view.SettingsController->View().btnRecord = &AddRecorder(view.SettingsController->Owner(), "btnRecord");
  view.SettingsController->View().btnBroadcast =
      &AddRecorder(view.SettingsController->Owner(), "btnBroadcast");
  return controller;
}

void AddMatchPopups(SceneObject& screen) {
  SceneObject& popups = screen.AddChild("Popups");
  AddLeaveQuestion(popups);
  AddNotEnoughCurrency(popups);
  AddSupplies(popups);
  AddPlayerProfile(popups);
  // Added last, when all popups are already children of this object.
  popups.Add<PopupsRegistrator>();
}
