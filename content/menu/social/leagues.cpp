// The page with the leagues and their rankings, and the popup that welcomes players to a new league.
#include "game/menu/social/leagues.h"
#include "content/economy/items.h"
#include "content/league_ring.h"
#include "content/menu/menu.h"
#include "content/menu/social/look.h"
#include "content/menu/social/social.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/social/league_ranking.h"
#include "game/menu/welcome/new_league.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/league_info_updater.h"
#include "game/widgets/tournament_badge.h"

using namespace MenuLook;
using namespace SocialLook;

namespace {

// kHigh is the height of the ladder of leagues, and kLow that of the foot. AddDetails fits the
// card between the two.
constexpr float kHigh = 210, kLow = 150, kBetween = 16;
constexpr float kMoveSeconds = 0.3f, kMoveWay = 80;

// --- the leagues ---

void AddLeague(SceneObject& ladder, LeaguesController& controller, int number, int count) {
  // Adds one step of the ladder. The zero-based number picks the cell, is passed on by the click
  // and becomes ItemID. FillLeagues counts up from 0, so the steps also enter leagueItems in that
  // order.
  Button& button =
      BareButton(ladder, "League" + std::to_string(number), Cell(number, count, kBetween, kHigh));
  button.With<Image>().tint = kPlate;
  button.OnClick.Add(&controller, &LeaguesController::OnLeagueBtn, number);
  SceneObject& object = button.Owner();
  auto& item = object.Add<LeagueItem>();
  item.ItemID = number;
  // Added before the crown and the name, so that it lies behind them. The accent line is its child
  // and so appears and disappears with it.
  SceneObject& chosen = Ground(object, "Chosen", Place(), Look::kCard).Owner();
  Ground(chosen, "Line", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, 6}}, Look::kAccent);
  item.chosen = &chosen;
  item.icon = &Picture(object, "Crown", {Anchor::Top, {0, -14}, {84, 84}}, "Sprites/league");
  Text& title = Localized(object, "Name", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 36}, {-16, 74}}, "");
  title.wraps = true;
  item.title = title.Get<LocalizationTextUI>();
  item.progress = &Bar(object, "Bar", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 20}, {-32, 12}});
  controller.View().leagueItems.emplace_back(&item);
}

// Animates a change of the selected league: its emblem slides out at one side, and the next one comes in from
// the other.
Ref<LeagueInfoUpdater> AddGlide(SceneObject& info) {
  auto& updater = info.Add<LeagueInfoUpdater>();
  auto& animator = info.Add<WidgetAnimator>();
  // The resting position, read once. The caller has to place info before calling this. Each step
  // of a move is computed from here, so moves don't add up.
  const Vec2 home = PlaceOf(info).position;
  for (const auto& [trigger, way] : {std::pair{"Left", -kMoveWay}, {"Right", kMoveWay}}) {
    const auto show = [&info, home, way = way](float progress) {
      // First half: out; second half: in from the other side.
      const float out = progress < 0.5f ? 2 * progress : 2 * progress - 2;
      // With "Left", way is -80: at progress 0.25 the offset is -40, and just before 0.5 nearly
      // -80. At 0.5, out jumps from 1 to -1, so the offset becomes 80, and it shrinks to 0 at the
      // end.
      PlaceOf(info).position = home + Vec2(way * out, 0);
    };
    // Fires "Update" at half time, when info jumps from one side to the other, so that the change
    // of league falls together with the jump.
    animator.Add(trigger, {.seconds = kMoveSeconds, .show = show, .moments = {{0.5f, "Update"}}});
  }
  animator.At("Update").Add(&updater, &LeagueInfoUpdater::OnUpdate);
  return &updater;
}

