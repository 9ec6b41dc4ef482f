#include "content/match/place.h"

#include "engine/picture/post_effects.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "game/scene/scene_controller.h"

namespace {

SceneObject* AddEffects(SceneObject& parent, const char* name, float bloom, float strength) {
  SceneObject& object = parent.AddChild(name);
  object.SetActive(false);
  auto& effects = object.Add<PostEffects>();
  effects.bloom = bloom;
  effects.contrast = 1 + 0.3f * strength;
  effects.saturation = 1 + 0.12f * strength;
  effects.vignette = 0.2f * strength;
  effects.split = strength;
  return &object;
}

void LinkShadows(SceneController::ShadowController& shadows, const PlacedLevel& level) {
  shadows.MeshSupportShadow = {{true, {level.blocks.begin(), level.blocks.end()}},
                               {false, {level.props.begin(), level.props.end()}}};
}

void LinkDetails(SceneController::SceneGameObjectController& objects, const PlacedLevel& level) {
  const std::array lists{&objects.DetailLevelLow, &objects.DetailLevelNormal, &objects.DetailLevelMedium};
  for (std::size_t i = 0; i < lists.size(); ++i)
    lists[i]->assign(level.details[i].begin(), level.details[i].end());
}

}

void AddPlace(const PlacedLevel& level) {
  SceneObject& object = Create("SceneController");
  auto& scene = object.Add<SceneController>();
  LinkShadows(scene.ToolsShadowController, level);
  LinkDetails(scene.ToolsSceneGameObjectsController, level);
  scene.ToolsPostFxController = {AddEffects(object, "CameraLow", 0, 0.7f),
                                 AddEffects(object, "CameraMedium", 0.35f, 0.85f),
                                 AddEffects(object, "CameraHi", 0.55f, 1)};
}
