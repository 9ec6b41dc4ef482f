/*
 * Builds the time and score at the top of a match and hands the changing parts to ResultsView. Two
 * layouts share one area: "Teams" has the time between two scores, while "Rivals" has the time,
 * two player rows and a plate for waves. The layouts take their starting positions from the
 * arrangement for play, so no motion has to run before the match. Two motions without duration
 * then switch "Rivals" between match and pause menu.
 */
#include "content/match/screen/live_score.h"

#include "content/match/screen/match_look.h"
#include "engine/base/text.h"
#include "engine/ui/canvas_group.h"
#include "game/framework/core/touch_controls.h"
#include "game/framework/texts/localization.h"
#include "game/match/bots/monster_waves.h"
#include "game/match/hud/color_keys.h"
#include "game/match/hud/hud.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/live_score.h"
#include "game/match/rules/utility_helper.h"

using namespace MatchLook;

namespace {

// 140 + 172 + 140 = 452, so 4 units remain on both sides of the time in a layout 460 wide.
constexpr float kWidth = 460, kHeight = 84, kTimeWidth = 172, kScoreWidth = 140;
constexpr Vec2 kRow{400, 56};
// The middles are 62 apart, which leaves 6 between rows that are 56 high.
constexpr float kRowOffset = 31;  // distance of each row from the middle between both

// In modes without teams, the time is above the rows during the match, and next to them in the top bar of the
// pause menu. Positions are those of the middle, relative to the middle of the top edge.
constexpr Vec2 kTimeInPlay{0, -42}, kTimeInMenu{-188, -42};
// Both rows together are 56 + 62 = 118 high. In play they reach from -92 to -210, 8 below the
// time, which ends at -84. In the menu they are 360 wide and start at -90, 12 to the right of the
// time.
constexpr Vec2 kRowsInPlay{0, -151}, kRowsInMenu{90, -42};
constexpr float kRowsScaleInMenu = 0.9f;

// The pivot is in the centre, so scaling the rows for the menu doesn't shift their middle.
Place MiddleAt(Vec2 position, Vec2 size) {
  return {{0.5f, 1}, {0.5f, 1}, {0.5f, 0.5f}, position, size};
}

// Arranges time and rows for the match or for the menu. Everything moves at once, because the rows would
// slide over the time.
Motion Arrangement(Ref<SceneObject> time, Ref<SceneObject> rows, Ref<CanvasGroup> wave, bool inMenu) {
  // The progress is ignored, so any call sets the final state. The references are captured by
  // value because the motion outlives this function.
  return {.show = [=](float) {
    const float scale = inMenu ? kRowsScaleInMenu : 1;
    PlaceOf(*time).position = inMenu ? kTimeInMenu : kTimeInPlay;
    PlaceOf(*rows).position = inMenu ? kRowsInMenu : kRowsInPlay;
    rows->SetLocalScale({scale, scale, 1});
    wave->opacity = inMenu ? 0 : 1;  // there is no room for it in the menu
  }};
}

// Both layouts cover the same area, so only one of them should be visible at a time.
SceneObject& AddLayout(SceneObject& live, const std::string& name) {
  SceneObject& layout = live.AddChild(name);
  PlaceOf(layout) = {Anchor::Top, {0, 0}, {kWidth, kHeight}};
  return layout;
}

SceneObject& AddTime(SceneObject& layout) {
  SceneObject& time = Plate(layout, "Time", MiddleAt(kTimeInPlay, {kTimeWidth, kHeight}), kNamePlate).Owner();
  Caption(time, "Value", Place(), "", 52).With<CountdownUpdater>();
  return time;
}

Ref<Text> AddTeamScore(SceneObject& teams, const std::string& name, Anchor side, Color color) {
  Image& plate = Plate(teams, name, {side, {0, 0}, {kScoreWidth, kHeight}}, color);
  return &Caption(plate.Owner(), "Value", Place(), "0", 56);
}

struct RowTexts {
  Ref<Widget> row;
  Ref<Text> place, name, score;
};
// The columns are 8 to 52 for the place, 60 to 290 for the name and 296 to 386 for the score. The
// first 8 units stay free for the mark of the own row.
RowTexts AddRow(SceneObject& rows, const std::string& name, float height) {
  Image& plate = Plate(rows, name, {Anchor::Center, {0, height}, kRow}, kNamePlate);
  SceneObject& row = plate.Owner();
  return {&plate, &Caption(row, "Place", {Anchor::Left, {8, 0}, {44, kRow.y}}, "", 34),
          &PlayerName(row, "Name", {Anchor::Left, {60, 0}, {230, kRow.y}}, 34),
          &Caption(row, "Score", {Anchor::Right, {-14, 0}, {90, kRow.y}}, "", 44, Anchor::Right)};
}

void AddRivals(SceneObject& rows, ResultsView& view) {
  const RowTexts other = AddRow(rows, "Other", -kRowOffset), own = AddRow(rows, "Own", kRowOffset);
  Plate(own.row->Owner(), "Mark", {Anchor::Left, {0, 0}, {8, kRow.y}}, Look::kAccent);
  // AddResults reads the position of this row, and the popup with the table finds the parent of
  // both rows through it.
  view.YourTransform = own.row;
  view.YourPosition = own.place;
  view.YourNickname = own.name;
  view.YourScore = own.score;
  view.OtherTransform = other.row;
  view.OtherPosition = other.place;
  view.OtherNickname = other.name;
  view.OtherScore = other.score;
}

// Shows the number of the wave, and how many of its monsters are left.
class WaveStatus : public Component {
 public:
  Ref<Text> text;

