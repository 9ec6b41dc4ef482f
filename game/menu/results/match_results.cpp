/*
 * Runs the screen after a match: it picks the pages for the kind of match, shows the verdict,
 * passes the results on and moves between pages. OnCreate() prepares everything once, but the
 * buttons stay disabled until the start animation has finished and UpdateView() has slid in the
 * first page. Each turn changes curPage and previosPage and runs UpdateView() again, which updates
 * dots, buttons and pages from them. If there is a page of boxes, its events and boxesInavailable
 * decide when the player may leave.
 */
#include "game/menu/results/match_results.h"

#include "engine/base/clock.h"
#include "engine/scene/template.h"
#include "engine/storage/files.h"
#include "engine/ui/toggle.h"
#include "engine/ui/widget_animator.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/own.h"
#include "game/framework/texts/localization.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/match_results_info.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/utility_helper.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/results/experience_page.h"
#include "game/menu/results/reward_strips.h"
#include "game/menu/results/scoreboard.h"
#include "game/widgets/navigation.h"
#include "game/widgets/write_text.h"
#include "services/device/dialogs.h"

namespace {

constexpr float kTurnSeconds = 0.3f;  // seconds until the next page can be opened

void Show(const Ref<Button>& button, bool shown) {
  button->Owner().SetActive(shown);
}

// Passes the results to a page. Does nothing if the page doesn't exist.
template <class Controller>
void Fill(const Ref<WidgetAnimator>& page, const std::shared_ptr<MatchResultsInfo>& results) {
  // Also does nothing if the page lacks this controller.
  if (auto* controller = page ? page->Get<Controller>() : nullptr) controller->UpdateView(results);
}

}

// --- building the screen ---

void MatchResultsController::OnCreate() {
  gameManager = kv_UtilityHelper::GetGameManager();
  if (gameManager) roomMenu = gameManager->Get<kv_RoomMenu>();
  // The mode flags must be known before CollectPages(), and the pages before AddDots(). Without a
  // room, both the check here and the handing over of results are skipped, but the pages are still
  // built.
  isMorkinMode = roomMenu && roomMenu->GetGameMode() == GameMode::GV;
  isTournament = Own::IsInTournament();
  CollectPages();
  AddDots();
  Judge();
  if (roomMenu) HandOverResults();
}

void MatchResultsController::CollectPages() {
  const MatchResultsView& view = View();
  if (isTournament) {
    pages = {view.ScoreboardAnimator, view.TournamentAnimator};
  } else if (isMorkinMode) {
    pages = {view.ScoreboardAnimator, view.GravemoorAnimator};
  } else {
    pages = {view.ScoreboardAnimator, view.ExperienceAnimator, view.RewardsAnimator};
  }
  // Missing pages are removed, so that curPage counts without gaps and each remaining page gets
  // one dot.
  std::erase(pages, nullptr);
}

MatchResultsRewardsController* MatchResultsController::RewardsController() const {
  const auto& page = View().RewardsAnimator;
  // The same conditions as in CollectPages(): the page may exist in the view without being part of
  // this screen.
  return page && !isTournament && !isMorkinMode ? page->Get<MatchResultsRewardsController>() : nullptr;
}

void MatchResultsController::AddDots() {
  const MatchResultsView& view = View();
  // Centres the row. With an offset of 60, three dots are at -60, 0 and 60, and two are at -30 and
  // 30.
  const float middle = static_cast<float>(pages.size() - 1) / 2;
  for (int i = 0; i < std::ssize(pages); ++i) {
    SceneObject& dot = Instantiate(*view.PaginatorPage, &view.PaginatorParent->Owner());
    PlaceOf(dot).position = {(static_cast<float>(i) - middle) * view.PaginatorOffset, 0};
    auto& toggle = *dot.Get<Toggle>();
    // UpdateView() looks up a page's dot by its index in this group, so the dots are added in the
    // order of the pages.
    toggle.SetGroup(view.PaginatorParent.Get());
    toggle.OnChanged.Add(this, &MatchResultsController::OnPaginatorValueChanged);
  }
}

void MatchResultsController::Judge() {
  const MatchResultsView& view = View();
  auto* scoreboard =
      view.ScoreboardAnimator ? view.ScoreboardAnimator->Get<PopupResultsController>() : nullptr;
  // Without a scoreboard there is no status, so titles and backgrounds stay as they were.
  if (!scoreboard) return;
  switch (scoreboard->UpdateView()) {
    case PopupResultsController::PlayerStatus::Boss:
      // In this mode, the winner's background is combined with neutral titles: one for the big
      // title, another for those on the pages.
      if (roomMenu && roomMenu->GetGameMode() == GameMode::FFA)
        return ShowVerdict(view.BgWin, view.TitleBgWin, BigTitleMatchCompleted, BigTitleTheEndText);
      return ShowVerdict(view.BgWin, view.TitleBgWin, BigTitleWinText, BigTitleWinText);
    case PopupResultsController::PlayerStatus::Loser:
      if (isMorkinMode)
        return ShowVerdict(view.BgTheEnd, view.TitleBgTheEnd, BigTitleTheEndText, BigTitleTheEndText);
      return ShowVerdict(view.BgLose, view.TitleBgLose, BigTitleLoseText, BigTitleLoseText);
    case PopupResultsController::PlayerStatus::Man:
      return ShowVerdict(view.BgNoOne, view.TitleBgWin, BigTitleNoOneText, BigTitleNoOneText);
  }
}

