// What stands in for the menu's pages until they are built: who the player is, and the ways into a match.
#include "content/match/maps.h"
#include "content/pieces.h"
#include "content/scenes/menu.h"
#include "game/backend/account/playfab_manager.h"
#include "game/framework/screens/value_views.h"
#include "game/framework/services/localization_text.h"
#include "game/match/main_scene_connection.h"
#include "game/menu/shell/home.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/region_chooser.h"

using namespace Pieces;

namespace {

constexpr float kMargin = 48;
constexpr float kBarHeight = 104;
constexpr float kPanelWidth = 720, kRowHeight = 72, kModeWidth = 136;

void AddPlayer(SceneObject& bar, MenuHUDView::PlayerInfo& info) {
  Image& badge = Panel(bar, "Level", {Anchor::Left, {kMargin, 0}, {72, 72}}, Look::kAccent);
  info.playerXPLevel = &Label(badge.Owner(), "playerXPLevel", Place(), {}, Look::kHeading, Anchor::Center);
  info.playerName =
      &Label(bar, "playerName", {Anchor::Left, {kMargin + 96, 12}, {560, 48}}, {}, Look::kHeading);
  // A player's name is shown as it is written, so that characters in it that look like markup
  // don't change the formatting.
  info.playerName->rich = false;
  info.playerProgress = &Child<ScrollBar>(bar, "playerProgress");
  info.playerProgress->place = {Anchor::Left, {kMargin + 96, -28}, {360, 10}};
}

// `key` serves twice, as the object's name and as the key of the localized caption below the
// number. `right` is the distance from the bar's right edge to the balance's right edge.
void AddBalance(SceneObject& bar, CurrencyType type, const std::string& key, Color color, float right) {
  SceneObject& balance = bar.AddChild(key);
  PlaceOf(balance) = {Anchor::Right, {-right, 0}, {220, 72}};
  auto& view = balance.Add<CurrencyValueView>();
  view.type = type;
  view.currencyValueText =
      &Label(balance, "Value", {Anchor::TopRight, {0, 0}, {220, 42}}, "0", Look::kHeading, Anchor::Right);
  view.currencyValueText->color = color;
  Localized(balance, "Name", {Anchor::BottomRight, {0, 0}, {220, 28}}, key, kSmallest, Anchor::Right).color =
      Look::kFaintText;
}

// What comes and what goes is heard, whichever page earns or spends it; what a match has brought, too.
class BalanceSounds : public Component {
 public:
  Ref<AudioSource> reward, buy;

