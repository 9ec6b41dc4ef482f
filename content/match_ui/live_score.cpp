/*
 * Builds the time and score panel and hands its parts to the ResultsView. Two variants are built
 * side by side: the plates of two teams, and the rows of the player and one rival. The time is
 * shared by both. A LiveLayout, held by the motions "StartMenu" and "StartGameplay", slides the
 * time and the rows between their places in play and in the pause screen.
 */
#include "content/match_ui/live_score.h"

#include "content/match_ui/match_look.h"
#include "game/framework/core/touch_controls.h"
#include "game/framework/core/virtual_input.h"
#include "game/match_ui/hud.h"
#include "game/match_ui/live_score.h"
#include "game/player/color_keys.h"

using namespace MatchLook;

namespace {

// Two score plates leave 460 - 2 * 140 = 180 units between them, so the time's 172 fit with 4 to
// spare on either side.
constexpr float kWidth = 460, kHeight = 84, kTimeWidth = 172, kScoreWidth = 140;
constexpr Vec2 kRow{400, 56};
constexpr float kRowOffset = 31;  // of the two rows from their middle
constexpr float kMoveSeconds = 0.25f;

// Without teams time and rows stand one below the other in play, and side by side in the upper bar of the
// pause screen. Places are those of their middles, from the upper edge's.
constexpr Vec2 kTimeInPlay{0, -42}, kTimeInMenu{-188, -42};
// In play the rows' upper edge is at -151 + 59 = -92, 8 units below the time's lower edge at -84.
// In the menu the time ends at x = -102 and the rows, 360 wide after scaling, begin at -90.
constexpr Vec2 kRowsInPlay{0, -151}, kRowsInMenu{90, -42};
constexpr float kRowsScaleInMenu = 0.9f;

// The pivot is the middle, so the scale set in Draw shrinks the rows evenly around their place.
Place MiddleAt(Vec2 position, Vec2 size) {
  return {{0.5f, 1}, {0.5f, 1}, {0.5f, 0.5f}, position, size};
}

// Each motion goes on from where the last one was.
struct LiveLayout {
  Ref<SceneObject> time, rows;
  // The share of the way into the menu, 0 in play and 1 in the menu, and its value when the
  // current motion began.
  float inMenu = 0, from = 0;

  // The motion shares ownership of the layout. If one stops at 0.6 on its way to 1, the way back
  // starts at 0.6 and is at 0.3 halfway, so nothing jumps.
  static Motion MoveTo(const std::shared_ptr<LiveLayout>& layout, float goal) {
    const auto show = [layout, goal](float progress) {
      // The start is taken here and not in MoveTo, which runs once, when the panel is built.
      if (progress == 0) layout->from = layout->inMenu;
      layout->inMenu = Lerp(layout->from, goal, progress);
      layout->Draw();
    };
    return {.seconds = kMoveSeconds, .show = show, .leadsIn = true};
  }
  void Draw() const {
    // With teams the rows are off, and the time has to stay between the two plates whatever inMenu
    // says.
    const float share = rows->ActiveSelf() ? inMenu : 0;
    const float scale = Lerp(1, kRowsScaleInMenu, share);
    PlaceOf(*time).position = Lerp(kTimeInPlay, kTimeInMenu, share);
    PlaceOf(*rows).position = Lerp(kRowsInPlay, kRowsInMenu, share);
    rows->SetLocalScale({scale, scale, 1});
  }
};

Ref<Text> AddTeamScore(SceneObject& teams, const std::string& name, Anchor side, Color color) {
  Image& plate = Plate(teams, name, {side, {0, 0}, {kScoreWidth, kHeight}}, color);
  return &Caption(plate.Owner(), "Value", Place(), "0", 56);
}

struct RowTexts {
  Ref<Widget> row;
  Ref<Text> place, name, score;
};
RowTexts AddRow(SceneObject& rows, const std::string& name, float height) {
  Image& plate = Plate(rows, name, {Anchor::Center, {0, height}, kRow}, kNamePlate);
  SceneObject& row = plate.Owner();
  // Across the 400 units: place 8 to 52, name 60 to 290, score 296 to 386.
  return {&plate, &Caption(row, "Place", {Anchor::Left, {8, 0}, {44, kRow.y}}, "", 34),
          &PlayerName(row, "Name", {Anchor::Left, {60, 0}, {230, kRow.y}}, 34),
          &Caption(row, "Score", {Anchor::Right, {-14, 0}, {90, kRow.y}}, "", 44, Anchor::Right)};
}

void AddRivals(SceneObject& rows, ResultsView& view) {
  const RowTexts other = AddRow(rows, "Other", -kRowOffset), own = AddRow(rows, "Own", kRowOffset);
  // The mark takes the 8 units that AddRow leaves free before the place.
  Plate(own.row->Owner(), "Mark", {Anchor::Left, {0, 0}, {8, kRow.y}}, Look::kAccent);
  view.YourTransform = own.row;
  view.YourPosition = own.place;
  view.YourNickname = own.name;
  view.YourScore = own.score;
  view.OtherTransform = other.row;
  view.OtherPosition = other.place;
  view.OtherNickname = other.name;
  view.OtherScore = other.score;
}

}

void AddLiveScore(SceneObject& results, ResultsView& view) {
  SceneObject& live = results.AddChild("LiveScore");
  PlaceOf(live) = {Anchor::Top, {0, -kMargin}, {kWidth, kFinger}};
  if (CrossPlatformInputManager::Active() == CrossPlatformInputManager::Source::Touch)
    live.Add<TouchButton>().Name = "ScoreBoard";

  SceneObject& teams = live.AddChild("Teams");
  PlaceOf(teams) = {Anchor::Top, {0, 0}, {kWidth, kHeight}};
  view.ResultsTDM = &teams;
  view.BlueScore = AddTeamScore(teams, "OwnTeam", Anchor::Left, ColorKeys::MyTeamColor);
  view.RedScore = AddTeamScore(teams, "OtherTeam", Anchor::Right, ColorKeys::OtherTeamColor);
  SceneObject& rows = live.AddChild("Rivals");
  PlaceOf(rows) = MiddleAt(kRowsInPlay, {kRow.x, kRow.y + 2 * kRowOffset});
  view.ResultsDM = &rows;
  AddRivals(rows, view);
  SceneObject& time = Plate(live, "Time", MiddleAt(kTimeInPlay, {kTimeWidth, kHeight}), kNamePlate).Owner();
  Caption(time, "Value", Place(), "", 52).With<CountdownUpdater>();

  auto& animator = results.Add<WidgetAnimator>();
  // Both motions need the same layout, or one wouldn't know where the other stopped. Time and rows
  // were placed for play above, which matches inMenu = 0, so no first Draw is needed.
  const auto layout = std::make_shared<LiveLayout>(LiveLayout{&time, &rows});
  animator.Add("StartMenu", LiveLayout::MoveTo(layout, 1));
  animator.Add("StartGameplay", LiveLayout::MoveTo(layout, 0));
}
