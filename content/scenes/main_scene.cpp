#include "content/menu/menu.h"
#include "content/scenes/scenes.h"
#include "engine/scene/find.h"
#include "engine/sound/audio_source.h"
#include "game/scene/scene_controller.h"

static void AddMusic() {
  auto& music = Create("Music").Add<AudioSource>();
  music.clip = Resources::Load<AudioClip>("Sounds/Music/menu");
  music.output = Resources::Load<Mixer>("Sounds/Mixers/MasterMixer")->Group("Music");
  music.spatial = false;
  music.loop = music.playsAtStart = true;
}

void BuildMainScene() {
  Create("SceneController").Add<SceneController>().SceneType = SceneType::MENU;
  AddMusic();
  BuildMenu();
}
