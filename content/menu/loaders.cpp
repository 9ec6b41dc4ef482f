/*
 * Builds the screens that hide the menu while something loads, and hands them to the hub. Each one
 * starts inactive. AddPicture combines an arena picture with a dark strip of texts, and the
 * functions for the single loaders add the component that belongs to each. AddLoaders has to run
 * before AddGuide, which reads hub.LoadingPrefab.
 */
#include "content/covering.h"
#include "content/menu/menu.h"
#include "content/pieces.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/rules/loading_match.h"
#include "game/menu/hub/loading.h"
#include "game/menu/hub/loading_contents.h"
#include "game/menu/hub/main_scene_connection.h"

using namespace Pieces;

namespace {

constexpr Vec2 kMapShape{16, 9};

// Adds a loading screen. It covers everything and catches all touches, so that nothing can be pressed in the
// meantime.
SceneObject& AddLoader(SceneObject& screen, const std::string& name) {
  SceneObject& loader = screen.AddChild(name);
  loader.SetActive(false);
  loader.Add<Widget>();
  return loader;
}

// Adds a hint, and below it what is happening at the moment.
LoadingPicture& AddLines(SceneObject& loader, const std::string& text) {
  // Has room for all the lines near the bottom: the hint reaches up to 142 + 56 = 198 of the
  // strip's 220 units.
  const Place strip{{0, 0}, {1, 0}, {0.5f, 0}, {}, {0, 220}};
  Panel(loader, "Shade", strip, Look::kGround.WithAlpha(0.8f));
  const auto add = [&](const char* name, float height, const std::string& key, float size) -> Text& {
    return Localized(loader, name, {Anchor::Bottom, {0, height}, {1728, 56}}, key, size);
  };
  add("Text", 72, text, Look::kBody).color = Look::kFaintText;
  auto& picture = loader.Add<LoadingPicture>();
  picture.hint = add("Hint", 142, "", Look::kHeading).Get<LocalizationTextUI>();
  return picture;
}

Image& AddArena(SceneObject& loader, const std::string& name) {
  // Has no size of its own here. Covering gets the 16:9 shape of the map pictures instead.
  Image& arena = Panel(loader, name, {Anchor::Center, {}, {}}, Color::White);
  arena.With<Covering>().shape = kMapShape;
  return arena;
}

SceneObject& AddPicture(SceneObject& loader, const std::string& name, const std::string& text) {
  SceneObject& picture = loader.AddChild(name);
  PlaceOf(picture) = Place();
  // Comes before the lines, so that their shade lies over the picture.
  Image& arena = AddArena(picture, "Arena");
  AddLines(picture, text).arena = &arena;
  return picture;
}

SceneObject& AddLoading(SceneObject& screen) {
  SceneObject& loader = AddLoader(screen, "Loading");
  auto& loading = loader.Add<Loading>();
  loading._main = &AddPicture(loader, "_main", "menu_wait");
  // Found by the name that AddLines gave it. The text of the second picture gets no LoadingStatus.
  loading._main->FindChild("Text")->Add<LoadingStatus>();
  loading._additional = &AddPicture(loader, "_additional", "menu_wait");
  // Belongs to the loader and not to a picture, so that both pictures share one bar. Added last,
  // it lies on top of them.
  loading.progressImage =
      &Panel(loader, "progressImage", {Anchor::Bottom, {0, 48}, {1728, 10}}, Look::kAccent);
  return loader;
}

// Without a countdown, because it isn't known yet how long it takes.
SceneObject& AddLoadingMatch(SceneObject& screen) {
  SceneObject& loader = AddLoader(screen, "LoadingMatch");
  auto& loading = loader.Add<LoadingMatch>();
  Panel(loader, "Ground", Place(), Look::kGround);
  // Goes to LoadingMatch as its preview. In the other loaders, the arena goes to the
  // LoadingPicture that AddLines returns, which isn't used here.
  loading.preview = &AddArena(loader, "preview");
  AddLines(loader, "menu_entering_match");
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
