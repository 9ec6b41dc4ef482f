/*
 * Builds the table of players in three layouts on one page: two teams, everybody, and players
 * against monsters. A Table describes the columns and widths; AddTable turns it into a heading and
 * a template, from which the rows are made later. All parts are entered in one PopupResultsView,
 * which the controller receives at the end. The layouts start hidden. The same code serves the
 * overlay during the match and the results page, with other distances and some additions after the
 * match.
 */
#include "content/match/screen/scoreboard.h"

#include "content/match/screen/match_look.h"
#include "engine/scene/template.h"
#include "game/match/hud/color_keys.h"
#include "game/menu/results/scoreboard.h"

using namespace MatchLook;

namespace {

constexpr float kHead = 70, kRow = 78, kGap = 8, kStep = kRow + kGap;
constexpr float kScoreColumn = 100, kColumn = 88, kNarrowColumn = 72;
// Two team tables side by side leave 1800 - 2 * 880 = 40 units between them.
constexpr float kTeamWidth = 880, kWidth = 1300;
constexpr int kRows = 8;
constexpr float kSign = 52;  // size of icons for columns and players
// Distance from the top edge during the match, with and without teams.
constexpr float kTeamsDown = 340, kAllDown = 130;
constexpr float kPageWidth = 1800;

// The columns have icons as headings, because words would be too wide in some languages.
struct Column {
  // The member of the row's view that receives the text of this column, so a new column needs a
  // member there.
  Ref<Text> PopupResultsItemView::* figure;
  const char* sign;
};
using Columns = std::vector<Column>;
using Item = PopupResultsItemView;
// The score must be in both lists and come last: PlaceOfColumn gives the last column the greater
// width, and BuildRow changes the look of _score without checking for it.
const Columns kUsual{{&Item::_kills, "skull"},
                     {&Item::_deaths, "close"},
                     {&Item::_assistScore, "friends"},
                     {&Item::_score, "star"}};
const Columns kMonsters{{&Item::_kills, "skull"},
                        {&Item::wave, "flag"},
                        {&Item::time, "clock"},
                        {&Item::_assistScore, "friends"},
                        {&Item::_score, "star"}};

struct Table {
  float width;
  // Only a reference, though row templates keep a copy of the Table. The columns must outlive
  // them, as the constants above do.
  const Columns& columns;
  float column;     // width of a column, except for the score on the right
  bool afterMatch;  // only then, tapping a row shows that player

