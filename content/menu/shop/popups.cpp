/*
 * Builds the store's popups: missing money, received rewards, an opening crate, a pack's contents
 * and special offers. Each public function creates a popup below the given parent, stores
 * references to its parts in the popup's view, and connects buttons to that view where it has
 * some. Popups that show a list also give the view a template and a parent for the entries. Most
 * texts and pictures start empty, so a popup has little to show until its view has been filled.
 */
#include "content/menu/shop/popups.h"

#include "content/menu/shop/look.h"
#include "content/opening_crate.h"
#include "content/spring.h"
#include "engine/ui/deliberate.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/paying/offer.h"
#include "game/menu/paying/store_popups.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/opening_crate.h"

using namespace MenuLook;

namespace {

constexpr float kInside = 48;  // distance from a card's edge to its contents
// BuildReward uses it for the tile, AddYourReward for the height of the list and the distance
// between tiles, so all three follow a change here.
constexpr Vec2 kReward{300, 480};

// --- not enough money ---

// Adds a title with the symbol of the missing currency.
Ref<SceneObject> AddMoneyTitle(SceneObject& card, const std::string& name, const std::string& key,
                               CurrencyType type) {
  // Both titles are created at the same place, and the caller gets the whole line, so that the
  // view can show the one for the missing currency and hide the other.
  SceneObject& line = card.AddChild(name);
  PlaceOf(line) = {Anchor::TopLeft, {kInside, -40}, {700, 68}};
  Coin(line, "Coin", {Anchor::Left, {0, 0}, {56, 56}}, type);
  // Only the width follows the text, as its length differs by language; the height stays at 68.
  Localized(line, "Title", {Anchor::Left, {76, 0}, {620, 68}}, key, Look::kTitle, Anchor::Left)
      .With<FitToContent>()
      .height = false;
  return &line;
}

}

// The popup's own title stays empty, because the two titles with coins replace it.
void AddNotEnoughCurrency(SceneObject& popups) {
  const auto [view, card] = AddPopup<PopupNotEnoughCurrencyView>(popups, {Columns(3), 860}, "");
  view.GoldPrice = AddMoneyTitle(card, "GoldPrice", "more_golds", CurrencyType::Gold);
  view.CreditsPrice = AddMoneyTitle(card, "CreditsPrice", "more_credits", CurrencyType::Credits);
  Text& price = Localized(card, "Price", {Anchor::TopLeft, {kInside, -130}, {700, 64}}, "not_enough_missing",
                          Look::kHeading, Anchor::Left);
  price.With<FitToContent>().height = false;
  view._textPrice = price.Get<LocalizationTextUI>();

  SceneObject& offers = card.AddChild("Offers");
  // The row has no width at first and grows from the middle to both sides, so the offers stay
  // centered for any number of them.
  PlaceOf(offers) = {Anchor::Top, {0, -220}, {0, kTile}};
  offers.Add<Row>().spacing = Look::kGap;
  offers.Add<FitToContent>().height = false;
  // The same tiles as in the currency tab, so a change to BuildCurrencyItem shows in both places.
  view.items.row = std::make_shared<Template>(BuildCurrencyItem);
  view.items.content = &offers;

  // Starts 90 above the card's bottom, which is exactly the height given to the note below it.
  // Change both together.
  Button& more = PlainButton(card, "btnMoreCurrency",
                             {{0, 0}, {1, 0}, {0.5f, 0}, {0, 90}, {-2 * kInside, kFinger}}, "not_enough_all");
  more.OnClick.Add(&view, &PopupNotEnoughCurrencyView::OnBtnMoreCurrency);
  view.btnMoreCurrency = &more.Owner();
  SayNoMoney(card, 90);
}

// --- rewards ---

