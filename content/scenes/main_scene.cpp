#include "content/pieces.h"
#include "content/scenes/parts.h"
#include "content/scenes/scenes.h"
#include "engine/level/build_level.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/sound/audio_source.h"
#include "game/framework/screens/loading.h"
#include "game/menu/shell/shell_popups.h"
#include "game/scene/scene_controller.h"

using namespace Pieces;

namespace {

SceneObject& AddHidden(SceneObject& parent, const std::string& name) {
  SceneObject& object = parent.AddChild(name);
  object.SetActive(false);
  return object;
}

SceneObject& AddPicture(const Component& overlay, const std::string& name) {
  return Panel(overlay.Owner(), name, Place(), Look::kGround).Owner();
}

void AddPopups(SceneObject& screen) {
  SceneObject& popups = screen.AddChild("Popups");
  popups.Add<PopupsRegistrator>();
  AddHidden(popups, "PopupPending").Add<PopupPending>().Owner().Add<CanvasGroup>();
}

void AddLoading(SceneObject& screen) {
  auto& loading = AddHidden(screen, "Loading").Add<Loading>();
  loading._main = &AddPicture(loading, "_main");
  loading._additional = &AddPicture(loading, "_additional");
  loading.progressImage =
      &Panel(loading.Owner(), "progressImage", {Anchor::Bottom, {0, 48}, {1728, 10}}, Look::kAccent);
}

void AddLoadingGameMode(SceneObject& screen) {
  auto& loading = AddHidden(screen, "LoadingGameMode").Add<LoadingGameMode>();
  loading.careerGO = &AddPicture(loading, "careerGO");
  loading.tournamentGO = &AddPicture(loading, "tournamentGO");
}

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

}

void BuildMainScene() {
  Create("SceneController").Add<SceneController>();
  AddBackground();
  AddMusic();

  SceneObject& screen = NewScreen("Menu");
  AddPopups(screen);
  AddLoading(screen);
  AddLoadingGameMode(screen);
}