  // Counts from the right edge, and `number` must be below the number of columns. In a team table,
  // the score ends 16 from the edge and is 100 wide. Column 0 has three columns to its right, so
  // it ends at 16 + 100 + 2 * 72 = 260 from the edge.
  Place PlaceOfColumn(std::size_t number, float height) const {
    const std::size_t left = columns.size() - 1 - number;
    if (left == 0) return {Anchor::Right, {-16, 0}, {kScoreColumn, height}};
    return {Anchor::Right, {-16 - kScoreColumn - column * static_cast<float>(left - 1), 0}, {column, height}};
  }
  // What the columns leave for the name. In a team table this is 880 - 196 - 24 - 100 - 3 * 72 =
  // 344; the 24 are the margin of 16 on the right and 8 between the name and the first column.
  float NameWidth(float from) const {
    return width - from - 24 - kScoreColumn - column * static_cast<float>(columns.size() - 1);
  }
};

// Builds a row one step above the place of the first row: CreateRows moves it down by its number, starting
// at 1.
void BuildRow(SceneObject& object, const Table& table) {
  // The template's offset is 86 - 70 - 8 = 8. One step of 86 down puts the first row at -78, which
  // is 8 below the heading.
  PlaceOf(object) = {Anchor::TopLeft, {0, kStep - kHead - kGap}, {table.width, kRow}};
  auto& plate = object.Add<Image>();
  plate.tint = kNamePlate;
  plate.catchesPointer = false;
  auto& row = object.Add<PopupResultsItemView>();
  if (table.afterMatch) object.Add<Button>().OnClick.Add(&row, &PopupResultsItemView::OnMoreOptionsClick);

  // Added before the texts and pictures, so that it lies behind them.
  row._youGO = &Plate(object, "Own", Place(), kOwnRow).Owner();
  row._posNumber = &Caption(object, "Place", {Anchor::Left, {12, 0}, {52, kRow}}, "", kSmallest);
  row._posNumber->color = Look::kFaintText;
  const Place sign{Anchor::Left, {70, 0}, {kSign, kSign}};
  row._killSign = &Picture(object, "KillSign", sign, "Images_Killsigns/image_killsign_00");
  // Has the same place as the kill sign and covers it when shown. The picture inside leaves a rim
  // of 3 units.
  row._fbMask = &Plate(object, "Frame", sign, Look::kInset).Owner();
  row._fbImage = &Plate(*row._fbMask, "Picture", Place::Fill({3, 3, 3, 3}), Look::kText);
  row._fbMask->SetActive(false);
  row._curLevel = &Caption(object, "Level", {Anchor::Left, {130, 0}, {56, kRow}}, "", kSmallest);
  row._curLevel->color = Look::kFaintText;
  constexpr float kNameAt = 196;
  row._name = &PlayerName(object, "Name", {Anchor::Left, {kNameAt, 0}, {table.NameWidth(kNameAt), kRow}}, 34);
  for (std::size_t i = 0; i < table.columns.size(); ++i) {
    const Column& column = table.columns[i];
    auto& figure = Caption(object, column.sign, table.PlaceOfColumn(i, kRow), "", 34);
    // Members without a column are not set here, such as `wave` in the usual table or `_deaths` in
    // the one for monsters.
    row.*column.figure = &figure;
  }
  row._score->color = Look::kGold;
  row._score->size = kFigure;
}

// Adds the heading of a table. The rows are added to it.
SceneObject& AddTable(SceneObject& parent, const std::string& name, const Place& place, const Table& table,
                      Color color, PopupResultsView::Rows& rows) {
  SceneObject& head = Plate(parent, name, place, color).Owner();
  for (std::size_t i = 0; i < table.columns.size(); ++i) {
    SceneObject& cell = head.AddChild(table.columns[i].sign);
    PlaceOf(cell) = table.PlaceOfColumn(i, kHead);
    Picture(cell, "Sign", {Anchor::Center, {0, 0}, {44, 44}}, std::string("Sprites/") + table.columns[i].sign,
            Look::kText);
  }
  rows.table = &head;
  // Captures the table by value, because callers pass a local or temporary one.
  rows.row = std::make_shared<Template>([table](SceneObject& row) { BuildRow(row, table); });
  return head;
}

Ref<Text> AddScore(SceneObject& head, const std::string& name, float left, Color color = Look::kText) {
  Text& score = Caption(head, name, {Anchor::Left, {left, 0}, {160, kHead}}, "", 48, Anchor::Left);
  score.color = color;
  return &score;
}

template <class Layout>
Ref<Layout> AddLayout(SceneObject& page, const std::string& name, Vec2 size, float down) {
  SceneObject& layout = page.AddChild(name);
  PlaceOf(layout) = {Anchor::Top, {0, -down}, size};
  layout.SetActive(false);
  return &layout.Add<Layout>();
}

void AddTeams(SceneObject& page, PopupResultsView& view, bool afterMatch) {
  // Half of the eight rows for each team: 70 + 86 * 8 / 2 = 414.
  const float height = kHead + kStep * kRows / 2;
  view._teamDeathMatchResults =
      AddLayout<TeamDeathMatchResults>(page, "Teams", {kPageWidth, height}, afterMatch ? 150 : kTeamsDown);
  SceneObject& layout = view._teamDeathMatchResults->Owner();
  const Table table{kTeamWidth, kUsual, kNarrowColumn, afterMatch};
  SceneObject& own = AddTable(layout, "OwnTeam", {Anchor::TopLeft, {0, 0}, {kTeamWidth, kHead}}, table,
                              ColorKeys::MyTeamColor, view.blueItemView);
  SceneObject& other = AddTable(layout, "OtherTeam", {Anchor::TopRight, {0, 0}, {kTeamWidth, kHead}}, table,
                                ColorKeys::OtherTeamColor, view.redItemView);
  view.blueScoreText = AddScore(own, "Score", 24);
  view.redScoreText = AddScore(other, "Score", 24);
}

void AddDeathMatch(SceneObject& page, PopupResultsView& view, bool afterMatch) {
  // With all eight rows the height is 70 + 86 * 8 = 758. This just fits a results page of 760, so
  // there is no distance from the top after the match.
  const Vec2 size{kWidth, kHead + kStep * kRows};
  view._deathMatchResults = AddLayout<DeathMatchResults>(page, "Everybody", size, afterMatch ? 0 : kAllDown);
  SceneObject& layout = view._deathMatchResults->Owner();
  AddTable(layout, "Players", {Anchor::TopLeft, {0, 0}, {kWidth, kHead}},
           {kWidth, kUsual, kColumn, afterMatch}, kNamePlate, view.itemView);
  if (!afterMatch) return;
  const auto addCup = [&](const std::string& metal) {
    // The cups share one place to the left of the table, 20 units from it, so only one can be
    // shown at a time.
    return Ref(
        &Picture(layout, metal, {Anchor::TopLeft, {-240, 0}, {220, 220}}, "Images_Items/image_prize_" + metal)
             .Owner());
  };
  view.firstPlace_DM = addCup("gold");
  view.secondPlace_DM = addCup("silver");
  view.thirdPlace_DM = addCup("bronze");
}

void AddMonsters(SceneObject& page, PopupResultsView& view, bool afterMatch) {
  const Vec2 size{kWidth, kHead + kStep * kRows / 2};
  view._gravemoorMatchResults =
      AddLayout<GravemoorMatchResults>(page, "AgainstMonsters", size, afterMatch ? 150 : kTeamsDown);
  SceneObject& layout = view._gravemoorMatchResults->Owner();
  SceneObject& head = AddTable(layout, "Players", {Anchor::TopLeft, {0, 0}, {kWidth, kHead}},
                               {kWidth, kMonsters, kColumn, afterMatch}, kNamePlate, view.itemViewGravemoor);
  view.playersScoreText = AddScore(head, "PlayersScore", 24, ColorKeys::MyTeamColor);
  // Starts 16 units after the other score, which ends at 24 + 160 = 184.
  view.morkinsScoreText = AddScore(head, "MonstersScore", 200, ColorKeys::OtherTeamColor);
  if (!afterMatch) return;
  const auto addRecord = [&](const std::string& key) {
    // Lies above the layout, in the 150 units left free after the match. Both records have the
    // same place and start hidden.
    Text& words = Localized(layout, key, {Anchor::Top, {0, 110}, {kWidth, 80}}, key, Look::kTitle);
    words.color = Look::kGold;
    words.Owner().SetActive(false);
    return Ref(&words.Owner());
  };
  view.GvRecordWorld = addRecord("results_world_record");
  view.GvRecordPersonal = addRecord("results_own_record");
}

}

PopupResultsController& AddScoreboard(SceneObject& page, bool afterMatch) {
  auto& view = page.Add<PopupResultsView>();
  AddTeams(page, view, afterMatch);
  AddDeathMatch(page, view, afterMatch);
  AddMonsters(page, view, afterMatch);
  auto& table = page.Add<PopupResultsController>();
  table.SetView(view);
  table.MatchResults = afterMatch;
  // Must match the step that BuildRow's offset counts on. It is a whole number here, so kStep must
  // not get a fraction, which the cast would drop.
  table.posYdY = -static_cast<int>(kStep);
  table.maxPlayers = kRows;
  return table;
}
