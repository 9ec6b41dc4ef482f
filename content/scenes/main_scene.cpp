#include "content/match/maps.h"
#include "content/pieces.h"
#include "content/scenes/menu.h"
#include "content/scenes/parts.h"
#include "content/scenes/scenes.h"
#include "engine/level/build_level.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/sound/audio_source.h"
#include "engine/storage/picture.h"
#include "game/backend/character/player_settings_storage.h"
#include "game/match/main_scene_connection.h"
#include "game/scene/scene_controller.h"
#include "game/tournament/game_on_manager.h"

namespace {

constexpr std::array kRoundLengths{300, 600, 900};  // seconds
constexpr int kUsualRound = 1;

void AddMusic() {
  auto& music = Create("Music").Add<AudioSource>();
  music.clip = Resources::Load<AudioClip>("Sounds/Music/menu");
  music.output = Resources::Load<Mixer>("Sounds/Mixers/MasterMixer")->Group("Music");
  music.spatial = false;
  music.loop = music.playsAtStart = true;
}

// What is seen behind the menu's pages.
void AddBackground() {
  BuildLevel(Create("Level"), "yard");
  AddFighter("Character_01", "KS_Rifle_001", {-13, 0, -11}, 250);
  AddMainCamera({-15.4f, 1.3f, -14.4f}, {-12, 1.5f, -11}).fieldOfView = 36;
}

// On the root of the menu's screen: there popups look for it.
MainSceneConnection& AddHub(SceneObject& screen) {
  auto& storage = screen.Add<PlayerSettingsStorage>();
  storage.loginNeeded = false;  // the hub signs in
  screen.Add<GameOnManager>();
  auto& hub = screen.Add<MainSceneConnection>();
  hub._playerSettingsStorage = &storage;
  hub.RoomTime.assign(kRoundLengths.begin(), kRoundLengths.end());
  hub.r_Time = kUsualRound;
  for (const MatchMap& map : MatchMaps())
    hub.m_scenes.push_back({map.name, map.scene, Resources::Load<Sprite>(map.picture)});
  return hub;
}

}

void BuildMainScene() {
  Create("SceneController").Add<SceneController>().SceneType = SceneType::MENU;
  AddBackground();
  AddMusic();

  MainSceneConnection& hub = AddHub(Pieces::NewScreen("Menu"));
  AddMenuPage(hub);
  AddMenuPopups(hub);
  AddMenuLoaders(hub);
  AddMenuGuide(hub);
}
