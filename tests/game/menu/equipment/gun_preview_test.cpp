/*
 * Tests how the preview of a gun is centred, brought to a length that suits the view, and turned
 * by itself or by dragging. Make builds each gun from a single box, so its expected bounds are
 * easy to work out.
 */
#include "game/menu/equipment/gun_preview.h"

#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/ui/widgets.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

struct Shape {
  Vec3 middle, size;  // relative to the hand
  float shown;        // length in the view, in metres
};

class GunPreviewTest : public WorldTest {
 protected:
  static GunPreview& Make(const Shape& shape) {
    SceneObject& object = Create("Gun");
    // The object stays inactive until its mesh and velocity are set, so the preview doesn't start
    // with half of them.
    object.SetActive(false);
    const auto mesh = std::make_shared<Mesh>();
    mesh->AddBox(shape.middle, shape.size);
    object.AddChild("body").Add<MeshRenderer>().mesh = mesh;
    auto& gun = object.Add<GunPreview>();
    gun.rotationVelocity = {0, 20, 0};
    object.SetActive(true);
    return gun;
  }
};

TEST_F(GunPreviewTest, EachGunIsCentredAcrossTheView) {
  // The knife is 0.4 high but only 0.04 long, so it has to be turned to reach 1.35 along z.
  const Shape rifle{{0, 0, 0.4f}, {0.05f, 0.2f, 1.5f}, 2}, knife{{0, 0.2f, 0}, {0.02f, 0.4f, 0.04f}, 1.35f},
      pistol{{0, 0, 0.05f}, {0.04f, 0.2f, 0.2f}, 0.65f};  // as high as it is long, so it isn't turned
  for (const Shape& shape : {rifle, knife, pistol}) {
    const Bounds seen = Make(shape).Owner().GetBelow<MeshRenderer>()->WorldBounds();
    EXPECT_LT(Length(seen.centre), 0.001f);
    // The reach is half of the size, hence the doubling.
    EXPECT_NEAR(seen.reach.z * 2, shape.shown, 0.1f);
  }
}

TEST_F(GunPreviewTest, DraggingTurnsAGunThatThenTurnsByItself) {
  auto& area = Create("Screen").Add<Canvas>().Owner().AddChild("Area").Add<DragWeaponPreview>();
  area.place = Place();
  Drag(area, {100, 0});  // ignored, because there is no gun yet
  GunPreview& gun = Make({{}, {0.1f, 0.1f, 1}, 0});
  area.SetPreview(&gun.Owner());
  Play(1);
  // One second at 20 degrees per second.
  EXPECT_NEAR(gun.Owner().EulerAngles().y, 20, 0.5f);
  Drag(area, {100, 0});
  EXPECT_FALSE(gun.AutoRotation);
  // DeltaAngle makes the angle signed, so 335 counts as -25.
  EXPECT_NEAR(DeltaAngle(0, gun.Owner().EulerAngles().y), -25, 10);
  Play(1.5f);
  EXPECT_TRUE(gun.AutoRotation);
  EXPECT_LT(Angle(gun.Owner().Rotation(), gun.OriginalRotation()), 30);
}

}