 private:
  void EachFrame() override {
    const auto* match = kv_UtilityHelper::GetGameManager();
    const auto* waves = match ? match->Get<MorkinSpawnManager>() : nullptr;
    // The text is only built anew when one of the two numbers has changed. Without a match or
    // waves, the last text stays.
    if (!waves || shown_ == std::pair(waves->WavesCount, waves->Left())) return;
    shown_ = {waves->WavesCount, waves->Left()};
    text->text = Format(Localization::GetValue("title_wave_number", {}), shown_.first) + "   " +
                 Format(Localization::GetValue("gp_monsters_left", {}), shown_.second);
  }
  // No real pair of counts should equal this, so even 0 and 0 are written the first time.
  std::pair<int, int> shown_{-1, -1};
};

}

void AddLiveScore(SceneObject& results, ResultsView& view) {
  SceneObject& live = results.AddChild("LiveScore");
  PlaceOf(live) = {Anchor::Top, {0, -kMargin}, {kWidth, kFinger}};
  if (OnTouchScreen()) live.Add<TouchButton>().Name = "ScoreBoard";

  SceneObject& teams = AddLayout(live, "Teams");
  view.ResultsTDM = &teams;
  AddTime(teams);
  // The fields are named after colours, but get the own team and the other team.
  view.BlueScore = AddTeamScore(teams, "OwnTeam", Anchor::Left, ColorKeys::MyTeamColor);
  view.RedScore = AddTeamScore(teams, "OtherTeam", Anchor::Right, ColorKeys::OtherTeamColor);

  SceneObject& alone = AddLayout(live, "Rivals");
  view.ResultsDM = &alone;
  SceneObject& rows = alone.AddChild("Rows");
  PlaceOf(rows) = MiddleAt(kRowsInPlay, {kRow.x, kRow.y + 2 * kRowOffset});
  AddRivals(rows, view);
  // The plate is a child of the rows, so it moves, shrinks and is hidden with them.
  SceneObject& wave = Plate(rows, "Wave", {Anchor::Bottom, {0, -62}, {kRow.x, 50}}, kNamePlate).Owner();
  wave.Add<WaveStatus>().text = &Caption(wave, "Words", Place(), "", 34);
  view.ResultsGV = &wave;
  auto& group = wave.Add<CanvasGroup>();
  SceneObject& time = AddTime(alone);
  auto& animator = results.Add<WidgetAnimator>();
  animator.Add("StartMenu", Arrangement(&time, &rows, &group, true));
  animator.Add("StartGameplay", Arrangement(&time, &rows, &group, false));
}
