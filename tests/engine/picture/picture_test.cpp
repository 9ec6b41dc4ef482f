/*
 * Checks the drawing layer by building small scenes, letting time pass and reading results back
 * from materials, meshes, cameras and event handlers. The fixture supplies a tagged camera and
 * unit boxes, and a recording component turns visibility events into a string that can be
 * compared. Expected geometry is worked out separately from the engine's own results, using bone
 * poses, signed volumes and the view angle.
 */
#include "engine/picture/air.h"
#include "engine/picture/camera.h"
#include "engine/picture/culling.h"
#include "engine/picture/effects.h"
#include "engine/picture/quality.h"
#include "engine/picture/renderers.h"
#include "engine/picture/screen.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "tests/support/allocations.h"
#include "tests/support/test_figure.h"
#include "tests/support/world_test.h"

namespace {

class PictureTest : public WorldTest {
 protected:
  static Camera& MakeCamera() {
    SceneObject& object = Create("Camera");
    object.tag = "MainCamera";
    return object.Add<Camera>();
  }
  static MeshRenderer& MakeBox(Vec3 at) {
    SceneObject& object = Create("Box");
    object.SetPosition(at);
    auto& renderer = object.Add<MeshRenderer>();
    renderer.mesh = Mesh::UnitBox();
    return renderer;
  }
};

// Appends a sign for each event instead of keeping the last value, so a repeated or missing event
// changes the string.
struct Witness : Component {
  std::string seen;
  void See(const bool& now) { seen += now ? '+' : '-'; }
};

}

TEST_F(PictureTest, ARendererCopiesItsMaterialsOnce) {
  const auto steel = Resources::Load<Material>("Level/Steel");
  ASSERT_TRUE(steel);
  MeshRenderer &one = MakeBox({}), &other = MakeBox({});
  one.SetMaterial(steel), other.SetMaterial(steel);
  EXPECT_EQ(one.SharedMaterial(), steel);

  // The first request replaces the shared material with a copy, so SharedMaterial returns that
  // copy from then on.
  const auto own = one.OwnMaterial();
  EXPECT_EQ(own->Name(), "Steel (Instance)");
  EXPECT_EQ(one.OwnMaterial(), own);
  EXPECT_EQ(one.SharedMaterial(), own);
  own->SetColor("_Color", Color::Red);
  EXPECT_NE(steel->GetColor("_Color"), Color::Red);
  EXPECT_EQ(other.SharedMaterial(), steel);

  one.SetMaterials({own, nullptr});  // like when a character's look is built
  EXPECT_EQ(one.OwnMaterials().front(), own);
  // This copy belongs to the first renderer, so the second has to make another, whose name doesn't
  // gain a second suffix.
  other.SetMaterial(own);
  EXPECT_NE(other.OwnMaterial(), own);
  EXPECT_EQ(other.OwnMaterial()->Name(), "Steel (Instance)");
}

TEST_F(PictureTest, BakingFollowsTheBones) {
  const TestFigure figure = BuildTestFigure(Create("Figure"));
  figure.root->SetPose({3, 1, -2}, Euler(0, 120, 0));
  auto mesh = std::make_shared<Mesh>();
  mesh->AddBox({0, 0.1f, 0}, Vec3(0.2f), kNoTurn, "Spine");
  mesh->AddCapsule({0, -0.1f, 0}, 0.05f, 0.3f, kNoTurn, "LeftHand");
  auto& skin = figure.root->AddChild("Skin").Add<SkinnedRenderer>();
  skin.SetBones({&figure.Bone("Spine"), &*figure.leftHand});
  skin.SetMesh(mesh);
  figure.Bone("LeftUpperArm").Turn({70, 0, 20});

  Mesh baked;
  skin.Bake(baked);
  ASSERT_EQ(baked.VertexCount(), mesh->VertexCount());
  for (std::size_t i = 0; i < mesh->Vertices().size(); ++i) {
    const SceneObject& bone = mesh->VertexBones()[i] == 0 ? figure.Bone("Spine") : *figure.leftHand;
    // Mesh vertices are relative to their bone, while baked ones are relative to the skin's
    // object, so the conversion goes through world space.
    const Vec3 expected = skin.Owner().ToLocal(bone.ToWorld(mesh->Vertices()[i]));
    ASSERT_LT(Distance(baked.Vertices()[i], expected), 1e-4f) << i;
    const Vec3 gap = glm::abs(bone.ToWorld(mesh->Vertices()[i]) - skin.WorldBounds().centre);
    ASSERT_TRUE(glm::all(glm::lessThanEqual(gap, skin.WorldBounds().reach + 1e-4f))) << i;
  }
}

