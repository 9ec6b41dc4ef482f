/*
 * Displays the live score and replaces it with the result pages when the round ends. _OnEnable
 * looks up the match's components, reads the mode and chooses the panels. From then on, EachFrame
 * reads the current scores from the room menu, so nothing has to report a change. If the room menu
 * wasn't found, or the mode is CTF, EachFrame writes nothing.
 */
#include "game/match/rules/live_score.h"

#include "engine/base/text.h"
#include "engine/time/time.h"
#include "engine/ui/widget_animator.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/event_handler.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/round_time.h"
#include "game/match/rules/utility_helper.h"
#include "game/widgets/write_text.h"
#include "services/rooms/client.h"

namespace {

constexpr float kGlide = 5;  // share of the remaining distance per second

// Moves a row towards its place. New rows appear there.
void Glide(const Ref<Widget>& row, float height, bool isNew) {
  float& y = row->place.position.y;
  // The step shrinks with the distance. When two rows swap places at 60 frames per second, the
  // first step from -33 to 33 is 66 * 5 / 60 = 5.5 units, and the following ones are smaller.
  y = isNew ? height : Lerp(y, height, Time::FrameTime() * kGlide);
}

}

void ResultsView::WhenCreated() {
  animator = Get<WidgetAnimator>();
}
void ResultsView::SwitchView(bool gameplayView) {
  if (animator) animator->SetTrigger(gameplayView ? "StartGameplay" : "StartMenu");
  Show(TableGround, !gameplayView);
}

void ResultsController::ShowPopupResults() {
  View().PopupResults->SetActive(true);
}
void ResultsController::HidePopupResults() {
  View().PopupResults->SetActive(false);
}

void ResultsController::_OnEnable() {
  kv_EventHandler::OnRoundEnd.Hear(this, &ResultsController::ShowPopupResultsHideResultsDM);
  gameManager = kv_UtilityHelper::GetGameManager();
  if (!gameManager) return;
  _roundTime = gameManager->Get<kv_RoundTime>();
  _roomMenu = gameManager->Get<kv_RoomMenu>();
  if (_roundTime) _roundTime->UpdateNeeded();
  if (!_roomMenu) return;
  mode = _roomMenu->GetGameMode();
  // This mode has no live score here, so the panels below are left as they are.
  if (mode == GameMode::CTF) return;
  Show(View().ResultsTDM, mode == GameMode::TDM);
  // Every mode except TDM uses this panel. In GV, ResultsGV is shown in addition to it.
  Show(View().ResultsDM, mode != GameMode::TDM);
  Show(View().ResultsGV, mode == GameMode::GV);
}

void ResultsController::EachFrame() {
  if (!_roomMenu || mode == GameMode::CTF) return;
  if (mode == GameMode::TDM) {
    ShowTeamScores();
  } else {
    ShowRivals();
  }
}

void ResultsController::ShowTeamScores() const {
  WriteText(View().BlueScore, _roomMenu->Team_1_Score);
  WriteText(View().RedScore, _roomMenu->Team_2_Score);
}

// The rival is the leading player, or the second one if the local player leads. Players who haven't spawned
// yet have no place.
void ResultsController::ShowRivals() const {
  const ResultsView& view = View();
  const PlayerPtr own = Rooms::LocalPlayer();
  const auto& list = _roomMenu->Playerlist;
  // Players are matched by name. If the name isn't found, place equals the size of the list: with
  // three others listed it is 3, so hasPlace is false and the position stays blank. At index 1,
  // the player is shown as second and the rival is list[0]. An empty list counts as leading.
  const auto place = std::ranges::find(list, own->nickname, &Player::nickname) - list.begin();
  const bool leads = list.empty() || place == 0;
  const bool hasPlace = list.empty() || place < std::ssize(list);
  // An empty position text means that the row had no place until now. This must be read before the
  // next line writes the text.
  const bool isNew = hasPlace && view.YourPosition->text.empty();
  WriteText(view.YourPosition, hasPlace ? ToText(place + 1) : std::string());
  WriteText(view.OtherPosition, leads ? 2 : 1);
  WriteText(view.YourNickname, own->nickname);
  WriteText(view.YourScore, PlayerProperties::GetPlayerScore(own));
  Glide(view.YourTransform, leads ? tranformOffset : -tranformOffset, isNew);

  const bool hasRival = std::ssize(list) > (leads ? 1 : 0);
  // Must be read before SetActive below, or a rival's row that has just appeared would glide in
  // from its old height.
  const bool isNewRival = isNew || !view.OtherTransform->Owner().ActiveSelf();
  view.OtherTransform->Owner().SetActive(hasRival);
  if (!hasRival) return;
  // hasRival guarantees that this index exists: a leader needs a second entry, anyone else only
  // the first.
  const PlayerPtr& rival = list[leads ? 1 : 0];
  WriteText(view.OtherNickname, rival->nickname);
  WriteText(view.OtherScore, PlayerProperties::GetPlayerScore(rival));
  Glide(view.OtherTransform, leads ? -tranformOffset : tranformOffset, isNewRival);
}

void ResultsController::ShowPopupResultsHideResultsDM() {
  if (gameManager && mode == GameMode::GV) gameManager->RoomCameraActivated(true);
  const ResultsView& view = View();
  // Closes the table in case the player still has it open when the round ends.
  HidePopupResults();
  Show(view.MatchResults, true);
  for (const auto& live : {view.ResultsDM, view.ResultsTDM, view.ResultsGV}) Show(live, false);
}
