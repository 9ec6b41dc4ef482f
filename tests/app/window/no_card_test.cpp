// Rendering without a graphics card, as on the machines that run these tests: simpler, but with everything
// that matters.
#include "content/content.h"
#include "content/pieces.h"
#include "engine/level/build_level.h"
#include "engine/picture/air.h"
#include "engine/picture/camera.h"
#include "engine/picture/light.h"
#include "engine/picture/material.h"
#include "engine/picture/post_effects.h"
#include "engine/picture/quality.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/time/time.h"
#include "engine/window/gpu/gpu.h"
#include "engine/window/window.h"
#include "tests/support/virtual_display.h"
#include "tests/support/world_test.h"

namespace {

// The levels that Look sets. The simple shaders are for drawing without a graphics card, and are
// compared with the full ones.
constexpr int kSimpleShaders = 250, kFullShaders = 300;

class NoCardTest : public WorldTest {
 protected:
  // The members are already initialised here, so the window is open and the body exists. The eye
  // is placed 4 m in front of the body, which stays at the origin.
  NoCardTest() {
    SceneObject& eye = Create("Eye");
    eye.SetPosition({0, 0, -4});
    eye.Add<Camera>();
    body.mesh = std::make_shared<Mesh>();
    body.mesh->AddBox(Vec3(0), Vec3(1.5f));
    body.SetMaterial(std::make_shared<Material>());
  }
  void Paint(Color32 color) {
    // A mesh needs one colour for each vertex, so the list is as long as the mesh has vertices.
    body.mesh->SetColors(std::vector(static_cast<std::size_t>(body.mesh->VertexCount()), color));
  }
  // Replaces the body by a level.
  void Enter(const std::string& level) {
    RegisterContent();
    // Stops everything that moves with time. Pictures taken one after another then differ only by
    // what a test changes.
    Time::SetScale(0);
    Quality::Shared().shadows = Quality::Shadows::Off;
    BuildLevel(Create("Level"), ReadLevel(level, "test"), "test");
    for (Light* light : FindAll<Light>()) light->inLightMap = light->kind == Light::Kind::Point;
    // It is only switched off, because the fixture keeps a reference to it.
    body.SetEnabled(false);
  }
  // Shows a floor, a roof, a lamp and a character, in fog.
  void EnterRoom() {
    // The concrete starts at -1 and is 1 m high, so the ground is at height 0. The character's
    // origin is 0.95 m above its feet, which puts them on the ground.
    Enter(R"({
      "air": { "ambient": [0.3, 0.3, 0.35], "fog": { "colour": [0.5, 0.6, 0.8], "density": 0.2 },
               "sun": { "turn": [40, 30, 0], "colour": [1, 0.9, 0.7], "intensity": 0.8 } },
      "blocks": [ { "material": "Level/Concrete", "foot": [0, -1, 0], "size": [12, 1, 12] },
                  { "material": "Level/Planks", "foot": [-2.6, 2.3, 0], "size": [3, 0.2, 4] } ],
      "lamps": [ { "at": [1.6, 1, 0.5], "colour": [1, 0.5, 0.2], "range": 5 } ] })");
    const auto character = Resources::Load<Template>("Prefabs/Character/Character_01/p_Character_01_Network");
    figure = &Instantiate(*character, {0, 0.95f, 0}, kNoTurn);
    SceneObject& eye = *FindByName("Eye");
    eye.SetPosition({0, 1.8f, -3.5f});
    eye.LookAt({0, 0.9f, 0});
    PlayFrame();
  }
  // The level stays set after the call. A frame has to be played before the picture is taken, or
  // it would show the previous settings.
  std::shared_ptr<Texture> Look(int shaders) {
    Quality::Shared().shaderLevel = shaders;
    PlayFrame();
    return window->Picture();
  }

  VirtualDisplay display;
  std::unique_ptr<Window> window = Window::Open({160, 120});
  MeshRenderer& body = Create("Body").Add<MeshRenderer>();
  Ref<SceneObject> figure;  // after EnterRoom()
};

