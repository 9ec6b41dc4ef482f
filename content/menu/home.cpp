// What stands in for the menu's pages until they are built: who the player is, and the ways into a match.
#include "game/menu/shell/home.h"
#include "content/match/maps.h"
#include "content/menu/menu.h"
#include "game/backend/account/playfab_manager.h"
#include "game/framework/screens/value_views.h"
#include "game/framework/services/localization_text.h"
#include "game/match/main_scene_connection.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/region_chooser.h"

using namespace Pieces;

namespace {

constexpr float kMargin = 48;
constexpr float kPanelWidth = 720, kRowHeight = 72, kModeWidth = 136;

// One map, with a button for each way to play on it.
void AddMap(SceneObject& panel, MainSceneConnection& hub, int number) {
  const MatchMap& map = MatchMaps()[number - 1];
  const float top = 72 + (kRowHeight + 12) * static_cast<float>(number - 1);
  const Place place{Anchor::TopLeft, {24, -top}, {kPanelWidth - 48, kRowHeight}};
  SceneObject& row = Panel(panel, map.scene, place, Look::kCard).Owner();
  Label(row, "Name", {Anchor::Left, {20, 0}, {kPanelWidth - 3 * kModeWidth - 110, 48}}, map.name);

  struct Mode {
    GameMode mode;
    const char* key;
  };
  std::vector<Mode> modes{{GameMode::FFA, "menu_mode_solo"}, {GameMode::TDM, "menu_mode_teams"}};
  if (map.hasMonsters) modes.push_back({GameMode::GV, "menu_mode_monsters"});
  float right = 8;
  for (auto mode = modes.rbegin(); mode != modes.rend(); ++mode, right += kModeWidth + 8) {
    const Place button{Anchor::Right, {-right, 0}, {kModeWidth, kRowHeight - 16}};
    PlainButton(row, std::string("btn") + std::string(EnumName(mode->mode)), button, mode->key)
        .OnClick.Add(&hub, &MainSceneConnection::OwnGame, number, mode->mode);
  }
}

}

void MakeHome(const Menu& menu) {
  menu.hud._homeController = &NewPage<HomeController>(menu, "Home");
  menu.hud._homeController->Owner().SetActive(true);
}

void FillHome(const Menu& menu) {
  MainSceneConnection& hub = menu.hub;
  HomeView& homeView = menu.hud._homeController->View();
  SceneObject& home = homeView.Owner();
  const Place battle{Anchor::BottomRight, {-kMargin, kMargin}, {kPanelWidth, 136}};
  Button& button = PlainButton(home, "btnBattle", battle, "menu_battle", Look::kAccent);
  button.Child<Text>("Label").size = Look::kTitle;
  button.OnClick.Add(&hub, &MainSceneConnection::BattleNow);

  const auto maps = static_cast<int>(MatchMaps().size());
  const float height = 84 + (kRowHeight + 12) * static_cast<float>(maps);
  const Place own{Anchor::BottomRight, {-kMargin, kMargin + 136 + Look::kGap}, {kPanelWidth, height}};
  SceneObject& panel = Panel(home, "OwnGame", own, Look::kPanel.WithAlpha(0.9f)).Owner();
  Localized(panel, "Heading", {Anchor::TopLeft, {24, -16}, {500, 44}}, "menu_own_game", kSmallest,
            Anchor::Left);
  for (int number = 1; number <= maps; ++number) AddMap(panel, hub, number);

  Button& region =
      TextButton(home, "btnRegion", {Anchor::BottomLeft, {kMargin, kMargin}, {132, kFinger}}, {});
  region.OnClick.Add([] { ShowPopup<PopupChangeRegionView>(); });
  homeView.regionText = &Caption(region.Owner(), "regionText", Place(), {}, Look::kHeading);
  hub.careerGO = &home.AddChild("Career");  // what only one of the two modes shows: nothing so far
  hub.tournamentGO = &home.AddChild("Tournament");
}