namespace {

void BuildReward(SceneObject& tile) {
  MakeTile(tile, kReward);
  auto& item = tile.Add<RewardItemData>();
  Text& title = Localized(tile, "Title", {Anchor::Top, {0, -14}, {kReward.x - 24, 84}}, "", 34);
  title.wraps = true;
  item.Title = title.Get<LocalizationTextUI>();
  Text& universe = Localized(tile, "Universe", {Anchor::Top, {0, -98}, {kReward.x - 24, 38}}, "");
  universe.color = Look::kFaintText;
  item.UniverseName = universe.Get<LocalizationTextUI>();
  item.Image = &Picture(tile, "Picture", {Anchor::Center, {0, -2}, {200, 200}}, "");
  // Blueprint and skin share this corner and start without a picture, so a reward should fill only
  // one of them.
  const Place corner{Anchor::TopLeft, {12, -134}, {80, 80}};
  item.ImageBlueprint = &Picture(tile, "Blueprint", corner, "");
  item.ImageSkin = &Picture(tile, "Skin", corner, "");
  item._count = &Caption(tile, "Count", {Anchor::Bottom, {0, 66}, {kReward.x - 24, 80}}, "", 68);
  item._count->color = Look::kGold;

  // The group is one object, so that it can be hidden for rewards without progress. Measured from
  // the tile's bottom, the bar reaches from 24 to 40 and its text from 44 to 80.
  SceneObject& progress = tile.AddChild("Progress");
  item.BlueprintsObj = &progress;
  PlaceOf(progress) = {Anchor::Bottom, {0, 24}, {250, 60}};
  item.CurrentCount =
      &Caption(progress, "Count", {Anchor::Bottom, {0, 20}, {250, 36}}, "", kSmallest, Anchor::Right);
  auto& bar = Child<ScrollBar>(progress, "Bar");
  bar.place = {Anchor::Bottom, {0, 0}, {250, 16}};
  item._progress = &bar;
  item.RarityView = &RarityLine(tile);
  Spring(tile);
  Sounding(tile, "reward").playsAtStart = true;
}

}

void AddYourReward(SceneObject& popups) {
  // Without a sound, because its tiles have their own.
  auto& view = AddMoment<PopupYourRewardView>(popups, "");
  SceneObject& popup = view.Owner();
  // Both titles lie at this place. The default one stays active and the other is switched off, so
  // exactly one is visible until the view chooses.
  const Place title{Anchor::Top, {0, -120}, {1700, 90}};
  view.defaultTitle = &Localized(popup, "Title", title, "reward_title", 72).Owner();
  view.tournamentSkinTitle = &Localized(popup, "TournamentTitle", title, "reward_title_skin", 72).Owner();
  view.tournamentSkinTitle->SetActive(false);

  auto& scroll = Child<ScrollView>(popup, "Tiles");
  // The height fits one tile, but the width starts at 0. The view gets the scroll area and the
  // pitch, from which it can work out a width for the number of tiles.
  scroll.place = {Anchor::Center, {0, 20}, {0, kReward.y}};
  // Half a gap at either end makes the content's width a multiple of the pitch: three tiles take 3
  // * 300 plus two gaps between them and two halves, which is 3 * tilePitch.
  scroll.MakeRow(Look::kGap, {.left = Look::kGap / 2, .right = Look::kGap / 2});
  view.tilePitch = kReward.x + Look::kGap;
  view.tiles = &scroll;
  view.tile = std::make_shared<Template>(BuildReward);
  Arrows(scroll, popup, {Anchor::Center, {-710, 20}, {70, 70}}, {Anchor::Center, {710, 20}, {70, 70}});
  const Place below{Anchor::Bottom, {0, 90}, {420, 120}};
  Button& hide = PlainButton(popup, "btnHide", below, "reward_continue", Look::kAccent);
  hide.OnClick.Add(&view, &PopupYourRewardView::Close);
  // It appears by itself, when the service has answered or the crate is open.
  With<Deliberate>(popup);
  hide.With<Deliberate>();
}

// There are two ways to close it: a tap on the veil, or the crate's own signal that it is open.
// Both call the same method, so the popup also ends without any input.
void AddCrate(SceneObject& popups) {
  auto& view = AddMoment<PopupCrateView>(popups, "");  // without a sound, because the crate's lid has its own
  auto& veil = Child<Image>(view.Owner(), "Veil");
  veil.OnTapped.Add(&view, &PopupCrateView::Close);
  view.crate = &AddOpeningCrate(view.Owner(), 1000);
  view.crate->OnOpened.Add(&view, &PopupCrateView::Close);
}

// --- the contents of a pack ---

namespace {

constexpr float kRow = 150;

// The width matches the list in AddPackInfo, which has the same formula; change both together. The
// picture ends at 16 + 130 = 146 and the lines start at 166.
void BuildContent(SceneObject& row) {
  MakeTile(row, {Columns(3) - 2 * kInside, kRow});
  auto& item = row.Add<RewardItemData>();
  item.Image = &Picture(row, "Picture", {Anchor::Left, {16, 0}, {130, 130}}, "");
  item.ImageSkin = &Picture(row, "Skin", {Anchor::Right, {-16, 0}, {120, 120}}, "");
  item._count = &Caption(row, "Count", {Anchor::Right, {-24, 0}, {150, 60}}, "", 48, Anchor::Right);
  item._count->color = Look::kGold;
  SceneObject& lines = row.AddChild("Lines");
  // The height starts at 0 and follows the lines. As the block is anchored at the middle of the
  // left side, it stays centered vertically however high it becomes.
  PlaceOf(lines) = {Anchor::Left, {166, 0}, {480, 0}};
  lines.Add<Column>();
  lines.Add<FitToContent>().width = false;
  // Each box is 10 higher than its letters, so a title of size 38 gets a height of 48.
  const auto line = [&](const char* name, float size) -> Text& {
    return Localized(lines, name, {Anchor::TopLeft, {0, 0}, {480, size + 10}}, "", size, Anchor::Left);
  };
  item.Title = line("Title", 38).Get<LocalizationTextUI>();
  item.Description = line("Owner", 34).Get<LocalizationTextUI>();
  Text& universe = line("Universe", kSmallest);
  universe.color = Look::kFaintText;
  item.UniverseName = universe.Get<LocalizationTextUI>();
  item.RarityView = &RarityLine(row);
}

}

