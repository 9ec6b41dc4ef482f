// The menu's hub with empty pages, a backend and a rooms service in the same process, and another player.
#pragma once

#include "engine/scene/frame.h"
#include "engine/storage/settings.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_bar.h"
#include "engine/ui/text.h"
#include "game/account/character/player_settings_storage.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/rules/loading_match.h"
#include "game/menu/home/home.h"
#include "game/menu/hub/first_visit.h"
#include "game/menu/hub/loading.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/hub/popup_queue.h"
#include "game/menu/shell/background.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/tournament/game_on_manager.h"
#include "game/menu/welcome/menu_news.h"
#include "game/widgets/character_view.h"
#include "game/widgets/tournament_badge.h"
#include "services/rooms/client.h"
#include "tests/game/account/account_test.h"
#include "tests/services/rooms/bare_clients.h"
#include "tests/support/assemble.h"

// The constructor registers the scenes and connects the rooms service to the frames, but nothing
// is loaded before OpenMenu(). Each load of "Menu" runs BuildMenu(), which creates a new hub and
// points `hub` to it. References to parts of an earlier menu are therefore outdated after Visit().
class MenuTest : public AccountTest {
 protected:
  using Keys = PropiertiesKeys;

  MenuTest() {
    Scenes::Register("Menu", [this] { BuildMenu(); });
    // The arenas are empty, because tests only ask which scene is active.
    for (const char* arena : {"Dock", "Roofs"}) Scenes::Register(arena, [] {});
    // `rooms` is read when a connection is opened, not here. A test may exchange the server, but
    // nothing may connect while the pointer is null.
    Rooms::SetService([this] { return rooms->Open(); });
    Rooms::SetPreferredRegion(Region::eu);
    // The server runs first, then the other player, then this player receives, so an answer can
    // arrive in the frame in which the server gives it. Both pointers may be null: there is no
    // other player at first, and tests can take the server away to delay its answers.
    Frame::At(Phase::Messages, [this] {
      if (rooms) rooms->Run();
      if (other) other->Turn();
      Rooms::Receive();
    });
    Frame::At(Phase::Sending, Rooms::Send);
  }

  // Opens the menu for a player who has been here before, and waits until its loading screen has gone.
  void OpenMenu() {
    Start();
    // Name and consent are settled before the menu loads, as the hub has popups for both.
    login.UpdateDisplayName("Ann", true);
    Settings::SetInt("RookfallGDPRIsRead", 1);
    Play(0.3f);
    Visit();
    Play(4);
    // On failure, ASSERT_TRUE leaves this function only, and the calling test continues.
    ASSERT_TRUE(IsMenuShown());
  }
  // Playing a moment after the load lets BuildMenu() run, so `hub` is the new one on return. The
  // loading screen may still be visible, so tests usually play some seconds more.
  void Visit() {
    Scenes::Load("Menu");
    Play(0.1f);
  }
  // The HUD can be active behind a loading screen, so both conditions are needed.
  bool IsMenuShown() const { return hub->_menuHUDController->Owner().ActiveSelf() && !IsLoading(); }
  bool IsLoading() const {
    return hub->LoadingPrefab->ActiveSelf() || hub->LoadingMatchPrefab->ActiveSelf() ||
           hub->LoadingGameModeStartPrefab->ActiveSelf() || hub->LoadingGameModeEndPrefab->ActiveSelf();
  }
  // The object is created hidden, so the popup isn't open just because it was added. Registering
  // it lets the PopupManager find it. The manager has to exist by then, so open the menu first.
  template <class Popup>
  Popup& AddPopup() {
    SceneObject& object = CreateHidden(TypeName<Popup>());
    auto& popup = object.Add<Popup>();
    PopupManager::Instance()->RegisterPopup(&popup);
    return popup;
  }

  // The server shares the test's clock, so its time passes with the played frames. The function
  // given to it accepts whatever it is asked.
  std::unique_ptr<LocalRoomServer> NewServer() const {
    return std::make_unique<LocalRoomServer>(clock, [](auto...) { return true; });
  }
  // Connects the other player. They wait in the lobby, or in a room of their own if `options` are given.
  void InviteOther(const RoomOptions* options = nullptr, const std::string& name = "PellinorRoom 1_7") {
    // Replaces an earlier client, whose connection ends with it. To keep that player in their
    // room, move `other` away first.
    other = std::make_unique<BareClient>(clock, "Bob");
    wire::Hello hello;
    // Application and region are the same as for this player, so that both can meet in one lobby.
    hello.application = login.PhotonAppId;
    hello.version = Application::VersionText() + "_Universal";
    hello.region = Region::eu;
    hello.username = name;
    other->session.Connect(rooms->Open(), hello);
    // The client only works in Turn(), which the frame hook calls. The connection needs these
    // frames before a room can be requested, and the request needs those after it.
    Play(0.1f);
    if (options) other->session.Create(name, *options);
    Play(0.1f);
  }