enum class Hue { Red, Green, Other };
// One part must be more than twice the other: (200, 50) is red, (120, 100) is neither. Black is
// neither too, as 0 isn't more than 0.
Hue HueOf(const std::uint8_t* pixel) {
  return pixel[0] > 2 * pixel[1] ? Hue::Red : pixel[1] > 2 * pixel[0] ? Hue::Green : Hue::Other;
}

// Compares the mean colours of small squares, and returns the largest difference, of 255. Less than kAlike:
// only edges differ.
constexpr float kAlike = 15;
// Both pictures need the same size, with sides that are multiples of 10, as the window's 160 and
// 120 are. Otherwise, the last squares would reach beyond the edge.
float Difference(const Texture& one, const Texture& other) {
  constexpr int kSide = 10;
  float largest = 0;
  for (int y = 0; y < one.Height(); y += kSide) {
    for (int x = 0; x < one.Width(); x += kSide) {
      Vec3 sum{0};
      for (int i = 0; i < kSide * kSide; ++i) {
        // Counts through the square row by row: i = 37 is 3 rows down and 7 pixels to the right.
        // Each pixel has four bytes, of which the fourth is left out below.
        const int red = ((y + i / kSide) * one.Width() + x + i % kSide) * 4;
        for (int part = 0; part < 3; ++part)
          sum[part] += static_cast<float>(one.Pixels()[red + part] - other.Pixels()[red + part]);
      }
      // Differences are added with their signs, so that a slightly shifted edge nearly cancels
      // out. A square whose three colours are all off by 8 gives 13.9, which is still alike; by
      // 10, it gives 17.3.
      largest = std::max(largest, Length(sum) / (kSide * kSide));
    }
  }
  return largest;
}

// Each way of drawing has its own shader for the light of surfaces. If only one of them is changed, players
// with and without a graphics card see different worlds.
TEST_F(NoCardTest, SunLampsRoomsAndFogLookTheSameAsWithACard) {
  EnterRoom();
  EXPECT_LT(Difference(*Look(kFullShaders), *Look(kSimpleShaders)), kAlike);
}

TEST_F(NoCardTest, LampsLightTheHighestCeilingAsWithACard) {
  Enter(R"({
    "blocks": [ { "material": "Level/Concrete", "foot": [0, 8, 0], "size": [20, 0.3, 20] } ],
    "lamps": [ { "at": [0, 6.5, 0], "colour": [1, 0.3, 0.1], "range": 6 } ] })");
  SceneObject& eye = *FindByName("Eye");
  // The eye looks up at the ceiling, which is 1.5 m above the lamp and well within its range of 6
  // m.
  eye.SetPosition({0, 4, -3});
  eye.LookAt({0, 8, 0});
  EXPECT_LT(Difference(*Look(kFullShaders), *Look(kSimpleShaders)), kAlike);
}

TEST_F(NoCardTest, TheWorldLooksTheSameAtALowerResolutionAndThroughEffects) {
  EnterRoom();
  const auto wanted = Look(kSimpleShaders);
  const auto expectSame = [&](const char* how) {
    EXPECT_LT(Difference(*wanted, *Look(kSimpleShaders)), kAlike) << how;
  };
  // Half the window's size in both directions. The result is still compared with a picture at full
  // size.
  Quality::Shared().SetResolution(80, 60);
  expectSame("smaller than the window");
  Create("Effects").Add<PostEffects>();  // these don't change the colours
  expectSame("smaller, with effects");
  // Goes back to the window's own resolution while the effects stay, so each of the two is also
  // tested alone.
  Quality::Shared().FollowScreen();
  expectSame("with effects");
}

