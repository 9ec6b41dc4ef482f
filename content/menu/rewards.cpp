// Rewards that appear on their own when the menu opens: unopened boxes, new levels, and the daily gift.
#include "content/economy/items.h"
#include "content/match/screen/boxes.h"
#include "content/menu/menu.h"
#include "engine/base/text.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/results/award_boxes.h"
#include "game/menu/welcome/boxes_left.h"
#include "game/menu/welcome/daily_bonus.h"
#include "game/menu/welcome/level_up.h"
#include "game/widgets/item_widgets.h"

using namespace MenuLook;

namespace {

// The distance from one day to the next depends on this width.
constexpr float kStrip = 1283, kDayHeight = 370;

// --- the daily gift ---

struct Gift {
  // The picture is a bare name, because AddDay puts the folder in front of it. The count is ready
  // to be shown, with an "x" in front if it counts items.
  std::string picture, count;
};

// Returns the picture and number for a gift. If it consists of several things, the most valuable one is
// shown.
Gift MostPrecious(const Json& reward, const std::map<std::string, Json>& goods) {
  // The order of these checks is the order of value: Golds, then Credits, then items. A reward of
  // 10 Golds and 500 Credits is shown as 10 Golds. One with neither must have at least one item,
  // of which only the first is looked at.
  if (reward.contains("GD")) return {"item_gold_01", ToText(reward["GD"].get<int>())};
  if (reward.contains("CS")) return {"item_credits_01", ToText(reward["CS"].get<int>())};
  const Json& item = reward.at("items").at(0);
  // The item must exist among the goods, because a missing key makes the lookup throw.
  const Json& good = goods.at(item.at("ItemID"));
  // Both numbers count as 1 if they are absent. A pack of 5 that is given twice is shown as "x
  // 10".
  const int count = good.value("packItemCount", 1) * item.value("ItemCount", 1);
  return {good.at("PreviewIcon"), "x " + ToText(count)};
}

// Returns one gift for each daily reward, in the order of the rules. That order is also the order
// of the days.
std::vector<Gift> DailyGifts() {
  std::map<std::string, Json> goods;
  EachItem(ReadContentFile("economy/goods"),
           [&](const std::string& id, const Json& good) { goods[id] = good; });
  std::vector<Gift> gifts;
  // Kept in a variable, because the loop runs over a reference into it, and a temporary might be
  // gone before the first step.
  const Json rules = ReadContentFile("economy/rules");
  for (const Json& reward : rules.at("dailyRewards")) gifts.push_back(MostPrecious(reward, goods));
  return gifts;
}

// Builds the tile for one day, counted from 1. The view can switch between two states of the
// picture and turn on a highlight.
ItemDailyBonusView& AddDay(SceneObject& strip, int day, const Gift& gift) {
  SceneObject& tile =
      Plate(strip, "Day" + ToText(day), {Anchor::TopLeft, {0, 0}, {kColumn, kDayHeight}}, Look::kCard)
          .Owner();
  auto& view = tile.Add<ItemDailyBonusView>();
  // The highlight is added before the texts and pictures, so that it lies behind them. It starts
  // hidden.
  view.FX = &Ground(tile, "FX", Place(), Look::kButton).Owner();
  view.FX->SetActive(false);
  Ground(*view.FX, "Line", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, 8}}, Look::kGold);
  Text& name = Localized(tile, "Day", {Anchor::Top, {0, -20}, {250, 44}}, "daily_day", 34);
  name.color = Look::kFaintText;
  name.With<LocalizationTextUI>().SetParameters(day);
  // Both states show the same picture at the same place and differ in its strength, so a switch
  // between them seems to fade the gift.
  const auto addState = [&](const char* state, float strength) -> SceneObject& {
    SceneObject& object = tile.AddChild(state);
    PlaceOf(object) = Place();
    Picture(object, "Picture", {Anchor::Center, {0, 0}, {180, 180}}, "Images_Items/" + gift.picture,
            Color::White.WithAlpha(strength));
    return object;
  };
  // In spite of its name, "Ready" is the look of a gift that has been taken: faded, with a tick
  // over it. It starts hidden, so a new tile looks untaken.
  SceneObject& taken = addState("Ready", 0.35f);
  Picture(taken, "Done", {Anchor::Center, {0, 0}, {110, 110}}, "Sprites/check", Look::kGood);
  taken.SetActive(false);
  // The order matters to whoever uses an index: 0 is the taken state, 1 the other.
  view.Status = {&taken, &addState("NotReady", 1)};
  Caption(tile, "Count", {Anchor::Bottom, {0, 20}, {250, 56}}, gift.count, 44);
  return view;
}

