#include "content/covering.h"
#include "content/menu/menu.h"
#include "content/pieces.h"
#include "content/scenes/dusk.h"
#include "game/framework/screens/loading.h"
#include "game/framework/services/localization_text.h"
#include "game/hub/main_scene_connection.h"
#include "game/match/loading_match.h"

using namespace Pieces;

namespace {

constexpr Vec2 kMapShape{16, 9};

// Each covers the whole screen and takes all touches: nobody may press anything meanwhile.
SceneObject& AddLoader(SceneObject& screen, const std::string& name) {
  SceneObject& loader = screen.AddChild(name);
  loader.SetActive(false);
  loader.Add<Widget>();
  return loader;
}

void AddLine(SceneObject& loader, const std::string& text) {
  const Place strip{{0, 0}, {1, 0}, {0.5f, 0}, {}, {0, 150}};
  Panel(loader, "Shade", strip, Look::kGround.WithAlpha(0.8f));
  Label(loader, "Text", {Anchor::Bottom, {0, 72}, {1200, 48}}, text, Look::kBody, Anchor::Center)
      .With<LocalizationTextUI>();
}

SceneObject& AddPicture(SceneObject& loader, const std::string& name, const std::string& text) {
  SceneObject& picture = loader.AddChild(name);
  AddDusk(picture);
  AddLine(picture, text);
  return picture;
}

SceneObject& AddLoading(SceneObject& screen) {
  SceneObject& loader = AddLoader(screen, "Loading");
  auto& loading = loader.Add<Loading>();
  loading._main = &AddPicture(loader, "_main", "menu_connecting");
  loading._additional = &AddPicture(loader, "_additional", "menu_wait");
  loading.progressImage =
      &Panel(loader, "progressImage", {Anchor::Bottom, {0, 48}, {1728, 10}}, Look::kAccent);
  return loader;
}

// Without a countdown: nobody knows yet how long it takes.
SceneObject& AddLoadingMatch(SceneObject& screen) {
  SceneObject& loader = AddLoader(screen, "LoadingMatch");
  auto& loading = loader.Add<LoadingMatch>();
  Panel(loader, "Ground", Place(), Look::kGround);
  loading.preview = &Panel(loader, "preview", {Anchor::Center, {}, {}}, Color::White);
  loading.preview->With<Covering>().shape = kMapShape;
  AddLine(loader, "menu_entering_match");
  return loader;
}

SceneObject& AddLoadingGameMode(SceneObject& screen, const std::string& name) {
  SceneObject& loader = AddLoader(screen, name);
  auto& loading = loader.Add<LoadingGameMode>();
  loading.careerGO = &AddPicture(loader, "careerGO", "menu_to_career");
  loading.tournamentGO = &AddPicture(loader, "tournamentGO", "menu_to_tournament");
  return loader;
}

}

void AddLoaders(MainSceneConnection& hub) {
  SceneObject& screen = hub.Owner().AddChild("Loaders");
  PlaceOf(screen) = Place();
  hub.LoadingMatchPrefab = &AddLoadingMatch(screen);
  hub.LoadingGameModeStartPrefab = &AddLoadingGameMode(screen, "LoadingGameModeStart");
  hub.LoadingGameModeEndPrefab = &AddLoadingGameMode(screen, "LoadingGameModeEnd");
  hub.LoadingPrefab = &AddLoading(screen);
}