  std::unique_ptr<LocalRoomServer> rooms = NewServer();
  std::unique_ptr<BareClient> other;
  Ref<MainSceneConnection> hub;

 private:
  // Deactivates the object before components are added to it, so that they don't count as shown
  // from the start.
  static SceneObject& Hidden(SceneObject& parent, const char* name) {
    SceneObject& object = parent.AddChild(name);
    object.SetActive(false);
    return object;
  }
  // Puts a controller and its view on the same object and connects them, as the hub expects pages
  // to be complete.
  template <class Controller, class View>
  static Controller& Page(SceneObject& object) {
    auto& controller = object.Add<Controller>();
    controller.SetView(object.Add<View>());
    return controller;
  }
  static SceneObject& GameModeLoader(SceneObject& root, const char* name) {
    auto& loader = Hidden(root, name).Add<LoadingGameMode>();
    loader.careerGO = &loader.Owner().AddChild("career");
    loader.tournamentGO = &loader.Owner().AddChild("tournament");
    return loader.Owner();
  }
  // Reads the controllers from the hub, so BuildMenu() must have set them before. The parts are
  // empty objects, there only so that the pages' pointers aren't null.
  void FillPages() {
    auto& hud = hub->_menuHUDController->View();
    SceneObject& object = hud.Owner();
    hud._playerInfo.playerName = &Child<class Text>(object, "name");
    hud._playerInfo.playerXPLevel = &Child<class Text>(object, "level");
    hud._playerInfo.playerProgress = &Child<ScrollBar>(object, "progress");
    FillHome(Page<HomeController, HomeView>(object.AddChild("Home")));
    auto& name = hub->_namePopupController->View();
    name.inputField = &Child<InputField>(name.Owner(), "name");
    for (auto* part : {&name.defaultHint, &name.approveHint, &name.rejectHint, &name.signInButtonEnabledState,
                       &name.signInButtonDisabledState})
      *part = &name.Owner().AddChild("part");
  }
  static void FillHome(HomeController& home) {
    SceneObject& object = home.Owner();
    Assemble(home.View());
    home.View().badge = &object.AddChild("badge").Add<TournamentBadge>();
    Assemble(*home.View().badge);
    auto& background = Page<BackgroundController, BackgroundView>(object.AddChild("background"));
    Assemble(background.View());
    home.View()._backgroundCanvas = &background;
    home.characterSwipeForRotation = &Child<CharacterSwipeForRotation>(object, "figure");
  }
  void BuildMenu() {
    SceneObject& root = Create("Menu");
    auto& storage = root.Add<PlayerSettingsStorage>();
    storage.loginNeeded = false;
    root.Add<GameOnManager>();
    hub = &root.Add<MainSceneConnection>();
    root.Add<PopupQueue>();
    root.Add<MenuNews>();
    hub->_playerSettingsStorage = &storage;
    // r_Time is an index into RoomTime: entry 1 means matches of 600 seconds.
    hub->RoomTime = {300, 600};
    hub->r_Time = 1;
    // Own games count maps from 1, so 1 is the Dock and 2 the Roofs. The scene "Test" isn't
    // registered in the constructor.
    hub->m_scenes = {{"The Dock", "Dock", {}}, {"The Roofs", "Roofs", {}}, {"TEST", "Test", {}}};
    hub->careerGO = &root.AddChild("career");
    hub->tournamentGO = &root.AddChild("tournament");
    auto& hud = Page<MenuHUDController, MenuHUDView>(root.AddChild("HUD"));
    hub->_menuHUDController = &hud;
    hub->_namePopupController = &Page<PlayerNamePopupController, PlayerNamePopupView>(Hidden(root, "Name"));
    hub->_protectionRegulationPopupController =
        &Page<ProtectionRegulationPopupController, ProtectionRegulationPopupView>(Hidden(root, "Consent"));
    FillPages();

    // The four loading screens start hidden. IsLoading() takes the player to be waiting as soon as
    // one of them is active.
    auto& loading = Hidden(root, "Loading").Add<Loading>();
    loading._main = &loading.Owner().AddChild("main");
    loading._additional = &loading.Owner().AddChild("additional");
    loading.progressImage = &loading.Owner().AddChild("progress").Add<Image>();
    hub->LoadingPrefab = &loading.Owner();
    hub->LoadingMatchPrefab = &Hidden(root, "LoadingMatch").Add<LoadingMatch>().Owner();
    hub->LoadingGameModeStartPrefab = &GameModeLoader(root, "LoadingStart");
    hub->LoadingGameModeEndPrefab = &GameModeLoader(root, "LoadingEnd");
  }
};