void AddDailyBonus(const Menu& menu) {
  // The card is 96 wider than the strip, which leaves 48 at each side.
  const auto [view, card] = AddPopup<PopupDailyBonusView>(menu.popups, {kStrip + 96, 720}, "daily_title");
  view.Owner().Add<PopupDailyBonusController>().SetView(view);
  view.ItemsScroll = &Child<ScrollView>(card, "ItemsScroll");
  view.ItemsScroll->place = {Anchor::Top, {0, -150}, {kStrip, kDayHeight}};
  view.ItemsScroll->MakeRow(Look::kGap);
  // Raised before it is used, so the first gift belongs to day 1, while its view has index 0 in
  // the list.
  int day = 0;
  for (const Gift& gift : DailyGifts())
    view.ItemsDailyBonus.emplace_back(&AddDay(*view.ItemsScroll->content, ++day, gift));
  // The button, the two sentences and the countdown all use this place, as alternatives to each
  // other. None of them is hidden here, so the view has to choose.
  const Place foot{Anchor::Bottom, {0, 40}, {Columns(2), kFinger}};
  view.ClaimBtn = &PlainButton(card, "ClaimBtn", foot, "daily_take", Look::kAccent);
  view.ClaimBtn->OnClick.Add(&view, &PopupDailyBonusView::OnBtnClaimClick);
  view.onNextVisit = &Localized(card, "onNextVisit", foot, "daily_next_visit", Look::kHeading).Owner();
  view.inCareer = &Localized(card, "inCareer", foot, "daily_in_career", Look::kHeading).Owner();
  view.nextGift = &card.AddChild("nextGift");
  PlaceOf(*view.nextGift) = foot;
  Localized(*view.nextGift, "Label", {Anchor::Top, {0, 0}, {Columns(2), 44}}, "daily_next").color =
      Look::kFaintText;
  view.timeToNext = &Caption(*view.nextGift, "Time", {Anchor::Bottom, {0, 0}, {Columns(2), 60}}, "", 48);
  view.timeToNext->color = Look::kGold;
}

// --- a new level ---

void BuildCard(SceneObject& card) {
  // Builds one card for something that a new level brings. Its parts for Golds, Credits and things
  // are all present, and ItemCardUnlock gets a reference to each.
  PlaceOf(card) = {Anchor::TopLeft, {0, 0}, {kColumn, kTile}};
  Ground(card, "Plate", Place(), kPlate);
  auto& item = card.Add<ItemCardUnlock>();
  // The three pictures share this place. Those for Golds and Credits are fixed, but the third
  // starts empty, because the thing is only known once the card is filled.
  const Place picture{Anchor::Top, {0, -20}, {150, 150}};
  item.currencyGoldsImage = &Picture(card, "Golds", picture, "Images_Items/item_gold_01").Owner();
  item.currencyCreditsImage = &Picture(card, "Credits", picture, "Images_Items/item_credits_01").Owner();
  item.weaponAndGearImage = &Ground(card, "Thing", picture, Color::White).With<PreviewIcon>();
  Text& title = Localized(card, "Title", {Anchor::Top, {0, -178}, {kColumn - 24, 76}}, "", 34);
  title.wraps = true;
  item.title = &title.With<LocalizationTextUI>();
  Text& universe = Localized(card, "Universe", {Anchor::Bottom, {0, 82}, {kColumn - 24, 36}}, "");
  universe.color = Look::kFaintText;
  item.universeName = &universe.With<LocalizationTextUI>();
  item.countText = &Caption(card, "Count", {Anchor::Bottom, {0, 24}, {250, 70}}, "", 56);
  item.countText->color = Look::kGold;
  // Overlaps the count, which also stands at the foot of the card, so the two can't be shown
  // together.
  Text& isNew = Localized(card, "New", {Anchor::Bottom, {0, 22}, {250, 56}}, "level_new_thing", 44);
  isNew.color = Look::kGood;
  item.statusGO = &isNew.Owner();
  item.rarityView = &RarityLine(card);
}