 private:
  void EachFrame() override {
    // Static, so that the last known balances outlive this component. When the bar is built again
    // after a match, the first comparison is with the balances from before the match.
    static std::optional<std::array<int, 2>> known;
    const auto& balances = *PlayFabManager::Instance()->PlayFabStore().UserVirtualCurrency();
    // Leaves `known` untouched while there are no balances yet. Otherwise, their arrival would
    // look like a gain from zero and be heard.
    if (balances.Empty()) return;
    const std::array now{balances.Get(PlayerCurrencyType::Golds), balances.Get(PlayerCurrencyType::Credits)};
    // Stores the new balances and takes out the old ones in one step. The first time there are no
    // old ones, so `now` stands in for them and nothing sounds. Later, a fall of either currency
    // counts as buying, even if the other one rises: from 100 and 500 to 120 and 450 plays `buy`.
    const auto before = std::exchange(known, now).value_or(now);
    if (now == before) return;
    (now[0] < before[0] || now[1] < before[1] ? buy : reward)->Play();
  }
};

void AddBar(SceneObject& hud, MenuHUDView& view) {
  // Both anchors lie on the top edge, from the left to the right corner. The width of 0 is added
  // to that span, so the bar is as wide as the screen at any shape.
  const Place place{{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, kBarHeight}};
  SceneObject& bar = Panel(hud, "Bar", place, Look::kGround.WithAlpha(0.88f)).Owner();
  AddPlayer(bar, view._playerInfo);
  AddBalance(bar, CurrencyType::Credits, "Credits", Look::kText, kMargin);
  // A balance is 220 wide, so a step of 240 leaves a gap of 20 between the two.
  AddBalance(bar, CurrencyType::Gold, "Golds", Look::kGold, kMargin + 240);
  auto& sounds = bar.Add<BalanceSounds>();
  sounds.reward = &Sounding(bar, "reward");
  sounds.buy = &Sounding(bar, "buy");
}

// One map, with a button for each way to play on it.
void AddMap(SceneObject& panel, MainSceneConnection& hub, int number) {
  // Numbers of maps start at 1, here and in the call of OwnGame below, whereas the list starts at
  // 0.
  const MatchMap& map = MatchMaps()[number - 1];
  // The first 72 units belong to the panel's heading. Rows then follow every 84 units: map 1 at
  // 72, map 2 at 156, map 3 at 240.
  const float top = 72 + (kRowHeight + 12) * static_cast<float>(number - 1);
  const Place place{Anchor::TopLeft, {24, -top}, {kPanelWidth - 48, kRowHeight}};
  SceneObject& row = Panel(panel, map.scene, place, Look::kCard).Owner();
  // Leaves room for three mode buttons, even on maps with two: 720 - 408 - 110 = 202 units. The
  // name thus ends at 222, and the leftmost of three buttons starts at 240 in a row of 672.
  Label(row, "Name", {Anchor::Left, {20, 0}, {kPanelWidth - 3 * kModeWidth - 110, 48}}, map.name);

  struct Mode {
    GameMode mode;
    const char* key;
  };
  std::vector<Mode> modes{{GameMode::FFA, "menu_mode_solo"}, {GameMode::TDM, "menu_mode_teams"}};
  if (map.hasMonsters) modes.push_back({GameMode::GV, "menu_mode_monsters"});
  float right = 8;
  // Goes backwards because the buttons are placed from the right edge, at 8, 152 and 296. Read
  // from the left, they therefore have the same order as in `modes`, and rows with two modes align
  // with the right columns of the others.
  for (auto mode = modes.rbegin(); mode != modes.rend(); ++mode, right += kModeWidth + 8) {
    const Place button{Anchor::Right, {-right, 0}, {kModeWidth, kRowHeight - 16}};
    PlainButton(row, std::string("btn") + std::string(EnumName(mode->mode)), button, mode->key)
        .OnClick.Add(&hub, &MainSceneConnection::OwnGame, number, mode->mode);
  }
}

void AddHome(SceneObject& hud, MenuHUDView& view, MainSceneConnection& hub) {
  SceneObject& home = hud.AddChild("Home");
  auto& homeView = home.Add<HomeView>();
  view._homeController = &home.Add<HomeController>();
  view._homeController->SetView(homeView);

  const Place battle{Anchor::BottomRight, {-kMargin, kMargin}, {kPanelWidth, 136}};
  Button& button = PlainButton(home, "btnBattle", battle, "menu_battle", Look::kAccent);
  button.Child<Text>("Label").size = Look::kTitle;
  button.OnClick.Add(&hub, &MainSceneConnection::BattleNow);

  const auto maps = static_cast<int>(MatchMaps().size());
  // Must match the rows in AddMap. With three maps, the last row ends at 312 and the panel at 336,
  // which leaves the same 24 units below as at the sides.
  const float height = 84 + (kRowHeight + 12) * static_cast<float>(maps);
  const Place own{Anchor::BottomRight, {-kMargin, kMargin + 136 + Look::kGap}, {kPanelWidth, height}};
  SceneObject& panel = Panel(home, "OwnGame", own, Look::kPanel.WithAlpha(0.9f)).Owner();
  Localized(panel, "Heading", {Anchor::TopLeft, {24, -16}, {500, 44}}, "menu_own_game", kSmallest,
            Anchor::Left);
  for (int number = 1; number <= maps; ++number) AddMap(panel, hub, number);

  Button& region =
      TextButton(home, "btnRegion", {Anchor::BottomLeft, {kMargin, kMargin}, {132, kFinger}}, {});
  region.OnClick.Add([] { ShowPopup<PopupChangeRegionView>(); });
  // The button's own label stays empty. This caption covers it, and the view gets hold of it to
  // show the region.
  homeView.regionText = &Caption(region.Owner(), "regionText", Place(), {}, Look::kHeading);
}

}

void AddMenuPage(MainSceneConnection& hub) {
  SceneObject& hud = hub.Owner().AddChild("MenuHUD");
  auto& view = hud.Add<MenuHUDView>();
  hub._menuHUDController = &hud.Add<MenuHUDController>();
  // The view is still empty when the controller receives it. AddHome and AddBar fill in its parts
  // afterwards.
  hub._menuHUDController->SetView(view);
  AddHome(hud, view, hub);
  AddBar(hud, view);
  hub.careerGO = &hud.AddChild("Career");  // what only one of the two modes shows: nothing so far
  hub.tournamentGO = &hud.AddChild("Tournament");
}
