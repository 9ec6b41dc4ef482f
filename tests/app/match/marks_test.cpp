// Hits leave blood on the game's figures, and dead bodies burn.
#include "content/content.h"
#include "content/match/avatars.h"
#include "engine/physics/casts.h"
#include "engine/picture/renderers.h"
#include "engine/picture/screen.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/framework/scene/quality_controller.h"
#include "game/framework/scene/skinned_mesh_manager.h"
#include "game/match/player/body_part_manager.h"
#include "tests/support/world_test.h"

namespace {

// Shoots at a figure's hit boxes and reads the effect from its meshes: vertex colours for blood,
// vertex counts for added detail, and the _Burn value for dead bodies. The constructor needs a
// screen reader and the quality setting in place before the figure is added, and plays a moment
// before any test uses the meshes. Tests get points from HitFrom, pass them to AddDamage and
// compare Painted or Corners before and after.
class MarksTest : public WorldTest {
 protected:
  MarksTest() {
    RegisterContent();
    SetScreenReader([](const Rect&, Texture&) {});  // marks are only drawn if there is a screen
    QualityController::Instance()->SetDeviceQualitySettings(5);
    marks = &AddAvatarBody(Create("Avatar")).marks;
    const auto figure = Resources::Load<Template>("Prefabs/Character/Character_01/p_Character_01_Network");
    Instantiate(*figure, &marks->Owner());
    Play(0.1f);
  }
  // The reader is set outside of the fixture, so it is cleared here and doesn't last into later
  // tests.
  ~MarksTest() override { SetScreenReader({}); }
  // Blood is stored in the alpha of the vertex colours, where 255 is clean. Only vertices that
  // have gone down to 0 are counted.
  int Painted() const {
    int painted = 0;
    for (const auto& entry : marks->Meshes()) {
      const auto& colors = entry.SkinnedMesh->SharedMesh()->Colors();
      painted += static_cast<int>(std::ranges::count(colors, 0, &Color32::a));
    }
    return painted;
  }
  int Corners() const {
    int corners = 0;
    for (const auto& entry : marks->Meshes()) corners += entry.SkinnedMesh->SharedMesh()->VertexCount();
    return corners;
  }
  // Returns where a shot from this direction hits the figure.
  static Vec3 HitFrom(float around, float height) {
    const Vec3 towards = Euler(0, around, 0) * kForward;
    // The ray starts 3 m before the figure's axis and ends 3 m behind it. At 180 degrees it starts
    // at z = 3 and flies towards -z, so it meets the side that faces +z.
    const auto hit = Physics::Ray(kUp * height - towards * 3.0f, towards, 6,
                                  {LayerBit(Physics::Layer("HitBox")), false, {}});
    return hit ? hit->point : Vec3(0);
  }
  SkinnedMeshManager* marks = nullptr;
};

TEST_F(MarksTest, EachHitLeavesAMarkUnlessBloodIsDisabled) {
  int hits = 0, seen = 0;
  for (float around = 0; around < 360; around += 45) {
    for (const float height : {-0.6f, -0.1f, 0.25f, 0.45f, 0.75f}) {
      const Vec3 point = HitFrom(around, height);
      // HitFrom returns zero for a miss, which happens where the figure is narrow.
      if (point == Vec3(0)) continue;
      for (const auto& entry : marks->Meshes()) {  // removes the marks
        // This is a copy, so the cleaned colours must be handed back to the mesh.
        auto colors = entry.SkinnedMesh->SharedMesh()->Colors();
        for (Color32& color : colors) color.a = 255;
        entry.SkinnedMesh->SharedMesh()->SetColors(std::move(colors));
      }
      ++hits;
      marks->AddDamage(point);
      seen += Painted() > 0;
      Play(0.1f);
    }
  }
  // Eight directions and five heights make 40 shots. More than 25 must hit, so that the share
  // below means something.
  EXPECT_GT(hits, 25);
  // One hit in ten may leave no mark. With 30 hits, for example, 27 must be seen.
  EXPECT_GE(seen, hits * 9 / 10);

  const int before = Painted();
  QualityController::Instance()->SetUseGlobalBlood(false);
  marks->AddDamage(HitFrom(180, 0.3f));
  EXPECT_EQ(Painted(), before);
}

TEST_F(MarksTest, VerticesAreOnlyAddedWhereAFigureIsHit) {
  const int unhurt = Corners();
  marks->AddDamage(HitFrom(180, 0.25f));
  const int hit = Corners();
  EXPECT_GT(hit, unhurt);
  EXPECT_LT(hit, unhurt + 400);
  Play(0.1f);
  marks->AddDamage(HitFrom(180, 0.25f));
  // The second shot hits the same spot, where the mesh has already become finer. Repeated hits
  // mustn't make it grow by the same amount again.
  EXPECT_LT(Corners(), hit + 100);
}

TEST_F(MarksTest, BodiesBurnAwayBeforeTheyAreRemoved) {
  marks->SetIsDead(true);
  Play(4.9f);
  // An empty list would let the loop below pass without checking anything.
  ASSERT_FALSE(marks->Meshes().empty());
  for (const auto& entry : marks->Meshes()) EXPECT_GT(entry.SkinnedMesh->values.GetFloat("_Burn"), 0.98f);
}

}
