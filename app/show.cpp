#include "app/show.h"

#include "content/match/place.h"
#include "content/pieces.h"
#include "engine/base/text.h"
#include "engine/level/build_level.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"
#include "engine/storage/files.h"

namespace {

void BuildPage(const std::string& path) {
  Instantiate(*Resources::Load<Template>(path), &Pieces::NewScreen(path));
}

// Seen from one of its own views, since nobody plays in it.
void BuildLevelAlone(const std::string& name, std::size_t number) {
  const PlacedLevel placed = BuildLevel(Create(name), name);
  AddPlace(placed);
  const std::vector<LevelView>& views = placed.plan.views;
  const LevelView view = number < views.size() ? views[number] : LevelView();
  SceneObject& eye = Create("Overview");
  eye.tag = "MainCamera";
  eye.SetPosition(view.from);
  eye.LookAt(view.to);
  eye.Add<Camera>();
}

// "castle:2" is the level's second view.
bool RegisterLevel(const std::string& shown) {
  const std::size_t colon = shown.find(':');
  const std::string name = shown.substr(0, colon);
  if (!Files::Exists(Files::ContentFolder() / "levels" / (Files::PlainName(name) + ".json"))) return false;
  const int number = colon == shown.npos ? 1 : ToInt(shown.substr(colon + 1)).value_or(1);
  Scenes::Register(shown, [=] { BuildLevelAlone(name, static_cast<std::size_t>(std::max(number, 1) - 1)); });
  return true;
}

}

bool ShowAlone(const std::string& name) {
  if (!Scenes::IsRegistered(name)) {
    if (Resources::Load<Template>(name)) {
      Scenes::Register(name, [name] { BuildPage(name); });
    } else if (!RegisterLevel(name)) {
      return false;
    }
  }
  Scenes::Load(name);
  return true;
}