void AddPackInfo(SceneObject& popups) {
  const auto [view, card] = AddPopup<PopupPackInfoView>(popups, {Columns(5), 960}, "");
  // AddPopup has already created this title. It is found by its name and used at once, so the
  // child must exist under exactly this name.
  view._title = card.FindChild("Title")->Get<LocalizationTextUI>();
  const float width = Columns(2) - kInside;
  view._image = &Picture(card, "Picture", {Anchor::TopLeft, {kInside, -130}, {440, 440}}, "");
  Text& desc =
      Localized(card, "Desc", {Anchor::TopLeft, {kInside, -590}, {width, 140}}, "", 32, Anchor::TopLeft);
  desc.wraps = true;
  desc.color = Look::kFaintText;
  view._desc = desc.Get<LocalizationTextUI>();
  view.BuyController = &AddBuyButton(card, {Anchor::BottomLeft, {kInside, 70}, {width, kFinger}});

  auto& list = Child<ScrollView>(card, "Contents");
  // Starts 150 below the card's top and is 220 less high than the card: of 960 units it takes 740,
  // which leaves 70 at the bottom, level with the buy button's lower edge.
  list.place = {{1, 0}, {1, 1}, {1, 1}, {-kInside, -150}, {Columns(3) - 2 * kInside, -150 - 70}};
  list.MakeColumn(16);
  view._scroll = &list;
  view.items.row = std::make_shared<Template>(BuildContent);
  view.items.content = list.content;
  SayNoMoney(card);
}

// --- special offers ---

namespace {

constexpr Vec2 kOffer{kColumn, 620};
constexpr int kMostOffers = 5;  // this many fit side by side

// RewardItemData describes the product and OfferItem the sale, both on the same tile. `addText`
// takes the distance from the top as a positive number: the title takes 224 to 308, the
// description 312 to 468.
void BuildOffer(SceneObject& tile) {
  MakeTile(tile, kOffer);
  auto& item = tile.Add<OfferItem>();
  auto& product = tile.Add<RewardItemData>();
  item.product = &product;
  product.Image = &Picture(tile, "Picture", {Anchor::Top, {0, -16}, {200, 200}}, "");
  product.ImageSkin = &Picture(tile, "Skin", {Anchor::TopLeft, {12, -12}, {80, 80}}, "");
  const auto addText = [&](const char* name, float top, float height, float size) -> Text& {
    Text& text = Localized(tile, name, {Anchor::Top, {0, -top}, {kColumn - 16, height}}, "", size);
    text.wraps = true;
    return text;
  };
  product.Title = addText("Title", 224, 84, 32).Get<LocalizationTextUI>();
  Text& description = addText("Description", 312, 156, kSmallest);
  description.color = Look::kFaintText;
  product.Description = description.Get<LocalizationTextUI>();
  product.RarityView = &RarityLine(tile);
  // A plain button instead of AddBuyButton, so it has no separate states. No click handler is
  // attached here; the item gets the button and the text for its price.
  item.buy = &TextButton(tile, "btnBuy", PricePlace(), {}, Look::kGood);
  item.buy->With<Priced>();
  item.price = &item.buy->Child<Text>("Label");
  item.price->color = kDark;
}

}

void AddOffer(SceneObject& popups) {
  // As wide as kMostOffers tiles with a margin at either side; more tiles would extend past the
  // card. In height, the row ends at 150 + 620 = 770 of 870, which leaves room for the note of 90.
  const Vec2 size{Columns(kMostOffers) + 2 * kInside, 870};
  const auto [view, card] = AddPopup<PopupOfferView>(popups, size, "Special offer");
  SceneObject& row = card.AddChild("Offers");
  PlaceOf(row) = {Anchor::Top, {0, -150}, {0, kOffer.y}};
  row.Add<Row>().spacing = Look::kGap;
  row.Add<FitToContent>().height = false;
  view.items.row = std::make_shared<Template>(BuildOffer);
  view.items.content = &row;
  SayNoMoney(card, 90);
}
