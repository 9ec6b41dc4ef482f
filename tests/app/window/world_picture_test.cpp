// How the window shows a level, on a display without a screen.
#include <epoxy/gl.h>

#include "content/content.h"
#include "content/pieces.h"
#include "engine/level/build_level.h"
#include "engine/picture/camera.h"
#include "engine/picture/light.h"
#include "engine/picture/material.h"
#include "engine/picture/quality.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/scene/template.h"
#include "engine/ui/mask.h"
#include "engine/window/widgets/sprites.h"
#include "engine/window/window.h"
#include "game/account/catalogue/pictures.h"
#include "tests/support/virtual_display.h"
#include "tests/support/world_test.h"

namespace {

// Draws small scenes with the real window on a virtual display and checks the pixels. A test opens
// the window, builds a level or a few widgets, plays frames and reads the result with Picture. In
// the level tests, the camera converts points of the world to pixels, and the brightness of two
// places is usually compared by ratio. The tests of widgets read fixed pixels or compare whole
// pictures. The last two look at the work done per frame instead: bytes sent and pictures
// completed.
class WorldPictureTest : public WorldTest {
 protected:
  // Returns the colour at which a point of the world is seen, regardless of its brightness.
  static Vec3 HueAt(const Texture& picture, const Camera& camera, Vec3 point) {
    const Vec3 at = camera.ToScreen(point);
    // Screen positions count from the bottom, rows from the top. In a picture 360 pixels high, a
    // point at y = 100 is in row 259.
    const int x = static_cast<int>(at.x), y = picture.Height() - 1 - static_cast<int>(at.y);
    const std::uint8_t* pixel = &picture.Pixels()[(y * picture.Width() + x) * 4];
    // Only the ratio of the channels is left: (200, 100, 50) and (100, 50, 25) give the same
    // result.
    return Normalize(Vec3(pixel[0], pixel[1], pixel[2]));
  }

  // Returns how bright the picture is there, from 0 to 255.
  static int LightAt(const Texture& picture, const Camera& camera, Vec3 point) {
    const Vec3 at = camera.ToScreen(point);
    const int row = picture.Height() - 1 - static_cast<int>(at.y);
    // Reads just the red channel, so only places of similar colour can be compared.
    return picture.Pixels()[(row * picture.Width() + static_cast<int>(at.x)) * 4];
  }

  // Returns the material with the most similar colour.
  static std::string MaterialOf(Vec3 hue) {
    std::string closest;
    float least = kInfinity;
    for (const char* name : {"Level/Concrete", "Level/Planks", "Level/Steel", "Level/Rust", "Level/Sand"}) {
      const Color color = Resources::Load<Material>(name)->GetColor("_Color");
      // The material's colour is normalized like the hue, so a block in the shade still matches
      // its material.
      const float away = Distance(hue, Normalize(Vec3(color.r, color.g, color.b)));
      if (away < least) least = away, closest = name;
    }
    return closest;
  }