// Otherwise, the solid would look hollow or dark.
TEST_F(PictureTest, SolidsAreClosedAndFaceOutwards) {
  // Adds up the signed volumes of the tetrahedra between the origin and each triangle. For a
  // closed solid, the sum doesn't depend on where the origin lies, and a triangle that faces
  // inwards makes it wrong.
  const auto check = [](const Mesh& mesh, const char* name) {
    float volume = 0;
    for (std::size_t i = 0; i + 2 < mesh.Triangles().size(); i += 3) {
      std::array<Vec3, 3> corners;
      for (std::size_t c = 0; c < 3; ++c) corners[c] = mesh.Vertices()[mesh.Triangles()[i + c]];
      const Vec3 face = glm::cross(corners[1] - corners[0], corners[2] - corners[0]);
      EXPECT_GE(glm::dot(face, mesh.Normals()[mesh.Triangles()[i]]), -1e-6f) << name;
      volume += glm::dot(corners[0], face) / 6;
    }
    return volume;
  };
  Mesh box, cone, pipe;
  box.AddPrism({1, 2, 3}, {1, 2, 3}, 4);
  EXPECT_NEAR(check(box, "box"), 6, 0.01f);
  EXPECT_NEAR(box.Extent().reach.y, 1, 1e-5f);
  cone.AddPrism({0, 0, 5}, {2, 3, 2}, 64, Vec2(0));
  EXPECT_NEAR(check(cone, "cone"), kPi, 0.02f);
  // Twelve corners on a circle of radius 0.5 enclose 12 / 2 * 0.25 * sin(30 degrees) = 0.75.
  // Turning the solid must not change this.
  pipe.AddPrism({0, 1, 0}, {1, 1, 1}, 12, Vec2(1), Euler(90, 0, 0));
  EXPECT_NEAR(check(pipe, "pipe"), 0.75f, 0.01f);
}

TEST_F(PictureTest, TheCameraConvertsPointsToTheScreenAndBack) {
  Camera& camera = MakeCamera();
  camera.fieldOfView = 90;
  camera.Owner().SetPose({0, 1, 0}, Euler(0, 90, 0));  // looks along x, so z is to its left
  struct Case {
    Vec3 point, onScreen;
  };
  // At depth 10, a 90 degree view reaches 10 units up, which are 540 pixels from the centre, so 5
  // units are 270 pixels: 540 + 270 = 810. Behind the camera the depth is negative, which mirrors
  // both offsets: 960 + 270 and 540 - 270.
  for (const Case& each : {Case{{10, 1, 0}, {960, 540, 10}}, Case{{10, 6, 0}, {960, 810, 10}},
                           Case{{10, 1, 5}, {690, 540, 10}}, Case{{-10, 6, 5}, {1230, 270, -10}}}) {
    const Vec3 screen = camera.ToScreen(each.point);
    EXPECT_LT(Distance(screen, each.onScreen), 0.01f) << screen.x << " " << screen.y << " " << screen.z;
  }
  const ViewRay ray = camera.RayAt({690, 810});
  EXPECT_LT(Angle(ray.direction, Vec3(10, 5, 5)), 0.01f);
  EXPECT_EQ(Camera::Main(), &camera);
  camera.SetEnabled(false);
  EXPECT_EQ(Camera::Main(), nullptr);
}

