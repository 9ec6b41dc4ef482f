/*
 * Runs the page on which the player picks a map and one of two modes. The view turns clicks into
 * events, and the controller answers them by changing currentMode and drawing the view again from
 * it. Each time the page is enabled, it rebuilds the tiles and restores the last choice from
 * readyMapId and currentMode. ApplyChanges finally hands both to the hub.
 */
#include "game/menu/squad/own_game.h"

#include "engine/ui/image.h"
#include "engine/ui/look.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/widget_animator.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/own.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/squad/map_item.h"
#include "game/widgets/navigation.h"
#include "services/rooms/client.h"

// --- the page's widgets ---

void OwnGameGameMode::OnUpdate() {
  GameModeInfoDM->SetActive(CurrentMode == GameMode::FFA);
  GameModeInfoTDM->SetActive(CurrentMode == GameMode::TDM);
}

void OwnGameView::UpdateGameModeView(GameMode mode) {
  // Only stores the mode. The description changes when OnUpdate next runs, so that the text
  // doesn't switch before the animation has reached its middle.
  gameMode->CurrentMode = mode;
  btnPrevios->SetEnabled(mode != GameMode::FFA);
  btnNext->SetEnabled(mode != GameMode::TDM);
  const std::size_t page = mode == GameMode::FFA ? 0 : 1;
  for (std::size_t dot = 0; dot < paginator.size(); ++dot)
    paginator[dot]->tint = dot == page ? Look::kAccent : Look::kFaintText;
}

void OwnGameView::Unlock(bool unlocked, int levelNeeded) {
  UnlockedState->SetActive(unlocked);
  LockedState->SetActive(!unlocked);
  RequiredText->SetParameters(levelNeeded);
}

void OwnGameView::OnBtnPreviosClick() {
  gameMode->Get<WidgetAnimator>()->SetTrigger("Right");
  OnBtnPreviosClickEvent.Raise();
}

void OwnGameView::OnBtnNextClick() {
  gameMode->Get<WidgetAnimator>()->SetTrigger("Left");
  OnBtnNextClickEvent.Raise();
}

// --- the page's behaviour ---

void OwnGameController::_OnEnable() {
  OwnGameView& view = View();
  view.OnBtnStartClickEvent.Hear(this, &OwnGameController::ApplyChanges);
  view.OnBtnPreviosClickEvent.Hear(this, &OwnGameController::OnPreviosGameModeBtn);
  view.OnBtnNextClickEvent.Hear(this, &OwnGameController::OnNextGameModeBtn);
  ShowMaps();
  UpdateGameMode(currentMode);
  const auto profile = Own::Profile();
  // Without a profile the page stays locked. With the default levelToUnlock of 2, level 1 sees the
  // requirement and level 2 the start button.
  view.Unlock(profile && profile->Progress.CurrentLevel >= levelToUnlock, levelToUnlock);
  const bool isTrained = profile && profile->Progress.TrainingCompleted;
  const bool gathersSquad = Rooms::OthersCanCome() && !Own::IsInTournament();
  const char* next = gathersSquad ? "btn_match_lobby" : "menu_battle";
  view.lobbyButtonLocTextUI->SetLocalizationKey(isTrained ? next : "btn_start");
}

void OwnGameController::ShowMaps() {
  int number = 0;
  maps.Fit(mainSceneConnection->m_scenes, [&](MapItem& tile, const auto& map) {
    tile.UpdateView(map, number, number == readyMapId);
    tile.OnItemClick.Hear(this, &OwnGameController::OnItemClick);
    ++number;
  });
  // Here number equals the count of maps, so an empty list, or a kept choice beyond its end,
  // starts no scrolling.
  if (readyMapId < number) StartRoutine(ScrollTo(&maps.Shown()[readyMapId]->Owner()));
}

// Waits until the tiles have been laid out. Then scrolls the chosen one to the left edge, or as far as the
// list allows.
Routine OwnGameController::ScrollTo(Ref<SceneObject> tile) {
  co_await NextFrame();
  ScrollView& strip = *View().scrollRect;
  // The distance from the first tile becomes a fraction of the hidden width: a tile 600 to the
  // right with 1200 hidden gives 0.5. If nothing is hidden, there is nothing to scroll, and the
  // division by zero is avoided.
  const float before = PositionIn(maps.Shown().front()->Owner(), *tile).x;
  if (strip.HiddenSize().x > 0) strip.SetHorizontalPosition(before / strip.HiddenSize().x);
}

void OwnGameController::UpdateGameMode(GameMode mode) {
  currentMode = mode;
  View().UpdateGameModeView(mode);
}

void OwnGameController::OnPreviosGameModeBtn() {
  // FFA is the first page and TDM the last, so a step back from TDM leads to FFA.
  UpdateGameMode(currentMode == GameMode::TDM ? GameMode::FFA : GameMode::TDM);
}

void OwnGameController::ApplyChanges() {
  // Tiles count from 0 but map numbers from 1: the first tile starts map 1.
  const int mapNumber = readyMapId + 1;
  AnalyticsManager::Instance()->TrackLevel(mapNumber);
  mainSceneConnection->OwnGame(mapNumber, currentMode);
}