  // As a member, it exists before a test opens its window and is still there when that window is
  // destroyed.
  VirtualDisplay display_;
};

TEST_F(WorldPictureTest, BlocksAppearInTheirColoursWhereTheyShould) {
  RegisterContent();
  const auto window = Window::Open({640, 360});
  BuildLevel(Create("Level"), "yard");
  SceneObject& eye = Create("Eye");
  eye.tag = "MainCamera";
  eye.SetPosition({-14, 7, -17});
  eye.LookAt({0, 0, 0});
  const Camera& camera = eye.Add<Camera>();
  PlayFrame();
  PlayFrame();

  const auto picture = window->Picture();
  struct Place {
    Vec3 point;
    const char* material;
  };
  for (const Place& place : {Place{{-8.03f, 1.09f, -4}, "Level/Planks"}, Place{{4, 0, -14}, "Level/Sand"},
                             Place{{-12.5f, 0, -9}, "Level/Concrete"}}) {
    const Vec3 hue = HueAt(*picture, camera, place.point);
    EXPECT_EQ(MaterialOf(hue), place.material) << hue.r << " " << hue.g << " " << hue.b;
  }
}

TEST_F(WorldPictureTest, LampsOnlyLightTheirSideOfAWall) {
  RegisterContent();
  const auto window = Window::Open({640, 360});
  // With hardly any ambient light and no fog, nearly all brightness comes from the lamp. The wall
  // stands at x = 0, is 4 high and separates the lamp at x = -2.5 from the other half of the
  // floor.
  const std::string text = R"({
    "air": { "ambient": [0.02, 0.02, 0.02], "fog": { "density": 0 } },
    "blocks": [ { "material": "Level/Concrete", "foot": [0, -1, 0], "size": [20, 1, 20] },
                { "material": "Level/Concrete", "foot": [0, 0, 0], "size": [0.4, 4, 20] } ],
    "lamps": [ { "at": [-2.5, 2, 0], "range": 12 } ] })";
  BuildLevel(Create("Level"), ReadLevel(text, "test"), "test");
  Find<Light>()->inLightMap = true;
  SceneObject& eye = Create("Eye");
  eye.SetPosition({0, 14, 0});
  // The camera looks straight down, where the vertical can't tell which side of the picture is up.
  // A horizontal direction has to do that.
  eye.LookAt({0, 0, 0}, kForward);
  const Camera& camera = eye.Add<Camera>();
  PlayFrame();
  PlayFrame();
  const auto picture = window->Picture();
  const auto lightAt = [&](float x) { return LightAt(*picture, camera, {x, 0, 0}); };
  // Both points are equally far from the wall, one right below the lamp and one behind the wall.
  EXPECT_GT(lightAt(-2.5f), 2 * lightAt(2.5f));
  // The light must also fade on the lamp's own side: this point is 4.5 further along the floor.
  EXPECT_GT(lightAt(-2.5f), lightAt(-7));
}

// A wall on a thin floor, with a lamp right below the floor and none above.
TEST_F(WorldPictureTest, LampsDontLightTheStoreyAbove) {
  RegisterContent();
  const auto window = Window::Open({640, 360});
  // The floor reaches from 2.7 to 3, and the lamp hangs half a unit below it. The front of the
  // wall is at z = 0.8, as it is 0.4 thick around z = 1.
  const std::string text = R"({
    "air": { "ambient": [0.02, 0.02, 0.02], "fog": { "density": 0 } },
    "blocks": [ { "material": "Level/Concrete", "foot": [0, 2.7, 0], "size": [20, 0.3, 20] },
                { "material": "Level/Concrete", "foot": [0, 3, 1], "size": [20, 2, 0.4] } ],
    "lamps": [ { "at": [0, 2.2, 0], "range": 8 } ] })";
  BuildLevel(Create("Level"), ReadLevel(text, "test"), "test");
  Find<Light>()->inLightMap = true;
  SceneObject& eye = Create("Eye");
  eye.SetPosition({0, 4, -4});
  eye.LookAt({0, 3.5f, 1});
  const Camera& camera = eye.Add<Camera>();
  PlayFrame();
  PlayFrame();
  const auto picture = window->Picture();
  // Light that leaks through the floor would brighten the foot of the wall more than its upper
  // part. The foot may be a fifth brighter, and the 2 allows for rounding in such dark colours:
  // next to 20, anything below 26 passes.
  EXPECT_LT(LightAt(*picture, camera, {0, 3.05f, 0.8f}),
            1.2f * LightAt(*picture, camera, {0, 4.5f, 0.8f}) + 2);
}