// Most players have a graphics card, but no test would run the code for it without this.
TEST_F(NoCardTest, AGraphicsCardDrawsTheSamePicture) {
  EnterRoom();
  SceneObject& screen = Pieces::NewScreen("Screen");
  Pieces::TextButton(screen, "Play", {Anchor::BottomRight, {}, {900, 300}}, "Play");
  // A model shown within the user interface. With it and the button, the picture covers more than
  // the world.
  SceneObject& preview = screen.AddChild("Preview");
  PlaceOf(preview) = {Anchor::TopRight, {}, {500, 500}};
  preview.AddChild("Model").Add<MeshRenderer>().mesh = Mesh::UnitBox();
  const auto wanted = Look(kFullShaders);
  // The old window must be gone and the card pretended before the new one opens, so that it uses
  // the card from the start. The scene stays, and has to be drawn by a window that has never seen
  // it.
  window.reset();
  Gpu::PretendCard();
  window = Window::Open({160, 120});
  EXPECT_LT(Difference(*wanted, *Look(kFullShaders)), kAlike);
}

TEST_F(NoCardTest, ABoughtSkinKeepsItsPattern) {
  Paint({90, 90, 90, 128});
  body.SharedMaterial()->SetColor("_SkinColor", {1, 0, 0});
  body.SharedMaterial()->SetColor("_SkinColor2", {0, 1, 0});
  for (int skin = 1; skin <= 7; ++skin) {
    body.SharedMaterial()->SetFloat("_Skin", static_cast<float>(skin));
    const auto wanted = Look(kFullShaders), simple = Look(kSimpleShaders);
    std::map<Hue, int> pixels;
    int different = 0;
    // Compares hues instead of exact colours, because the light may differ a little between the
    // shaders. The pattern may not.
    for (std::size_t i = 0; i < wanted->Pixels().size(); i += 4) {
      const Hue hue = HueOf(&simple->Pixels()[i]);
      ++pixels[hue], different += hue != HueOf(&wanted->Pixels()[i]);
    }
    // A skin in a single colour would fail here, even if both shaders agreed on it.
    EXPECT_GT(std::min(pixels[Hue::Red], pixels[Hue::Green]), 100) << skin;
    EXPECT_LT(different, 100) << skin;
  }
}

TEST_F(NoCardTest, WhatStandsStillCastsAShadowUntilItIsDestroyed) {
  auto& sun = Create("Sun").Add<Light>();
  sun.kind = Light::Kind::Sun;
  sun.Owner().SetLocalEulerAngles({30, 0, 0});
  Air::Current().sun = &sun;
  const auto brightness = [&] {
    const auto picture = Look(kSimpleShaders);
    // The red part of the pixel in the middle. Half of the 76800 bytes leads to the start of row
    // 60, and 2 * 160 bytes more are 80 pixels to the right.
    return picture->Pixels()[picture->Pixels().size() / 2 + 2 * static_cast<std::size_t>(picture->Width())];
  };
  const auto addWall = [&](Vec3 place) -> SceneObject& {
    SceneObject& wall = Create("Wall");
    wall.SetPosition(place);
    auto& caster = wall.Add<MeshRenderer>();
    caster.mesh = body.mesh;
    // The wall itself is invisible, so only its shadow can darken the measured pixel.
    caster.castsShadows = Renderer::Shadows::Only;
    caster.still = true;
    return wall;
  };
  const Vec3 towardsSun = -sun.Owner().Forward();
  const int lit = brightness();
  // On the line from the body to the sun, so its shadow falls on the body.
  SceneObject& wall = addWall(towardsSun * 8.0f);
  EXPECT_LT(brightness(), lit * 0.8);
  Destroy(&wall);
  // No frame lies between the end of one wall and the start of the next, so the number of still
  // objects looks unchanged. The old shadow must vanish nevertheless.
  SceneObject& another = addWall({9, 0, 0});  // in the same frame
  EXPECT_EQ(brightness(), lit);
  // Even an object marked as still can be moved, and its shadow has to follow.
  another.SetPosition(towardsSun * 6.0f);
  EXPECT_LT(brightness(), lit * 0.8);
  addWall(another.Position());  // one of several posters in a frame, for example
  EXPECT_LT(brightness(), lit * 0.8);
  sun.Owner().SetLocalEulerAngles({30, 60, 0});
  const int turned = brightness();
  Look(kFullShaders);  // draws the shadows in another way
  // The last wall stands at the same place, so the shadows must stay as they were.
  Destroy(&another);
  EXPECT_EQ(brightness(), turned);
}

