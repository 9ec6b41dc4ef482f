#include "content/match_ui/plain_pages.h"

#include "content/match_ui/match_look.h"
#include "engine/scene/find.h"
#include "engine/ui/canvas_group.h"
#include "game/framework/core/touch_controls.h"
#include "game/framework/services/localization_text.h"
#include "game/match/player_properties.h"
#include "game/match/room_menu.h"
#include "game/match_ui/live_score.h"
#include "game/match_ui/match_results.h"
#include "game/match_ui/pause_screen.h"

using namespace MatchLook;

namespace {

// The players and their scores, as they are when it is shown.
class ScoreList : public Component {
 public:
  Ref<Text> names, scores;

 private:
  void WhenEnabled() override {
    names->text.clear();
    scores->text.clear();
    const auto* menu = Find<kv_RoomMenu>();
    if (!menu) return;
    for (const auto* list : {&menu->Playerlist, &menu->Playerlist1, &menu->Playerlist2}) {
      for (const PlayerPtr& player : *list) Add(player);
    }
  }
  void Add(const PlayerPtr& player) {
    names->text += player->nickname + "\n";
    scores->text += ToText(PlayerProperties::GetPlayerScore(player)) + "\n";
  }
};

void AddScoreList(SceneObject& page) {
  Image& plate = Plate(page, "Scores", {Anchor::Center, {0, 40}, {900, 480}}, kNamePlate);
  auto& list = plate.With<ScoreList>();
  const Place inside = Place::Fill({.left = 40, .right = 40, .top = 40, .bottom = 40});
  list.names = &PlayerName(plate.Owner(), "Names", inside, kSmallest, Anchor::TopLeft);
  list.scores = &PlayerName(plate.Owner(), "Points", inside, kSmallest, Anchor::TopRight);
}

// Leaves the room once the page has been there for a moment.
class OpeningMotion : public Component {
 public:
  Ref<MatchResultsController> controller;

 private:
  void WhenStarted() override { StartTimer("Opened", 0.5f, 0, &OpeningMotion::Opened); }
  void Opened() { controller->OnStartAnimationFinished(); }
};

SceneObject& AddControl(SceneObject& page, const std::string& name, const Place& place,
                        const std::string& key, const std::string& control, Color color) {
  Image& button = Pieces::Panel(page, name, place, color);
  if (!control.empty()) button.With<TouchButton>().Name = control;
  Localized(button.Owner(), "Label", Place(), key, Look::kHeading);
  return button.Owner();
}

}

void AddPlainPause(SceneObject& screen) {
  SceneObject& page = screen.AddChild("Pause");
  page.SetActive(false);
  page.Add<CanvasGroup>();
  auto& view = page.Add<PauseView>();
  page.Add<PauseController>().SetView(view);
  const Place middle{Anchor::Bottom, {0, 64}, {620, 120}};
  view.deployButton = &AddControl(page, "deploy", middle, "pause_deploy", "resume", Look::kAccent);
  view.resumeButton = &AddControl(page, "resume", middle, "pause_resume", "resume", Look::kAccent);
  view.respawnInButton = &AddControl(page, "respawn", middle, "pause_respawn", "", Look::kButton);
  view._deployCountdownText = view.deployButton->GetBelow<LocalizationTextUI>(true);
  view._respawnInCountdownText = view.respawnInButton->GetBelow<LocalizationTextUI>(true);
  AddControl(page, "leave", {Anchor::TopRight, {-kMargin, -kMargin}, {300, kFinger}}, "pause_leave",
             "leftroom", Look::kButton);
}

void AddPlainResults(SceneObject& screen) {
  SceneObject& results = screen.AddChild("Results");
  auto& live = results.Add<ResultsView>();
  results.Add<ResultsController>().SetView(live);
  live.PopupResults = &results.AddChild("PopupResults");
  live.PopupResults->SetActive(false);
  AddScoreList(*live.PopupResults);

  SceneObject& page = results.AddChild("MatchResults");
  page.SetActive(false);
  live.MatchResults = &page;
  auto& view = page.Add<MatchResultsView>();
  auto& controller = page.Add<MatchResultsController>();
  controller.SetView(view);
  page.Add<OpeningMotion>().controller = &controller;
  Pieces::Panel(page, "Veil", Place(), Look::kVeil);
  Localized(page, "Title", {Anchor::Top, {0, -120}, {1200, 90}}, "match_over", 72);
  AddScoreList(page);
  Button& quit =
      Pieces::TextButton(page, "btnQuit", {Anchor::Bottom, {0, 64}, {620, 120}}, "match_quit", Look::kAccent);
  quit.Child<Text>("Label").With<LocalizationTextUI>();
  quit.OnClick.Add(&view, &MatchResultsView::OnBtnQuitClick);
}