TEST_F(WorldPictureTest, FiguresHaveASoftShadowOnDevicesWithoutShadows) {
  RegisterContent();
  const auto window = Window::Open({640, 360});
  // Without real shadows, the darker ground near the figure must come from the soft one.
  Quality::Shared().shadows = Quality::Shadows::Off;
  const std::string text = R"({
    "air": { "ambient": [0.4, 0.4, 0.4], "fog": { "density": 0 } },
    "blocks": [ { "material": "Level/Sand", "foot": [0, -1, 0], "size": [30, 1, 30] } ] })";
  BuildLevel(Create("Level"), ReadLevel(text, "test"), "test");
  SceneObject& figure =
      Instantiate(*Resources::Load<Template>("Prefabs/Character/Character_01/p_Character_01_Network"),
                  kUp * 0.95f, kNoTurn);
  SceneObject& eye = Create("Eye");
  eye.SetPosition({0, 3, -5});
  eye.LookAt({0, 0, 0});
  const Camera& camera = eye.Add<Camera>();
  PlayFrame();
  PlayFrame();
  const auto picture = window->Picture();
  // The first point is close to the figure's centre, the second further out on the same ground. If
  // the open ground has 100, the spot near the figure must stay below 90.
  EXPECT_LT(LightAt(*picture, camera, {0, 0, -0.3f}), 0.9f * LightAt(*picture, camera, {0, 0, -1.2f}));

  // A figure that has burnt away must lose its shadow too: the same spot must now reach more than
  // 95 percent of the open ground.
  for (auto* mesh : figure.GetAllBelow<SkinnedRenderer>()) mesh->values.SetFloat("_Burn", 1);
  PlayFrame();
  const auto burnt = window->Picture();
  EXPECT_GT(LightAt(*burnt, camera, {0, 0, -0.3f}), 0.95f * LightAt(*burnt, camera, {0, 0, -1.2f}));
}

TEST_F(WorldPictureTest, CornersAndRoomsAreDarkerThanOpenGround) {
  RegisterContent();
  const auto window = Window::Open({640, 360});
  // There are no lamps, so differences in brightness come from how much ambient light reaches a
  // place. The front of the wall is at z = 3.75, and the roof covers x from -12 to -4 at a height
  // of 3.
  const std::string text = R"({
    "air": { "ambient": [0.4, 0.4, 0.4], "fog": { "density": 0 } },
    "blocks": [ { "material": "Level/Sand", "foot": [0, -1, 0], "size": [30, 1, 30] },
                { "material": "Level/Sand", "foot": [0, 0, 4], "size": [30, 3, 0.5] },
                { "material": "Level/Sand", "foot": [-8, 3, 0], "size": [8, 0.3, 7] } ] })";
  BuildLevel(Create("Level"), ReadLevel(text, "test"), "test");
  SceneObject& eye = Create("Eye");
  eye.SetPosition({0, 4, -14});
  eye.LookAt({0, 0, 0});
  const Camera& camera = eye.Add<Camera>();
  PlayFrame();
  PlayFrame();
  const auto picture = window->Picture();
  const auto lightAt = [&](Vec3 point) { return LightAt(*picture, camera, point); };
  // This place is neither under the roof nor close to the wall. The corner below is 0.25 from the
  // wall, and the last point lies under the roof.
  const int open = lightAt({5.5f, 0, 0.5f});
  EXPECT_LT(lightAt({5.5f, 0, 3.5f}), 0.92f * open);
  EXPECT_LT(lightAt({-7.5f, 0, 0.5f}), 0.92f * open);
}