void AddLevel(SceneObject& popup, PopupNewExperienceLevelView& view) {
  Localized(popup, "Title", {Anchor::Top, {0, -70}, {900, 70}}, "level_title", Look::kTitle).color =
      Look::kGold;
  view.CurLevelText = &Caption(popup, "CurLevelText", {Anchor::Top, {0, -140}, {400, 190}}, "", 180);
  constexpr float kBarWidth = 620, kBeside = 100;
  SceneObject& line = popup.AddChild("Line");
  PlaceOf(line) = {Anchor::Top, {0, -334}, {kBarWidth + 2 * kBeside, 80}};
  view.progressBar = &Child<ScrollBar>(line, "progressBar");
  view.progressBar->place = {Anchor::Top, {0, -12}, {kBarWidth, 16}};
  // The bar only displays progress here. If it caught presses, players could drag it like an
  // ordinary scroll bar.
  view.progressBar->catchesPointer = false;
  // It is 84 wide at the right end of the line, so it starts 16 after the bar.
  const Place next{Anchor::TopRight, {0, 4}, {kBeside - 16, 48}};
  view.NextLevelText = &Caption(line, "NextLevelText", next, "", 40, Anchor::Left);
  // Each score gets half of the bar's width, 310, and starts at one end of the bar. They can meet
  // in the middle but don't overlap.
  const auto addScore = [&](const char* name, Anchor corner, float x, Anchor side) {
    return &Caption(line, name, {corner, {x, 0}, {kBarWidth / 2, 40}}, "", 34, side);
  };
  view.CurTotalProgressText = addScore("CurTotalProgressText", Anchor::BottomLeft, kBeside, Anchor::Left);
  view.NeededTotalProgressText =
      addScore("NeededTotalProgressText", Anchor::BottomRight, -kBeside, Anchor::Right);
  view.NeededTotalProgressText->color = view.NextLevelText->color = Look::kFaintText;
}

void AddCards(SceneObject& popup, PopupNewExperienceLevelView& view) {
  const float width = Columns(4);
  view.scroll = &Child<ScrollView>(popup, "scroll");
  view.scroll->place = {Anchor::Center, {0, -70}, {width, kTile}};
  // Half a gap at each end makes the content's width an exact multiple of the pitch below: three
  // cards take three columns and two gaps, plus two halves, which is three times the pitch.
  view.scroll->MakeRow(Look::kGap, {.left = Look::kGap / 2, .right = Look::kGap / 2});
  // Has to match the width in BuildCard and the gap of the row, or positions that are calculated
  // from it drift further off with each card.
  view.cardPitch = kColumn + Look::kGap;
  view.cards.row = std::make_shared<Template>(BuildCard);
  view.cards.content = view.scroll->content;
  // Holds the arrows outside the scrolled area. It sticks out by 70 at each side, so an arrow of
  // 50 keeps 20 away from the cards.
  SceneObject& ends = popup.AddChild("maskGradients");
  PlaceOf(ends) = {Anchor::Center, {0, -70}, {width + 140, kTile}};
  Arrows(*view.scroll, ends, {Anchor::Left, {0, 0}, {50, 50}}, {Anchor::Right, {0, 0}, {50, 50}});
  view.maskGradients = &ends;
}

void AddLevelUp(const Menu& menu) {
  auto& view = AddMoment<PopupNewExperienceLevelView>(menu.popups);
  SceneObject& popup = view.Owner();
  AddLevel(popup, view);
  AddCards(popup, view);
  Button& button = PlainButton(popup, "btnClose", {Anchor::Bottom, {0, kEdge}, {Columns(2), 130}},
                               "level_go_on", Look::kAccent);
  button.Child<Text>("Label").size = 52;
  button.OnClick.Add(&view, &PopupNewExperienceLevelView::Close);
}

// --- boxes ---

// Adds the popup for unopened boxes. It shows the same page as the results of a match.
void AddBoxesLeft(const Menu& menu) {
  auto& view = AddMoment<PopupBoxesLeftView>(menu.popups);
  SceneObject& popup = view.Owner();
  Localized(popup, "Title", {Anchor::Top, {0, -50}, {1400, 70}}, "boxes_left_title", Look::kTitle);
  // The controller is expected on the same object that AddAwardBoxes returns. The page is active
  // from the start, so it appears together with the popup around it.
  SceneObject& page = AddAwardBoxes(popup).Owner();
  view.boxes = page.Get<MatchResultsRewardsController>();
  page.SetActive(true);
  PlainButton(popup, "btnClose", {Anchor::Bottom, {0, kEdge}, {Columns(2), kFinger}}, "level_go_on",
              Look::kButton)
      .OnClick.Add(&view, &PopupBoxesLeftView::Close);
}

}

// Adds three independent popups below menu.popups, which therefore has to exist before this is
// called.
void FillRewards(const Menu& menu) {
  AddDailyBonus(menu);
  AddLevelUp(menu);
  AddBoxesLeft(menu);
}
