#include "content/scenes/parts.h"

#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"

namespace {

constexpr float kPivotHeight = 0.95f;  // of a figure above the ground, in metres
constexpr const char* kGunPlace =
    "Skeleton/Hips/Spine/Chest/RightUpperArm/RightLowerArm/RightHand/additional_facilities_test_R";

}

Camera& AddMainCamera(Vec3 place, Vec3 target) {
  SceneObject& object = Create("Camera");
  object.tag = "MainCamera";
  object.SetPosition(place);
  object.LookAt(target);
  return object.Add<Camera>();
}

SceneObject& AddFighter(const std::string& character, const std::string& gun, Vec3 place, float yaw) {
  const auto figure =
      Resources::Load<Template>("Prefabs/Character/" + character + "/p_" + character + "_Network");
  SceneObject& fighter = Instantiate(*figure, place + kUp * kPivotHeight, Euler(0, yaw, 0));
  Instantiate(*Resources::Load<Template>("Prefabs/Weapons/" + gun), fighter.FindChild(kGunPlace));
  return fighter;
}