TEST_F(WorldPictureTest, AnOverlayRemovesTheColoursBehindIt) {
  const auto window = Window::Open({640, 360});
  SceneObject& screen = Pieces::NewScreen("Screen");
  const auto addRed = [&](const char* name, Anchor side) {
    Pieces::Panel(screen, name, {side, {}, {600, 400}}, {1, 0, 0});
  };
  addRed("Below", Anchor::Left);
  // The order of creation matters: the overlay changes what was added before it, while the panel
  // added afterwards keeps its colour.
  Image& overlay = Pieces::Panel(screen, "Overlay", Place(), Color::White);
  overlay.material = std::make_shared<Material>();
  addRed("Above", Anchor::Right);
  const auto colorLeft = [&](float saturation, int x) {  // returns 255 for bright red, 0 for grey
    overlay.material->SetFloat("_Saturate", saturation);
    PlayFrame();
    const auto picture = window->Picture();
    const std::uint8_t* pixel = &picture->Pixels()[(180 * picture->Width() + x) * 4];
    // Grey has equal channels, so the difference between red and green measures how much colour is
    // left.
    return pixel[0] - pixel[1];
  };
  constexpr int kBelow = 100, kAbove = 540;
  EXPECT_EQ(colorLeft(1, kBelow), 255);
  // Half the saturation leaves half of the difference, 127.5, give or take rounding.
  EXPECT_NEAR(colorLeft(0.5f, kBelow), 127, 2);
  EXPECT_EQ(colorLeft(0, kBelow), 0);
  EXPECT_EQ(colorLeft(0, kAbove), 255);
}

// For example, those of two maps. Unlike small pictures, each has its own texture.
TEST_F(WorldPictureTest, TwoLargePicturesNextToEachOtherAreBothShown) {
  const auto window = Window::Open({640, 360});
  SceneObject& screen = Pieces::NewScreen("Screen");
  const auto add = [&](const char* name, Anchor side, Color color) {
    Pieces::Panel(screen, name, {side, {}, {600, 400}}, Color::White).sprite =
        std::make_shared<Sprite>(std::make_shared<Texture>(600, 300, color));
  };
  add("First", Anchor::Left, {1, 0, 0});
  add("Second", Anchor::Right, {0, 1, 0});
  PlayFrame();
  const auto picture = window->Picture();
  const auto redAt = [&](int x) { return picture->Pixels()[(180 * picture->Width() + x) * 4]; };
  EXPECT_EQ(redAt(100), 255);
  // Green has no red in it. If the first texture were used for both panels, this would be 255 as
  // well.
  EXPECT_EQ(redAt(540), 0);
}

// For example, the gun on a page of the menu. Here, a narrow page cuts off half of it.
TEST_F(WorldPictureTest, AModelOnlyAppearsInTheVisiblePartOfItsWidget) {
  const auto window = Window::Open({640, 360});
  SceneObject& screen = Pieces::NewScreen("Screen");
  screen.AddChild("Helper");  // has no place on the screen, like a model
  SceneObject& page = screen.AddChild("Page");
  SceneObject& area = page.AddChild("Area");
  PlaceOf(page) = {Anchor::Left, {}, {250, 500}};
  page.Add<Mask>();
  // Twice as wide as the page and aligned to the same side, so the page's mask cuts off the right
  // half.
  PlaceOf(area) = {Anchor::Left, {}, {500, 500}};
  const auto shown = [&] {
    PlayFrame();
    return window->Picture();
  };
  // Taken before the model exists, so that each pixel that differs later belongs to the model.
  const auto empty = shown();
  area.AddChild("Model").Add<MeshRenderer>().mesh = Mesh::UnitBox();
  const auto picture = shown();
  const Rect inside = ScreenRectOf(area).Intersection(ScreenRectOf(page));
  std::map<bool, int> changed;  // pixels, by whether they are inside
  for (int i = 0; i < 640 * 360; ++i) {
    const auto red = static_cast<std::size_t>(i) * 4;
    // Pixels are numbered from the top left, but rectangles count from the bottom: number 0 is the
    // point (0, 359).
    if (picture->Pixels()[red] != empty->Pixels()[red]) ++changed[inside.Contains({i % 640, 359 - i / 640})];
  }
  EXPECT_GT(changed[true], 1000);
  // Looking up a missing key creates a zero, so this also works if no pixel outside has changed.
  EXPECT_EQ(changed[false], 0);
}

