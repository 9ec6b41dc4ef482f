/*
 * Puts the whole menu together: a yard with a camera and the player's figure, and a screen with
 * the hub, the pages, the popups and the loaders. BuildMenu calls the steps in an order that they
 * rely on. Both figures exist before the pages are filled, because the home page reads them from
 * the HUD. The pages are made before the first one is filled, since they are looked up by type.
 * The home page and the loaders come before the guide, which needs parts of them.
 */
#include "content/menu/menu.h"

#include "content/match/maps.h"
#include "content/menu/subsystems.h"
#include "content/own_figure.h"
#include "content/scenes/parts.h"
#include "engine/level/build_level.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/storage/picture.h"
#include "game/account/character/customization.h"
#include "game/menu/home/home.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/hub/popup_queue.h"
#include "game/menu/parts/preview_switcher.h"
#include "game/menu/shell/background.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/tournament/game_on_manager.h"
#include "game/menu/welcome/menu_news.h"

namespace {

constexpr std::array kRoundLengths{300, 600, 900};  // seconds
// An index into kRoundLengths: 1 stands for 600 seconds, or ten minutes.
constexpr int kUsualRound = 1;

Camera& AddYard() {
  BuildLevel(Create("Level"), "yard");
  // The second point lies close to the figure's place in AddFigureInYard, (-13, 0.95, -11), so
  // change them together.
  Camera& eye = AddMainCamera({-15.4f, 1.35f, -14.5f}, {-12.78f, 1.08f, -11.15f});
  eye.fieldOfView = 36;
  return eye;
}

// Adds the hub to the root of the menu's screen, where popups look for it.
MainSceneConnection& AddHub(SceneObject& screen) {
  auto& storage = screen.Add<PlayerSettingsStorage>();
  storage.loginNeeded = false;  // the hub signs in instead
  screen.Add<GameOnManager>();
  auto& hub = screen.Add<MainSceneConnection>();
  screen.Add<PopupQueue>();
  screen.Add<MenuNews>();
  hub._playerSettingsStorage = &storage;
  hub.RoomTime.assign(kRoundLengths.begin(), kRoundLengths.end());
  hub.r_Time = kUsualRound;
  for (const MatchMap& map : MatchMaps())
    hub.m_scenes.push_back({map.name, map.scene, Resources::Load<Sprite>(map.picture)});
  return hub;
}

// Adds the player's figure to the yard behind the first page.
Customization& AddFigureInYard(PlayerSettingsStorage& storage) {
  SceneObject& figure = Create("CharacterOnLevel");
  figure.SetPose({-13, 0.95f, -11}, Euler(0, 178, 0));
  return AddOwnFigure(figure, figure.AddChild("Body"), &storage);
}

// Adds the figure that all pages share. Its body moves to the place where the current page shows it. Until
// then, it waits in an inactive object.
Customization& AddFigureForPages(SceneObject& screen, PlayerSettingsStorage& storage) {
  SceneObject& wings = screen.AddChild("Wings");
  PlaceOf(wings) = Place();
  wings.SetActive(false);
  SceneObject& anchor = wings.AddChild("CharacterMain");
  SceneObject& holder = anchor.AddChild("Holder");
  // Sits on the screen, because the wings are inactive. Its first position is the waiting place
  // itself.
  auto& switcher = screen.Add<PreviewCharacterPositionSwitcher>();
  switcher.character = &holder;
  switcher.positions.push_back({.transform = &anchor});
  // The body is turned inside the holder, so it keeps this angle relative to the holder when that
  // moves to a page.
  SceneObject& body = holder.AddChild("CharacterMain");
  body.SetLocalPose({0, 0, 0}, Euler(0, 150, 0));  // looks past the viewer
  return AddOwnFigure(screen, body, &storage);
}

void MakePages(const Menu& menu) {
  MakeHome(menu);
  MakeSquad(menu);
  MakeOptions(menu);
  MakeEquipment(menu);
  MakeStore(menu);
  MakeSocial(menu);
  MakeTournaments(menu);
}

void FillPages(const Menu& menu) {
  FillHome(menu);
  FillSquad(menu);
  FillOptions(menu);
  FillRewards(menu);
  FillUpgrades(menu);
  FillEquipment(menu);
  FillStore(menu);
  FillSocial(menu);
  FillTournaments(menu);
}

}

Menu BuildMenu() {
  Camera& eye = AddYard();
  SceneObject& screen = Pieces::NewScreen("Menu");
  MainSceneConnection& hub = AddHub(screen);
  BackgroundView& background = AddBackgrounds(screen, eye);
  MenuHUDView& hud = AddHud(hub);
  hud.customizationOnLevel = &AddFigureInYard(*hub._playerSettingsStorage);
  hud.customization = &AddFigureForPages(screen, *hub._playerSettingsStorage);
  auto& pages = screen.Add<MenuPages>();
  pages.background = &background;
  pages.bar = &hud;
  // The hub and the pages are held by reference, so the steps below can still fill them in through
  // a const Menu.
  const Menu menu{hub, hud, background, pages, AddPopups(hub)};
  MakePages(menu);
  FillPages(menu);
  AddLoaders(hub);
  AddGuide(hub);
  AddNewUpdate(hub);
  return menu;
}
