// The bar at the top, which only popups cover. It shows the player or a page's title, and the player's money.
#include "content/menu/menu.h"
#include "engine/ui/deliberate.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/home/bar_buttons.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/paying/balance_sounds.h"

using namespace MenuLook;

namespace {

constexpr float kBetween = 16;
constexpr float kCredits = 280, kGolds = 240;  // widths
// Distances from the right edge of the bar. The first leaves room for the menu button, the second
// also for both balances: 240 + 16 + 280 + 16 = 552 units more.
constexpr float kRightOfMoney = kEdge + kFinger + kBetween;
constexpr float kLeftOfMoney = kRightOfMoney + kGolds + kBetween + kCredits + kBetween;

// Fills its parent and draws nothing itself: it groups parts so that they can be switched on and
// off together, without changing the places of what is inside.
SceneObject& AddContainer(SceneObject& parent, const std::string& name) {
  SceneObject& container = parent.AddChild(name);
  PlaceOf(container) = Place();
  return container;
}

// Adds the player's name and level. Pressing them opens the player's own page.
void AddPlayer(SceneObject& bar, MenuHUDView& view) {
  Button& player = BareButton(bar, "btnPlayerInfo", {Anchor::BottomLeft, {kEdge, 5}, {520, kFinger}});
  player.OnClick.Add(&view, &MenuHUDView::OnBtnPlayerInfoClick);
  SceneObject& object = player.Owner();
  // A reference, so the assignments below fill the view's own record and not a copy.
  auto& info = view._playerInfo;
  Plate(object, "Picture", {Anchor::Left, {0, 0}, {96, 96}}, Look::kCard);
  info.killsignImage = &Ground(object, "killsignImage", {Anchor::Left, {8, 0}, {80, 80}}, Color::White);
  // Has the size of the plate and is created after the killsign, so it covers that when active.
  SceneObject& frame = object.AddChild("fbMask");
  PlaceOf(frame) = {Anchor::Left, {0, 0}, {96, 96}};
  info.fbMask = &frame;
  info.fbImage = &Ground(frame, "fbImage", Place(), Color::White);
  info.playerName = &PlayerName(object, "playerName", {Anchor::Left, {120, 20}, {800, 48}}, 40);
  info.playerXPLevel =
      &Caption(object, "playerXPLevel", {Anchor::Left, {120, -26}, {60, 40}}, "", 34, Anchor::Left);
  info.playerXPLevel->color = Look::kAccent;
  info.playerProgress = &Child<ScrollBar>(object, "playerProgress");
  info.playerProgress->place = {Anchor::Left, {184, -26}, {300, 12}};
  // The bar lies on the player's button; presses on it have to reach the button.
  info.playerProgress->catchesPointer = false;
}

// Adds a balance. Pressing it opens the page that sells this currency.
void AddBalance(SceneObject& bar, CurrencyType type, MenuHUDView& view) {
  // Any currency other than Gold is treated as credits, for the name, the place, the width and the
  // page it opens.
  const bool isGold = type == CurrencyType::Gold;
  Button& button = Child<Button>(bar, isGold ? "btnAddGold" : "btnAddCredits");
  // Gold stands next to the menu button, credits to the left of it: 240 + 16 = 256 units further
  // from the edge.
  const float right = isGold ? kRightOfMoney : kRightOfMoney + kGolds + kBetween;
  button.place = {Anchor::Right, {-right, 0}, {isGold ? kGolds : kCredits, kFinger}};
  button.OnClick.Add(&view, isGold ? &MenuHUDView::OnBtnAddGoldClick : &MenuHUDView::OnBtnAddCreditsClick);
  GiveSound(button);
  SceneObject& object = button.Owner();
  // The ground is 22 units lower than the button, which keeps the full height for fingers.
  Ground(object, "Ground", Place::Fill({.top = 11, .bottom = 11}), Look::kInset);
  Coin(object, "Coin", {Anchor::Left, {16, 0}, {48, 48}}, type);
  Picture(object, "Plus", {Anchor::Right, {-16, 0}, {34, 34}}, "Sprites/plus", Look::kGood);
  // The margins keep the number clear of the coin, which ends at 64 from the left, and of the
  // plus, which ends at 50 from the right.
  Text& value = Caption(object, "Value", Place::Fill({.left = 76, .right = 64}), "0", 40, Anchor::Right);
  auto& balance = value.With<CurrencyValueView>();
  balance.type = type;
  balance.currencyValueText = &value;
}

// Adds the titles as a row, because their lengths depend on the language.
void AddTitles(SceneObject& container, MenuHUDView& view) {
  SceneObject& titles = container.AddChild("Titles");
  // Starts 32 units after the space that the page's back button takes up, kFinger wide from kEdge.
  PlaceOf(titles) = {Anchor::Left, {kEdge + kFinger + 32, 0}, {900, 64}};
  titles.Add<Row>().spacing = Look::kGap;
  // The width starts at 0 and follows the text, while the height stays at 64. The row then sets
  // the next title right behind it, so the order of creation is the order on screen.
  const auto add = [&](const char* name, float size) -> Text& {
    Text& text = Localized(titles, name, {Anchor::TopLeft, {0, 0}, {0, 64}}, {}, size, Anchor::Left);
    text.With<FitToContent>().height = false;
    return text;
  };
  // The view keeps the localizing component and not the text, because the title starts without a
  // key and gets one for each page.
  view.ContainerCustomCurCatName = &add("CurCatName", Look::kTitle).With<LocalizationTextUI>();
  Text& slash = Label(titles, "SubCatSlash", {Anchor::TopLeft, {0, 0}, {20, 64}}, "/", Look::kHeading);
  slash.color = Look::kFaintText;
  view.ContainerCustomSubCatSlash = &slash.Owner();
  Text& part = add("SubCatName", Look::kHeading);
  part.color = Look::kFaintText;
  view.ContainerCustomSubCatName = &part.With<LocalizationTextUI>();
}

// The bar's second face, for pages with a title. It starts hidden while ContainerDefault is shown.
// It has balances of its own, each in a container, so that the view can hide one without the
// other.
void AddTitleBar(SceneObject& bar, MenuHUDView& view) {
  SceneObject& container = AddContainer(bar, "ContainerCustom");
  view.ContainerCustom = &container;
  container.SetActive(false);
  AddTitles(container, view);
  SceneObject& credits = AddContainer(container, "Currency01");
  view.ContainerCustomCurrency01 = &credits;
  AddBalance(credits, CurrencyType::Credits, view);
  SceneObject& golds = AddContainer(container, "Currency02");
  view.ContainerCustomCurrency02 = &golds;
  AddBalance(golds, CurrencyType::Gold, view);

  // Makes a button that calls the given method of the view, and returns its object, so that the
  // view can show or hide it.
  const auto addButton = [&](const char* name, float right, const char* icon, void (MenuHUDView::*press)()) {
    Button& button = IconButton(container, name, {Anchor::Right, {-right, 0}, {kFinger, kFinger}}, icon);
    button.OnClick.Add(&view, press);
    return Ref<SceneObject>(&button.Owner());
  };
  // The plus and the cart share one place, so only one of them should be visible at a time. The
  // podium stands one button further left.
  view.ContainerCustomPlusButton =
      addButton("btnPlus", kLeftOfMoney, "plus", &MenuHUDView::OnBtnStoreCurrencyClick);
  view.ContainerCustomScoreButton =
      addButton("btnStore", kLeftOfMoney, "cart", &MenuHUDView::OnBtnStoreClick);
  view.LeaderboardsButton = addButton("btnLeaderboards", kLeftOfMoney + kFinger + kBetween, "podium",
                                      &MenuHUDView::OnBtnLeaderboardClick);
}

void AddBar(SceneObject& hud, MenuHUDView& view) {
  SceneObject& bar = hud.AddChild("Bar");
  // Stretched over the whole width at the upper edge: the anchors span it, so the width of 0 adds
  // nothing to it, and only the height is fixed.
  PlaceOf(bar) = {{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, kBar}};
  // Reaches 20 units beyond the bar on three sides, but not below, where the pages begin.
  Plate(bar, "Ground", Place::Fill({.left = -20, .right = -20, .top = -20}), Look::kGround.WithAlpha(0.9f));
  SceneObject& common = AddContainer(bar, "ContainerDefault");
  view.ContainerDefault = &common;
  AddPlayer(common, view);
  AddBalance(common, CurrencyType::Credits, view);
  AddBalance(common, CurrencyType::Gold, view);
  AddTitleBar(bar, view);
  // Belongs to the bar and not to one of its two containers, so it stays when they are swapped.
  // kRightOfMoney reserves its space.
  IconButton(bar, "btnMenu", {Anchor::Right, {-kEdge, 0}, {kFinger, kFinger}}, "menu")
      .OnClick.Add(&view, &MenuHUDView::OnBtnMenuClick);
  auto& sounds = bar.Add<BalanceSounds>();
  sounds.reward = &Sounding(bar, "reward");
  sounds.buy = &Sounding(bar, "buy");
}

}