TEST_F(PictureTest, VisibilityEventsAreRaisedOncePerChange) {
  Camera& camera = MakeCamera();
  MeshRenderer& box = MakeBox({0, 0, 20});
  CullingSphere sphere;
  sphere.centre = {0, 0, 20};
  auto& ofBox = Create("Witness").Add<Witness>();
  auto& ofSphere = Create("Witness").Add<Witness>();
  box.OnSeen().Add(&ofBox, &Witness::See);
  sphere.OnChanged.Add(&ofSphere, &Witness::See);
  Play(0.1f);
  EXPECT_EQ(ofBox.seen + "," + ofSphere.seen, "+,")
      << "a sphere must count as hidden while there is no camera";
  sphere.camera = &camera;
  Play(0.1f);
  camera.Owner().SetEulerAngles({0, 180, 0});
  Play(0.1f);
  EXPECT_EQ(ofBox.seen + "," + ofSphere.seen, "+-,+-");

  // The owner makes hidden parts visible in the meantime, and must learn afterwards which are in view.
  sphere.enabled = false;
  Play(0.1f);
  sphere.enabled = true;
  camera.Owner().SetEulerAngles({0, 0, 0});
  // The box is 20 units away and so beyond this limit. It stays hidden although the camera faces
  // it again, whereas the sphere reports another plus.
  camera.cullDistances[0] = 15;
  Play(0.1f);
  EXPECT_EQ(ofBox.seen + "," + ofSphere.seen, "+-,+-+");
  EXPECT_EQ(AllocationsOf([this] { Play(1); }), 0);
}

TEST_F(PictureTest, ItRainsBesideARoofAndBeyondTheLevel) {
  Roofs roofs;
  EXPECT_FALSE(roofs.IsAbove({0, 0, 0}));
  roofs.Add({-40, 3, -40}, {-30, 4, 40});
  EXPECT_TRUE(roofs.IsAbove({-35, 0, 0}));
  // The first point is over the roof and the second beside it. The other four lie far out, one in
  // each direction.
  for (const Vec3 open : {Vec3{-35, 5, 0}, {0, 0, 0}, {90, 0, 0}, {-90, 0, 0}, {-35, 0, 90}, {-35, 0, -90}})
    EXPECT_FALSE(roofs.IsAbove(open)) << open.x << " " << open.z;
}

TEST_F(PictureTest, InvalidQualitySettingsAreLimited) {
  Quality& quality = Quality::Shared();
  quality.textureLimit = -3;
  // Comparisons with NaN are false, so an ordinary clamp would let it through.
  quality.shadowDistance = std::nanf("");
  quality.shadowResolution = 9;
  EXPECT_EQ(quality.textureLimit, 0);
  EXPECT_EQ(quality.shadowDistance, 0);
  EXPECT_EQ(quality.shadowResolution, 3);
  quality.SetResolution(-5, 720);
  EXPECT_EQ(quality.Resolution(), Vec2(1, 720));
}

TEST_F(PictureTest, EachSceneHasItsOwnFogAndLight) {
  Scenes::Register("Foggy", [] { Air::Current().fog = true; });
  // Sets nothing, so the fog is off here only if it isn't carried over from the previous scene.
  Scenes::Register("Clear", [] {});
  Scenes::Load("Foggy");
  PlayFrame();
  EXPECT_TRUE(Air::Current().fog);
  Scenes::Load("Clear");
  PlayFrame();
  EXPECT_FALSE(Air::Current().fog);
}

TEST_F(PictureTest, TheScreenIsBlackWithoutAWindow) {
  const auto picture = ReadScreen({0, 0, 4, 2});
  EXPECT_EQ(picture->Width() * 10 + picture->Height(), 42);
  EXPECT_EQ(picture->Pixels()[3], 255);
  EXPECT_EQ(picture->Pixels()[0], 0);
}

TEST_F(PictureTest, ParticlesRestartWhenEnabled) {
  auto& smoke = Create("Smoke").Add<Particles>();
  auto& sparks = smoke.Owner().AddChild("Sparks").Add<Particles>();
  sparks.look.loops = false;
  Play(0.5f);
  smoke.Pause();
  EXPECT_TRUE(smoke.IsPaused() && sparks.IsPaused());
  // False limits the call to this object, so the child stays paused until the plain call below.
  smoke.Play(false);
  EXPECT_TRUE(smoke.IsPlaying() && sparks.IsPaused());
  EXPECT_EQ(smoke.Starts(), 1) << "the effect must continue, not start again";
  smoke.Play();
  Play(2);
  EXPECT_FALSE(sparks.IsPlaying())
      << "sparks are created for one second and live for another, so the effect must have ended";

  // Both effects start a second time, parent and child, which gives 2 * 10 + 2 = 22. The age is
  // still 0 because no frame has run since.
  smoke.Owner().SetActive(false);
  smoke.Owner().SetActive(true);
  EXPECT_EQ(smoke.Starts() * 10 + sparks.Starts(), 22);
  EXPECT_EQ(smoke.Age(), 0);
}
