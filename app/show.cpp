/*
 * Opens one scene, menu visit, page or level by its name, and tells how a menu visit is going.
 * ShowAlone tries the kinds in a fixed order. For a page or a level, it registers a scene whose
 * function builds it, so that the call of Scenes::Load at the end serves these too. The last two
 * functions look for a Visit; without one, there is nothing to wait for and nothing to report as
 * missing.
 */
#include "app/show.h"

#include "content/match/maps.h"
#include "content/match/place.h"
#include "content/menu/menu.h"
#include "content/pieces.h"
#include "content/visit.h"
#include "engine/base/text.h"
#include "engine/level/build_level.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"
#include "engine/storage/files.h"
#include "game/framework/core/touch_controls.h"
#include "game/framework/scene/quality_controller.h"
#include "game/framework/scene/tools/test_cameras.h"
#include "game/match/player/spectator_camera.h"
#include "game/match/rules/weather_controller.h"

namespace {

void BuildPage(const std::string& path) {
  Instantiate(TemplateAt(path), &Pieces::NewScreen(path));
}

// Switches to the worst weather immediately.
class Storm : public Component {
 private:
  void WhenStarted() override {
    if (auto* weather = Find<WeatherController>()) weather->SetData(0, 1, 1, 1);
  }
};

void LetFly(SceneObject& eye) {
  eye.Add<kv_SpectatorCamera>();
  eye.Add<FreeTestCameraController>().moveSpeed = 0;  // only turns with the mouse
  Pieces::NewScreen("Looking").AddChild("Pad").Add<TouchPad>().place = Place();
}

// Nobody plays here, so the level is seen from one of its own views.
void BuildLevelAlone(const std::string& name, std::size_t number, bool storm) {
  const PlacedLevel placed = BuildLevel(Create(name), name);
  AddPlace(placed);
  const std::vector<LevelView>& views = placed.plan.views;
  // The number counts from 0 here. In a level with two views, "castle:3" arrives as 2, which is
  // past the end, so a default view is used.
  const LevelView view = number < views.size() ? views[number] : LevelView();
  SceneObject& eye = Create("Overview");
  eye.tag = "MainCamera";
  eye.SetPosition(view.from);
  eye.LookAt(view.to);
  eye.Add<RegistrationPlayerCamera>().MeinCamera = &eye.Add<Camera>();
  LetFly(eye);
  if (storm) Create("Storm").Add<Storm>();
}

// "castle:2" is the level's second view, "castle:2:storm" the same view in bad weather.
bool RegisterLevel(const std::string& shown) {
  const std::string name = shown.substr(0, shown.find(':'));
  if (!Files::Exists(Files::ContentFolder() / "levels" / (Files::PlainName(name) + ".json"))) return false;
  const auto parts = Split(shown, ":");
  // "castle" has no second part, so it shows the first view, as does a number that ToInt can't
  // read.
  const int number = parts.size() > 1 ? ToInt(parts[1]).value_or(1) : 1;
  const bool storm = parts.size() > 2 && parts[2] == "storm";
  // The scene is named after the whole text, so the same view with and without a storm is two
  // scenes. The number is raised to at least 1 before the cast, because 0 would otherwise become
  // -1 and wrap to a huge index.
  Scenes::Register(shown,
                   [=] { BuildLevelAlone(name, static_cast<std::size_t>(std::max(number, 1) - 1), storm); });
  return true;
}

}

bool ShowAlone(const std::string& name) {
  // Without a room, a match would return to the menu, so this shows its level.
  const auto map = std::ranges::find(MatchMaps(), name, &MatchMap::scene);
  if (map != MatchMaps().end()) return ShowAlone(map->level);
  QualityController::Instance();  // usually done by the first scene
  // The order matters: a name that is already registered is loaded as it is, and a template wins
  // over a level file of the same name.
  if (!Scenes::IsRegistered(name) && !RegisterMenuVisit(name)) {
    if (Resources::Load<Template>(name)) {
      Scenes::Register(name, [name] { BuildPage(name); });
    } else if (!RegisterLevel(name)) {
      return false;
    }
  }
  Scenes::Load(name);
  return true;
}

bool IsAllShown() {
  const auto* visit = Find<Visit>();
  return !visit || visit->HasArrived();
}

void CheckShown() {
  const auto* visit = Find<Visit>();
  if (visit && !visit->missing.empty())
    throw std::runtime_error("The menu has no page, popup or button named " + visit->missing);
}