void MatchResultsController::ShowVerdict(const Ref<SceneObject>& background,
                                         const Ref<SceneObject>& titleBackground, const std::string& bigTitle,
                                         const std::string& otherTitles) {
  const MatchResultsView& view = View();
  // Comparing each object with the chosen one also hides the others, so the result doesn't depend
  // on what was visible before.
  for (const auto& one : {view.BgWin, view.BgLose, view.BgNoOne, view.BgTheEnd}) Show(one, one == background);
  for (const auto& one : {view.TitleBgWin, view.TitleBgLose, view.TitleBgTheEnd})
    Show(one, one == titleBackground);
  view.BigTitleText->SetLocalizationKey(bigTitle);
  for (const auto& title : view.BigTitles) title->SetLocalizationKey(otherTitles);
}

void MatchResultsController::HandOverResults() {
  const MatchResultsView& view = View();
  const auto& results = roomMenu->MatchResults;
  Show(view.AllPlayersLeft, (isTournament || isMorkinMode) && results->forceFinish);
  if (isTournament) {
    Fill<MatchResultsTournamentController>(view.TournamentAnimator, results);
  } else if (isMorkinMode) {
    Fill<MatchResultGravemoorController>(view.GravemoorAnimator, results);
  } else {
    Fill<MatchResultsExperienceController>(view.ExperienceAnimator, results);
    Fill<MatchResultsRewardsController>(view.RewardsAnimator, results);
  }
}

void MatchResultsController::_OnEnable() {
  auto& view = View();
  view.OnBtnPreviosClickEvent.Hear(this, &MatchResultsController::OnBtnPreviosClick);
  view.OnBtnNextClickEvent.Hear(this, &MatchResultsController::OnBtnNextClick);
  view.OnBtnQuitClickEvent.Hear(this, &MatchResultsController::OnBtnQuitClick);
  view.OnBtnNextMatchClickEvent.Hear(this, &MatchResultsController::OnBtnNextMatchClick);
  if (auto* boxes = RewardsController()) {
    boxes->OnAwardBoxOpenedEvent.Hear(this, &MatchResultsController::ShowRewardsBottomButton);
    boxes->OnShowGreenQuitButton.Hear(this, &MatchResultsController::OnShowGreenQuitButton);
  }
  // Nothing can be pressed until UpdateView() has finished for the first time.
  SetArrows(false);
}

void MatchResultsController::OnStartAnimationFinished() {
  if (roomMenu) roomMenu->LeftOfRoom();
  StartRoutine(UpdateView());
}

// --- changing pages ---

void MatchResultsController::OnBtnPreviosClick() {
  // SetArrows() enables this button only if there is a page before the current one. Turn() doesn't
  // check the range itself, so this test keeps curPage valid.
  if (View().PreviosNavButton->Enabled()) Turn(-1);
}
void MatchResultsController::OnBtnNextClick() {
  if (!View().NextNavButton->Enabled()) return;
  Turn(1);
  // Turn() has already changed curPage, so the number of the new page is reported.
  AnalyticsManager::Instance()->TrackBtnNext(curPage);
}

void MatchResultsController::Turn(int step) {
  previosPage = curPage;
  curPage += step;
  StartRoutine(UpdateView());
}

Routine MatchResultsController::UpdateView() {
  View().PaginatorParent->Owner().SetActive(true);
  View().PaginatorParent->Toggles()[curPage]->SetOn(true);
  // Must run before SetArrows(false): SwitchQuitButton() can make the buttons for leaving usable,
  // which would undo the lock while the pages move. It also updates boxesInavailable, which
  // SetArrows(true) reads later.
  ShowButtons();
  SetArrows(false);
  SlidePages();
  co_await Seconds(kTurnSeconds);
  SetArrows(true);
}

void MatchResultsController::OnPaginatorValueChanged(bool isOn) {
  // A turn changes two dots. The one switched on updates the markers of all dots, so the other can
  // be ignored.
  if (!isOn) return;
  for (const auto& dot : View().PaginatorParent->Toggles())
    dot->Owner().GetBelow<WidgetAnimator>(true)->Owner().SetActive(dot->IsOn());
}