TEST_F(NoCardTest, TheSoftShadowBelowACharacterIsFaintNextToRealShadowsAndFainterInThem) {
  EnterRoom();
  const Camera& camera = *FindByName("Eye")->Get<Camera>();
  // How much darker a character makes the ground between its feet.
  const auto depthAt = [&](Vec3 place) {
    const auto lightWithFigureAt = [&](Vec3 feet) {
      figure->SetPosition(feet + kUp * 0.95f);
      PlayFrame();
      const auto picture = Look(kSimpleShaders);
      // A point slightly nearer to the eye than the middle of the feet.
      const Vec3 at = camera.ToScreen(place - kForward * 0.15f);
      const int row = picture->Height() - 1 - static_cast<int>(at.y);
      return static_cast<float>(picture->Pixels()[(row * picture->Width() + static_cast<int>(at.x)) * 4]);
    };
    // Behind the eye, which is at -3.5, so the figure is out of the picture. If the ground has 200
    // here and 150 with the figure, the depth is 1 - 150 / 200 = 0.25.
    const float alone = lightWithFigureAt(-kForward * 5.5f);
    return 1 - lightWithFigureAt(place) / alone;
  };
  const Vec3 sunny{0.8f, 0, 0}, behindRoof{-1.2f, 0, 2};
  // Enter has switched real shadows off, so this is the soft shadow on its own.
  const float withoutOthers = depthAt(sunny);
  Quality::Shared().shadows = Quality::Shadows::HardOnly;
  const float inSun = depthAt(sunny), inShade = depthAt(behindRoof);
  EXPECT_GT(withoutOthers, 1.3f * inSun);
  EXPECT_GT(inSun, 1.3f * inShade);
  // Fainter doesn't mean gone: even in the shade, it must darken the ground by more than 3%.
  EXPECT_GT(inShade, 0.03f);
}

// If its parts vanished separately, it would look like a graphics error.
TEST_F(NoCardTest, ABurningBodyDarkensEvenlyAndThenDisappears) {
  struct Seen {
    // The limits start at the wrong ends, so the first pixel replaces both.
    int pixels = 0, darkest = 255, brightest = 0;
  };
  Time::SetScale(0);  // otherwise, the clouds would move
  body.SetEnabled(false);
  const auto empty = Look(kSimpleShaders);
  body.SetEnabled(true);
  const auto seenAt = [&](float burn) {
    body.values.SetFloat("_Burn", burn);
    const auto picture = Look(kSimpleShaders);
    Seen seen;
    for (std::size_t i = 0; i < picture->Pixels().size(); i += 4) {
      const int light = picture->Pixels()[i];
      // A pixel that looks like the empty picture doesn't belong to the body.
      if (light == empty->Pixels()[i]) continue;
      ++seen.pixels;
      seen.darkest = std::min(seen.darkest, light), seen.brightest = std::max(seen.brightest, light);
    }
    return seen;
  };
  const Seen whole = seenAt(0);
  int before = whole.darkest;
  // 0 stands for the whole body, although it lies between values at which it burns.
  for (const float burn : {-0.3f, -0.1f, 0.1f}) {
    const Seen seen = seenAt(burn);
    EXPECT_GT(seen.pixels, 0.98 * whole.pixels) << burn;
    // Even the brightest pixel must be darker than the darkest one of the step before. If that
    // step ranged from 120 to 140, all of this one must be below 120, so no part lags behind.
    EXPECT_LT(seen.brightest, before) << burn;
    before = seen.darkest;
  }
  EXPECT_EQ(seenAt(1).pixels, 0);
}

}
