// Tools for test scenes that paint and adjust meshes.
#include "game/framework/scene/tools/mesh_tools.h"
#include "engine/input/input.h"
#include "engine/physics/colliders.h"
#include "engine/picture/camera.h"
#include "engine/picture/screen.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/framework/core/app_controller.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

class MeshToolsTest : public WorldTest {
 protected:
  // The pointer is on the nearest bottom left corner of a box with sides of 1 m.
  MeshToolsTest() {
    SceneObject& eyes = Create("Eyes");
    eyes.tag = "MainCamera";
    eyes.SetPosition({0, 0, -5});
    auto& camera = eyes.Add<Camera>();
    AppController::Instance()->SetPlayerCamera(&camera);
    box.Add<BoxCollider>();
    // The point is 1 cm inside the edges of the front face, so the ray surely hits the collider,
    // yet this corner remains the nearest one.
    Input::FeedPointer(Vec2(camera.ToScreen({-0.49f, -0.49f, -0.5f})));
  }
  static auto CountOf(const Mesh& mesh, Color32 color) {
    return std::count(mesh.Colors().begin(), mesh.Colors().end(), color);
  }
  SceneObject& box = Create("Box");
};

TEST_F(MeshToolsTest, AClickPaintsNearbyVertices) {
  auto& renderer = box.Add<MeshRenderer>();
  renderer.mesh = Mesh::UnitBox();
  box.Add<RayCast>();
  PlayFrame();
  // No vertex is white before the click, so the white ones counted afterwards were painted by it.
  EXPECT_EQ(CountOf(*renderer.mesh, {255, 255, 255, 255}), 0);
  Press(Key::MouseLeft);
  EXPECT_EQ(CountOf(*renderer.mesh, {255, 255, 255, 255}), 3);  // three sides of the box meet in a corner
  // The renderer must have received its own mesh, because painting the shared unit box would
  // colour other boxes as well.
  EXPECT_NE(renderer.mesh, Mesh::UnitBox());
}

TEST_F(MeshToolsTest, ACharacterIsPaintedWhereABoneIsHit) {
  // The box stays inactive until the tool knows its skin, so the tool doesn't start half
  // configured.
  box.SetActive(false);
  auto& skin = box.Add<SkinnedRenderer>();
  skin.SetMesh(Mesh::UnitBox());
  auto& tool = box.Add<RayCastSkin>();
  tool.Skin = &skin;
  box.SetActive(true);
  Press(Key::MouseLeft);
  // The test added no MeshRenderer; the tool provides one to show a paintable mesh in place of the
  // skin. The reference is kept over both clicks, so the second must paint this same mesh.
  const Mesh& shown = *box.Get<MeshRenderer>()->mesh;
  EXPECT_EQ(CountOf(shown, {0, 0, 0, 0}), 0) << "a mesh without bones must not be painted";
  // The ray hits the collider of the box, so the box itself has to be listed as a bone.
  tool.MyBone = {&box};
  Press(Key::MouseLeft);
  EXPECT_EQ(CountOf(shown, {0, 0, 0, 0}), 3);
  EXPECT_FALSE(skin.Enabled());
}

TEST_F(MeshToolsTest, ClothesFollowBonesOfTheSameName) {
  SceneObject& bone = box.AddChild("Spine").AddChild("Head");
  bone.SetPosition({0, 2, 0});
  auto& fitting = Create("Fitting").Add<TestCustomization>();
  fitting.Armature = box.FindChild("Spine");
  // The template's "Head" matches the bone's name and is attached below it. The hat's grandparent
  // is therefore the bone, and without offsets of its own the hat sits at the bone's position.
  fitting.item = std::make_shared<Template>([](SceneObject& root) { root.AddChild("Head").AddChild("Hat"); });
  PlayFrame();
  EXPECT_EQ(FindByName("Hat")->Parent()->Parent(), &bone);
  EXPECT_EQ(FindByName("Hat")->Position(), Vec3(0, 2, 0));
}

}