// The view is created first, because both controllers are given it. Its fields are filled by
// AddBar afterwards, so the controllers mustn't rely on them before AddHud returns.
MenuHUDView& AddHud(MainSceneConnection& hub) {
  SceneObject& hud = hub.Owner().AddChild("MenuHUD");
  PlaceOf(hud) = Place();
  auto& view = hud.Add<MenuHUDView>();
  hub._menuHUDController = &hud.Add<MenuHUDController>();
  hub._menuHUDController->SetView(view);
  hud.Add<BarButtons>().SetView(view);
  AddBar(hud, view);
  // Created after the bar, so what they hold lies in front of it, such as a page's back button.
  // Among themselves, notices cover the sidebar, and the sidebar covers the pages.
  for (const char* part : {"Pages", "Sidebar", "Notices"}) AddContainer(hud, part);
  return view;
}

// --- the titles of the pages ---

MenuHUDSwitcher& AddTitle(SceneObject& page, const std::string& titleKey, const std::string& partKey) {
  // Only records what the bar should show for this page. Money is shown by default; a caller can
  // change that through the returned component.
  auto& title = page.Add<MenuHUDSwitcher>();
  title.categoryKey = titleKey;
  title.subCategoryKey = partKey;
  title.showCurrencies = true;
  return title;
}

// Placed in the corner that AddTitles leaves free, on a page that fills the screen. It belongs to
// the page, so it comes and goes with it.
Button& AddBackButton(SceneObject& page) {
  Button& back =
      IconButton(page, "btnBack", {Anchor::TopLeft, {kEdge, -5}, {kFinger, kFinger}}, "arrow_left");
  back.With<BackButton>();
  return back;
}