// Builds the right-hand column of the card: the match bonus in the upper half, the welcome reward
// in the lower. Each plate is 8 units shorter than its half and pinned to the outer edge, which
// leaves 16 units between them.
void AddGifts(SceneObject& info, LeaguesView& view) {
  SceneObject& gifts = info.AddChild("Gifts");
  PlaceOf(gifts) = {{1, 0}, {1, 1}, {1, 0.5f}, {0, 0}, {500, -60}};
  SceneObject& bonus =
      Plate(gifts, "Bonus", {{0, 0.5f}, {1, 1}, {0.5f, 1}, {0, 0}, {0, -8}}, Look::kInset).Owner();
  Picture(bonus, "Icon", {Anchor::Left, {30, 0}, {84, 84}}, "Sprites/star", Look::kGold);
  Localized(bonus, "Text", {Anchor::Left, {140, 0}, {230, 100}}, "league_bonus", kSmallest, Anchor::Left)
      .wraps = true;
  // The bonus value and the dash take the same place, each under an object of its own, so that the
  // view can show one or the other while the icon and the text stay.
  SceneObject& available = bonus.AddChild("Available");
  PlaceOf(available) = Place();
  view.MatchBonusAvailable = &available;
  view.MatchBonusValue =
      &Caption(available, "MatchBonusValue", {Anchor::Right, {-28, 0}, {110, 60}}, "", 50, Anchor::Right);
  view.MatchBonusValue->color = Look::kGold;
  Text& none = Caption(bonus, "Unavailable", {Anchor::Right, {-28, 0}, {110, 60}}, "-", 50, Anchor::Right);
  none.color = Look::kFaintText;
  view.MatchBonusUnavailable = &none.Owner();

  SceneObject& crate =
      Plate(gifts, "Crate", {{0, 0}, {1, 0.5f}, {0.5f, 0}, {0, 0}, {0, -8}}, Look::kInset).Owner();
  view.WelcomeReward = &crate;
  view.WelcomeRewardImage =
      &Ground(crate, "WelcomeRewardImage", {Anchor::Left, {14, 0}, {120, 120}}, Color::White)
           .With<PreviewIcon>();
  Localized(crate, "Text", {Anchor::Left, {150, 28}, {330, 40}}, "league_welcome", kSmallest, Anchor::Left)
      .color = Look::kFaintText;
  view.WelcomeRewardText =
      &Caption(crate, "WelcomeRewardText", {Anchor::Left, {150, -22}, {330, 48}}, "", 34, Anchor::Left);
}

// Builds an arrow button at the left or right edge of the card, 24 units inwards, with a full set
// of plate and icon for both the enabled and the disabled state.
NavButton& AddArrow(SceneObject& card, const char* name, Anchor side, const char* picture) {
  SceneObject& object = card.AddChild(name);
  const float inset = side == Anchor::Left ? 24 : -24;
  PlaceOf(object) = {side, {inset, 0}, {kFinger, kFinger}};
  NavButton& button = NavButton::Build(object);
  for (const auto& [state, tint] : {std::pair{button.enabledState, Look::kText},
                                    {button.disabledState, Look::kFaintText.WithAlpha(0.3f)}}) {
    PlaceOf(*state) = Place();
    // Takes over the opacity of the tint, so the plate of a disabled arrow is at 0.3, like its
    // icon.
    Ground(*state, "Plate", Place(), Look::kButton.WithAlpha(tint.a));
    Picture(*state, "Icon", {Anchor::Center, {0, 0}, {60, 60}}, std::string("Sprites/") + picture, tint);
  }
  PlaceOf(*button.notification) = Place();
  GiveSound(button);
  return button;
}

void AddDetails(SceneObject& page, LeaguesView& view) {
  // The card fills what is left between ladder and foot: its top margin is the ladder's offset
  // kTop plus its height, its bottom margin the foot's kEdge plus kLow, each with a gap.
  SceneObject& card = Plate(page, "Card",
                            Place::Fill({.left = kEdge,
                                         .right = kEdge,
                                         .top = kTop + kHigh + Look::kGap,
                                         .bottom = kEdge + kLow + Look::kGap}))
                          .Owner();
  view.PreviousButton = &AddArrow(card, "btnPrevious", Anchor::Left, "arrow_left");
  view.PreviousButton->OnClick.Add(&view, &LeaguesView::OnBtnPreviosClick);
  view.NextButton = &AddArrow(card, "btnNext", Anchor::Right, "arrow_right");
  view.NextButton->OnClick.Add(&view, &LeaguesView::OnBtnNextClick);
  SceneObject& info = card.AddChild("Info");
  // The side margins make room for the arrows. The place has to be set before AddGlide, which
  // stores the position.
  PlaceOf(info) = Place::Fill({.left = 170, .right = 170});
  view.LeagueInfoUpdater = AddGlide(info);
  view.CurrentLeagueIcon =
      &Picture(info, "CurrentLeagueIcon", {Anchor::Left, {20, 0}, {280, 280}}, "Sprites/league");
  Text& name = Localized(info, "CurrentLeagueName", {Anchor::Left, {360, 64}, {0, 80}}, "", 64, Anchor::Left);
  name.With<FitToContent>().height = false;
  view.CurrentLeagueName = name.Get<LocalizationTextUI>();
  SceneObject& range = info.AddChild("Range");
  PlaceOf(range) = {Anchor::Left, {360, -20}, {580, 50}};
  range.Add<Row>().spacing = 16;
  // Lets a text be as wide as its words, so that Row can put the parts of the range side by side
  // whatever their length. Returns the text for further calls.
  const auto fitted = [](Text& text) -> Text& {
    text.With<FitToContent>().height = false;
    return text;
  };
  fitted(Localized(range, "Word", {Anchor::TopLeft, {0, 0}, {0, 50}}, "league_rating", 34, Anchor::Left))
      .color = Look::kFaintText;
  view.CurrentMin =
      &fitted(Caption(range, "CurrentMin", {Anchor::TopLeft, {0, 0}, {0, 50}}, "", 42, Anchor::Left));
  fitted(Caption(range, "To", {Anchor::TopLeft, {0, 0}, {0, 50}}, "-", 42, Anchor::Left)).color =
      Look::kFaintText;
  view.CurrentMax =
      &fitted(Localized(range, "CurrentMax", {Anchor::TopLeft, {0, 0}, {0, 50}}, "", 42, Anchor::Left))
           .With<LocalizationTextUI>();
  AddGifts(info, view);
}

