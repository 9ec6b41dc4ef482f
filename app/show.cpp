#include "app/show.h"

#include "content/pieces.h"
#include "engine/level/build_level.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"
#include "engine/storage/files.h"

namespace {

constexpr Vec3 kOverview{18, 14, -18};  // metres from the level's middle

void BuildPage(const std::string& path) {
  Instantiate(*Resources::Load<Template>(path), &Pieces::NewScreen(path));
}

// Seen from outside, since nobody plays in it.
void BuildLevelAlone(const std::string& name) {
  BuildLevel(Create(name), name);
  SceneObject& eye = Create("Overview");
  eye.tag = "MainCamera";
  eye.SetPosition(kOverview);
  eye.LookAt({0, 0, 0});
  eye.Add<Camera>();
}

}

bool ShowAlone(const std::string& name) {
  if (!Scenes::IsRegistered(name)) {
    if (Resources::Load<Template>(name)) {
      Scenes::Register(name, [name] { BuildPage(name); });
    } else if (Files::Exists(Files::ContentFolder() / "levels" / (Files::PlainName(name) + ".json"))) {
      Scenes::Register(name, [name] { BuildLevelAlone(name); });
    } else {
      return false;
    }
  }
  Scenes::Load(name);
  return true;
}