// Many graphics cards lose their memory then.
TEST_F(WorldPictureTest, TextsAreIntactAfterTheComputerHasSlept) {
  const auto window = Window::Open({640, 360});
  Pieces::TextButton(Pieces::NewScreen("Screen"), "Play", {Anchor::Center, {}, {600, 200}}, "Play");
  const auto shown = [&] {
    PlayFrame();
    return window->Picture()->Pixels();
  };
  const auto intact = shown();
  // One colour for each pixel of a whole layer, which replaces everything the atlas holds there.
  const std::vector<std::uint32_t> noise(std::size_t{Atlas::kSide} * Atlas::kSide, 0xFF00FFFF);
  glActiveTexture(GL_TEXTURE0);  // the atlas is still bound there
  glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, 0, Atlas::kSide, Atlas::kSide, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                  noise.data());
  // Proves that the damage can be seen. Otherwise, the last comparison would succeed even if
  // nothing were repaired.
  EXPECT_NE(shown(), intact);
  // The clock's jump stands for the sleep. The frame before it still showed the damage, so the
  // jump is what brings the texts back.
  clock.SetUtc(clock.Utc() + TimeSpan::FromHours(8));
  EXPECT_EQ(shown(), intact);
}

TEST_F(WorldPictureTest, OnlyAMeshThatGrowsIsCopiedAgain) {
  const auto window = Window::Open({160, 90});
  Create("Eye").Add<Camera>();
  auto &crowd = Create("Crowd").Add<MeshRenderer>(), &wounded = Create("Wounded").Add<MeshRenderer>();
  crowd.mesh = std::make_shared<Mesh>(), wounded.mesh = std::make_shared<Mesh>();
  wounded.mesh->AddBox(Vec3(0), Vec3(1));
  // The crowd is large on purpose. Even at 8 corners of 12 bytes per box, copying it again would
  // send 192,000 bytes, far above the limit of 20,000.
  for (int i = 0; i < 2000; ++i) crowd.mesh->AddBox(Vec3(0), Vec3(0.1f));
  // Both meshes are sent for the first time here, before anything is counted.
  PlayFrame();
  static std::ptrdiff_t sent;
  // The function is called through a global pointer, which can be exchanged. Its replacement must
  // be a lambda without captures, so what it uses has to be static.
  static const auto send = epoxy_glBufferSubData;
  epoxy_glBufferSubData = [](GLenum target, GLintptr at, GLsizeiptr size, const void* bytes) {
    sent += size;
    send(target, at, size, bytes);
  };
  const auto bytesOfFrame = [&] {
    sent = 0;
    PlayFrame();
    return sent;
  };
  // What a frame sends when no mesh has changed, as the basis for the comparison.
  const std::ptrdiff_t usual = bytesOfFrame();
  for (int wound = 0; wound < 5; ++wound) {
    wounded.mesh->AddBox(Vec3(0), Vec3(1));
    EXPECT_LT(bytesOfFrame(), usual + 20'000);
  }
  // The pointer belongs to the whole process, so later tests would otherwise go on counting.
  epoxy_glBufferSubData = send;
}

TEST_F(WorldPictureTest, MorePicturesAreDrawnDuringLongFrames) {
  RegisterContent();
  const auto window = Window::Open({160, 90});
  Atlas atlas;
  Sprites sprites(atlas);
  const Json all = DrawnPictures();
  const auto comeIn = [&](float frameTime) {
    Frame::Run(frameTime);
    sprites.BeginFrame();
    int come = 0;
    for (const auto& [path, look] : all.items()) {
      // A picture that still comes isn't ready yet, so this counts the finished ones. Asking for a
      // picture is also what requests it.
      if (look.contains("outline")) come += !sprites.Find(*Resources::Load<Sprite>(path)).comes;
    }
    return come;
  };
  // The counts include the pictures of earlier frames: 2 and then 4 means two new ones per frame.
  // A frame of 0.2 seconds must bring many more.
  EXPECT_EQ(comeIn(0), 2);
  EXPECT_EQ(comeIn(0), 4);
  EXPECT_GT(comeIn(0.2f), 20);
}

}