// --- bottom: the player's rating, and buttons ---

void AddFoot(SceneObject& page, LeaguesController& controller, MenuHUDView& hud) {
  LeaguesView& view = controller.View();
  SceneObject& own = Plate(page, "Own", {Anchor::BottomLeft, {kEdge, kEdge}, {Columns(2), kLow}}).Owner();
  Localized(own, "Text", {Anchor::Left, {32, 0}, {290, 80}}, "league_own_rating", 34, Anchor::Left).color =
      Look::kFaintText;
  view.CurrentRating =
      &Caption(own, "CurrentRating", {Anchor::Right, {-32, 0}, {220, 80}}, "", 68, Anchor::Right);
  // Left edge of the ranking button: past the margin, the rating plate and a gap. The leaderboard
  // button follows one kColumn and one gap later, while the battle button is pinned to the right
  // edge.
  const float middle = kEdge + Columns(2) + Look::kGap;
  Button& ranking = PlainButton(page, "btnRanking", {Anchor::BottomLeft, {middle, kEdge}, {kColumn, kLow}},
                                "league_my_place");
  ranking.Child<Text>("Label").wraps = true;
  ranking.OnClick.Add(&controller, &LeaguesController::ShowRanking);
  // This press goes to the HUD, not to this page's view or controller, which is why AddFoot takes
  // hud.
  PlainButton(page, "btnLeaderboard",
              {Anchor::BottomLeft, {middle + kColumn + Look::kGap, kEdge}, {kColumn, kLow}}, "league_best")
      .OnClick.Add(&hud, &MenuHUDView::OnBtnLeaderboardClick);
  Button& battle = PlainButton(page, "btnBattle", {Anchor::BottomRight, {-kEdge, kEdge}, {Columns(2), kLow}},
                               "menu_battle", Look::kAccent);
  battle.Child<Text>("Label").size = 68;
  battle.OnClick.Add(&view, &LeaguesView::OnBtnBattleClick);
}

// --- the ranking, which covers the rest of the page ---

// Builds a row that always shows the exact rank, even for players far down.
void BuildRankingRow(SceneObject& row) {
  BuildBoardRow(row, true);
  // With the largest int as the limit, no rank is too high to be written as a number.
  // BuildBoardRow has to come first, as it adds the item fetched here.
  row.Get<LeaderboardItem>()->rank->numberedPlaces = std::numeric_limits<int>::max();
}

