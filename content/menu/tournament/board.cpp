// The page of the current tournament: the best players on the left, and the prizes on the right.
#include "content/menu/tournament/tournaments.h"
#include "engine/ui/mask.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/tournament/leaderboards_tournament.h"
#include "game/widgets/tournament_badge.h"

using namespace MenuLook;

namespace {

constexpr float kBetween = 16, kRow = 110, kOwnRow = 120;
// kRightOfList is what the list leaves free at its right: the side column, the page's edge and a
// gap.
constexpr float kSide = Columns(2), kRightOfList = kSide + kEdge + Look::kGap;
constexpr float kEnds = 150, kPrizes = 362, kBattle = 180;

// Serves the list's rows and the player's own row below the list. The caller has already set the
// row's place and ground.
LeaderboardTournamentItem& FillRow(SceneObject& row) {
  auto& item = row.Add<LeaderboardTournamentItem>();
  // "Edge" is a child of bgMe, so showing or hiding bgMe affects both.
  item.bgMe = &Ground(row, "bgMe", Place(), Look::kAccent.WithAlpha(0.5f)).Owner();
  Ground(*item.bgMe, "Edge", {{0, 0}, {0, 1}, {0, 0.5f}, {0, 0}, {8, 0}}, Look::kAccent);
  item.badge = &AddMedal(row, {Anchor::Left, {24, 0}, {130, 72}}, 40);
  ExplainShare(*item.badge, {197, -42});  // below the player's name
  item.killsign = &Ground(row, "killsign", {Anchor::Left, {178, 0}, {78, 78}}, Color::White);
  // The width is relative to the row's: in a row 1200 wide, the name gets 1200 - 286 - 240 = 674.
  // The 240 at the right cover the rating, which takes 32 + 200 = 232.
  const Place name{{0, 0.5f}, {1, 0.5f}, {0, 0.5f}, {286, 0}, {-286 - 240, 56}};
  item.nickname = &PlayerName(row, "nickname", name, 38);
  item.badge->tournamentScore =
      &Caption(row, "rating", {Anchor::Right, {-32, 0}, {200, 56}}, "", 44, Anchor::Right);
  item.badge->tournamentScore->color = Look::kGold;
  return item;
}

void BuildRow(SceneObject& row) {
  PlaceOf(row) = {{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, kRow}};
  With<Image>(row).tint = kPlate;
  row.Add<Mask>();  // skips drawing rows that are scrolled out of view
  FillRow(row);
}

void AddList(LeaderboardsTournamentView& view) {
  SceneObject& page = view.Owner();
  view.scrollRect = &Child<ScrollView>(page, "scrollRect");
  // Leaves room at the bottom for the player's own row, which doesn't scroll.
  view.scrollRect->place =
      Place::Fill({.left = kEdge, .right = kRightOfList, .top = kTop, .bottom = kEdge + kOwnRow + kBetween});
  view.scrollRect->MakeColumn(8);
  view.LeaderboardItems.row = std::make_shared<Template>(BuildRow);
  view.LeaderboardItems.content = view.scrollRect->content;
  // Same left and right edges as the list: the negative width takes kEdge and kRightOfList off the
  // page's width.
  const Place own{{0, 0}, {1, 0}, {0, 0}, {kEdge, kEdge}, {-kEdge - kRightOfList, kOwnRow}};
  view.leaderboardItemMe = &FillRow(Plate(page, "leaderboardItemMe", own).Owner());
}

void BuildPrize(SceneObject& tile) {
  // The picture's 164 and the rank's 48 leave 8 of the 220 between them.
  PlaceOf(tile) = {Anchor::TopLeft, {0, 0}, {164, 220}};
  auto& prize = tile.Add<PrizePreview>();
  prize.image = &Ground(tile, "Image", {Anchor::Top, {0, 0}, {164, 164}}, Color::White);
  prize.ranks = &Caption(tile, "Rank", {Anchor::Bottom, {0, 0}, {164, 48}}, "", 38);
}

void AddSide(LeaderboardsTournamentView& view) {
  SceneObject& side = view.Owner().AddChild("Side");
  PlaceOf(side) = RightArea(kSide);
  SceneObject& ends = Plate(side, "Ends", {Anchor::TopRight, {0, 0}, {kSide, kEnds}}).Owner();
  Picture(ends, "Cup", {Anchor::Left, {28, 0}, {84, 84}}, "Sprites/trophy", Look::kGold);
  Localized(ends, "Text", {Anchor::TopRight, {-24, -26}, {420, 44}}, "cup_ends_in", 32).color =
      Look::kFaintText;
  AddTimeLeft(ends, {Anchor::BottomRight, {-24, 22}, {420, 56}}, 48);

  // The whole prize panel is a button, so its title and tiles are children of it.
  Button& rewards =
      BareButton(side, "btnRewards", {Anchor::TopRight, {0, -kEnds - kBetween}, {kSide, kPrizes}});
  rewards.With<Image>().tint = kPlate;
  rewards.OnClick.Add(&view, &LeaderboardsTournamentView::OnTournamentRewardsBtnClick);
  Localized(rewards.Owner(), "Title", {Anchor::Top, {0, -22}, {520, 48}}, "cup_prizes", 40);
  SceneObject& prizes = rewards.Owner().AddChild("Prizes");
  PlaceOf(prizes) = {Anchor::Top, {0, -86}, {0, 220}};
  prizes.Add<Row>().spacing = 22;
  // The width grows with the number of prizes, and the anchor at the top centre keeps them in the
  // middle. The height stays 220.
  prizes.Add<FitToContent>().height = false;
  view.prizes.row = std::make_shared<Template>(BuildPrize);
  view.prizes.content = &prizes;

  Button& battle = PlainButton(side, "btnBattleCup", {Anchor::BottomRight, {0, 0}, {kSide, kBattle}},
                               "menu_battle", Look::kAccent);
  battle.Child<Text>("Label").size = 84;
  battle.OnClick.Add(&view, &LeaderboardsTournamentView::OnBattleNowBtnClick);
}

}

void AddBoard(const Menu& menu) {
  // The page must already exist, as Find's result is dereferenced.
  LeaderboardsTournamentView& view = menu.pages.Find<LeaderboardsTournamentController>()->View();
  AddHeader(view, "cup_title", "cup_standings", &LeaderboardsTournamentView::OnBtnBackClick);
  AddList(view);
  AddSide(view);
}