// Disables the buttons while the pages move. The button for leaving appears where "next" was, so a double tap
// could press it by accident.
void MatchResultsController::SetArrows(bool usable) {
  const MatchResultsView& view = View();
  view.PreviosNavButton->SetEnabled(usable && curPage > 0);
  // With three pages, "next" works on pages 0 and 1, but not on 2.
  view.NextNavButton->SetEnabled(usable && curPage < std::ssize(pages) - 1);
  view.PrevButton->interactable = view.NextButton->interactable = usable;
  view.QuitButton->interactable = view.GreenQuitButton->interactable =
      usable && (boxesInavailable || !RewardsController());
}

// Pages hide themselves after sliding out.
void MatchResultsController::SlidePages() {
  const bool isForward = curPage > previosPage;
  // A page that slid out earlier is hidden, so it must be active again before it gets its trigger.
  pages[curPage]->Owner().SetActive(true);
  pages[curPage]->SetTrigger(isForward ? "RightIn" : "LeftIn");
  // On the first call, both numbers are 0, so a page comes in but none leaves. Going back from
  // page 1 to 0 triggers "LeftIn" on page 0 and "RightOut" on page 1.
  if (curPage != previosPage) pages[previosPage]->SetTrigger(isForward ? "LeftOut" : "RightOut");
}

void MatchResultsController::ShowButtons() {
  const MatchResultsView& view = View();
  const bool isLast = curPage == std::ssize(pages) - 1;
  // Never reset, so going back from the last page doesn't take away the right to leave.
  if (isLast) lastPageWasShown = true;
  if (RewardsController()) {
    SwitchQuitButton();
    Show(view.NextButton, !isLast && !boxesInavailable);
  } else {
    // Without boxes, the green button is the only one for leaving. It replaces "next" as soon as
    // the last page has been shown.
    Show(view.QuitButton, false);
    Show(view.GreenQuitButton, lastPageWasShown);
    Show(view.NextButton, !lastPageWasShown);
  }
  Show(view.PrevButton, curPage > 0);
  Show(view.ShareButton, curPage == 0);
}

// --- leaving ---

void MatchResultsController::ShowRewardsBottomButton() {
  lastPageWasShown = true;
  SwitchQuitButton();
}
void MatchResultsController::OnShowGreenQuitButton() {
  showGreenQuitButton = true;
  SwitchQuitButton();
}

// Players can leave once they have opened all available boxes. After that, the button is also shown on the
// other pages.
void MatchResultsController::SwitchQuitButton() {
  const MatchResultsView& view = View();
  // On the last page, the button is visible even while boxes are left to open, but it can't be
  // pressed yet.
  const bool isShown = lastPageWasShown && (boxesInavailable || curPage == std::ssize(pages) - 1);
  Show(view.QuitButton, isShown && !showGreenQuitButton);
  Show(view.GreenQuitButton, isShown && showGreenQuitButton);
  const auto& boxes = *RewardsController();
  // Either condition is enough. With three closed boxes of which two may be opened, the player can
  // leave after the second, although one is still closed. The flag is never reset.
  if (boxes.AvailableBoxes() == 0 || boxes.ClosedBoxesNumber() == 0) boxesInavailable = true;
  // Set here as well, so that opening the last box enables the button at once, without a turn of
  // the page.
  view.QuitButton->interactable = view.GreenQuitButton->interactable = boxesInavailable;
}

void MatchResultsController::OnBtnQuitClick() {
  if (!roomMenu) return;
  AnalyticsManager::Instance()->TrackBtnComplete();
  roomMenu->FadeOut(true);
}

void MatchResultsController::OnBtnNextMatchClick() {
  // Must be set before leaving, as OnBtnQuitClick() starts the fade out of this screen.
  MainSceneConnection::nextMatchId = MainSceneConnection::currentMatchId;
  OnBtnQuitClick();
}

// --- sharing ---

void MatchResultsController::OnBtnShareClick() {
  if (!takingShare) StartRoutine(TakeSSAndShare());
}

Routine MatchResultsController::TakeSSAndShare() {
  // Set before the first wait, so that more presses during the capture don't start a second one.
  takingShare = true;
  // The screenshot is taken once the frame has been drawn completely.
  co_await FrameEnd();
  const std::string name = "Rookfall_" + Clock::Shared().Local().ToText("yyyy-MM-dd_hh-mm-ss") + ".png";
  const auto file = Files::CacheFolder() / name;
  // Shares the picture only if it could be written.
  if (Files::Write(file, kv_UtilityHelper::CaptureScreenshot()))
    Device::Share(Localization::GetValue("product_name", {}),
                  Localization::GetValue("My kestrun results!", {}), file);
  // Reached after a failed write too; otherwise the button would do nothing from then on.
  takingShare = false;
}