// Builds the ranking as a hidden layer with a view and a controller of its own, and returns it so
// that FillLeagues can hand it to the page's view.
SceneObject& AddRanking(SceneObject& page) {
  using View = Leagues::LeaderboardsView;
  SceneObject& ranking = page.AddChild("Ranking");
  // Starts kBar below the top, so that strip of the page stays in view.
  PlaceOf(ranking) = Place::Fill({.top = kBar});
  ranking.SetActive(false);
  auto& view = ranking.Add<View>();
  ranking.Add<Leagues::LeaderboardsController>().SetView(view);
  Panel(ranking, "Ground", Place(), Look::kGround);
  SceneObject& area = ranking.AddChild("Area");
  constexpr float kBeside = kEdge + kColumn + Look::kGap;
  PlaceOf(area) = Place::Fill({.left = kBeside, .right = kBeside, .top = Look::kGap, .bottom = kEdge});
  view.scrollRect = &Child<ScrollView>(area, "List");
  view.scrollRect->place = Place::Fill({.bottom = kRow + kBetween});
  view.scrollRect->MakeColumn(kRowGap);
  view.rows.row = std::make_shared<Template>(BuildRankingRow);
  view.rows.content = view.scrollRect->content;
  view.rows.empty = &Empty(area, "podium", "board_empty");
  // The hint, the own row and the failure text start hidden, so they don't cover the area before
  // there is a result.
  view.rows.empty->SetActive(false);
  SceneObject& me = area.AddChild("leaderboardItemMe");
  BuildRankingRow(me);
  PlaceOf(me) = {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, kRow}};
  me.SetActive(false);
  view.leaderboardItemMe = me.Get<LeaderboardItem>();
  AddScrollHints(ranking, *view.scrollRect, {Anchor::TopRight, {-kEdge - 100, -60}, kArrow},
                 {Anchor::BottomRight, {-kEdge - 100, 160}, kArrow});
  view.loading = &Busy(area);
  view.failed = &Empty(area, "reload", "board_failed");
  view.failed->SetActive(false);
  AddTitle(ranking, "league_my_place", {});
  AddBattleButton(ranking).OnClick.Add(&view, &View::OnBtnBattleClick);
  return ranking;
}

}

void FillLeagues(const Menu& menu) {
  LeaguesController& controller = *menu.pages.Find<LeaguesController>();
  LeaguesView& view = controller.View();
  SceneObject& page = view.Owner();
  SceneObject& ladder = page.AddChild("Ladder");
  PlaceOf(ladder) = {{0, 1}, {1, 1}, {0.5f, 1}, {0, -kTop}, {-2 * kEdge, kHigh}};
  // The content file decides how many leagues there are: an entry added there gets a step of its
  // own, and Cell receives the count to divide the ladder.
  const int count = static_cast<int>(ReadContentFile("economy/leagues").size());
  for (int number = 0; number < count; ++number) AddLeague(ladder, controller, number, count);
  AddDetails(page, view);
  AddFoot(page, controller, menu.hud);
  view.ranking = &AddRanking(page);
  AddHeader(view, "league_title", {}, &LeaguesView::OnBtnBackClick);
}

// --- a new league ---

void AddNewLeague(SceneObject& popups) {
  auto& view = AddMoment<PopupNewLeagueView>(popups);
  SceneObject& popup = view.Owner();
  // Covers the whole popup, so that a tap outside btnOpen calls the same method as the button.
  Button& tap = BareButton(popup, "TapArea", Place());
  tap.OnClick.Add(&view, &PopupNewLeagueView::OnTapToOpen);
  SceneObject& area = tap.Owner();
  Localized(area, "Title", {Anchor::Top, {0, -60}, {1200, 60}}, "league_new", Look::kHeading).color =
      Look::kFaintText;
  view.bigTitle =
      &Localized(area, "bigTitle", {Anchor::Top, {0, -120}, {1700, 130}}, "", 110).With<LocalizationTextUI>();

  SceneObject& emblem = area.AddChild("Emblem");
  // The emblem and the crate mirror each other: centres at -280 and 280 with a width of 440 leave
  // 120 units between them.
  PlaceOf(emblem) = {Anchor::Center, {-280, -10}, {440, 440}};
  LeagueRing(emblem, "Groove", Look::kCard);
  view.progressImage = &LeagueRing(emblem, "progressImage", Color::White);
  view.coloredImages.emplace_back(
      &Picture(emblem, "Crown", {Anchor::Center, {0, 20}, {220, 220}}, "Sprites/league"));
  view.ratingText = &Caption(emblem, "ratingText", {Anchor::Bottom, {0, 20}, {240, 70}}, "", 56);

  SceneObject& crate = area.AddChild("Crate");
  PlaceOf(crate) = {Anchor::Center, {280, -10}, {440, 440}};
  view.WelcomeRewardImage =
      &Ground(crate, "Image", Place::Fill({30, 30, 0, 60}), Color::White).With<PreviewIcon>();
  Localized(crate, "Text", {Anchor::Bottom, {0, 0}, {520, 50}}, "league_welcome", 36).color =
      Look::kFaintText;
  // Added to popup after TapArea, not inside it, so the button lies above and takes its own
  // presses.
  PlainButton(popup, "btnOpen", {Anchor::Bottom, {0, kEdge}, {Columns(2), 130}}, "league_open", Look::kAccent)
      .OnClick.Add(&view, &PopupNewLeagueView::OnTapToOpen);
}
