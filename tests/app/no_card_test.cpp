// Rendering without a graphics card, as on the machines that run these tests: simpler, but with everything
// that matters.
#include "engine/picture/air.h"
#include "engine/picture/camera.h"
#include "engine/picture/light.h"
#include "engine/picture/material.h"
#include "engine/picture/quality.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "engine/window/window.h"
#include "tests/support/virtual_display.h"
#include "tests/support/world_test.h"

namespace {

// Look writes one of these to the shared shader level before it draws. The skin test draws with
// both and compares the two pictures.
constexpr int kSimpleShaders = 250, kFullShaders = 300;

class NoCardTest : public WorldTest {
 protected:
  // The member initialisers have already run here, so body exists and only needs a mesh and a
  // material. The mesh must have its box before Paint is called, because Paint makes one colour
  // for each vertex.
  NoCardTest() {
    SceneObject& eye = Create("Eye");
    eye.SetPosition({0, 0, -4});
    eye.Add<Camera>();
    body.mesh = std::make_shared<Mesh>();
    body.mesh->AddBox(Vec3(0), Vec3(1.5f));
    body.SetMaterial(std::make_shared<Material>());
  }
  void Paint(Color32 color) {
    body.mesh->SetColors(std::vector(static_cast<std::size_t>(body.mesh->VertexCount()), color));
  }
  // The level must be set before the frame is played, because the picture returned is the one that
  // this frame has drawn.
  std::shared_ptr<Texture> Look(int shaders) {
    Quality::Shared().shaderLevel = shaders;
    PlayFrame();
    return window->Picture();
  }

  // Declared before the window, so that the display is there when the window opens and is still
  // there when it is destroyed.
  VirtualDisplay display;
  std::unique_ptr<Window> window = Window::Open({160, 120});
  MeshRenderer& body = Create("Body").Add<MeshRenderer>();
};

enum class Hue { Red, Green, Other };
// One channel must be more than twice the other: red 90 with green 40 is Red, but 90 with 45 is
// Other, as is black. Blue is ignored.
Hue HueOf(const std::uint8_t* pixel) {
  return pixel[0] > 2 * pixel[1] ? Hue::Red : pixel[1] > 2 * pixel[0] ? Hue::Green : Hue::Other;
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
    for (std::size_t i = 0; i < wanted->Pixels().size(); i += 4) {
      const Hue hue = HueOf(&simple->Pixels()[i]);
      ++pixels[hue], different += hue != HueOf(&wanted->Pixels()[i]);
    }
    // A skin that shows only one of its two colours fails here, because the map gives 0 for the
    // missing hue.
    EXPECT_GT(std::min(pixels[Hue::Red], pixels[Hue::Green]), 100) << skin;
    EXPECT_LT(different, 100) << skin;
  }
}

TEST_F(NoCardTest, WhatStandsStillCastsAShadowUntilItIsDestroyed) {
  auto& sun = Create("Sun").Add<Light>();
  sun.kind = Light::Kind::Sun;
  Air::Current().sun = &sun;
  const auto brightness = [&] {
    const auto picture = Look(kSimpleShaders);
    // Half of the bytes lead to the start of the middle row, and two bytes per column lead to its
    // middle. At 160 by 120 with four bytes per pixel, that is 38400 + 320: row 60, column 80.
    return picture->Pixels()[picture->Pixels().size() / 2 + 2 * static_cast<std::size_t>(picture->Width())];
  };
  const int lit = brightness();
  SceneObject& wall = Create("Wall");
  wall.SetPosition({0, 0, -8});
  auto& caster = wall.Add<MeshRenderer>();
  caster.mesh = body.mesh;
  // The wall itself isn't drawn, so a darker pixel can only come from its shadow.
  caster.castsShadows = Renderer::Shadows::Only;
  caster.still = true;
  EXPECT_LT(brightness(), lit * 0.8);
  Destroy(&wall);
  EXPECT_EQ(brightness(), lit);
}

// If its parts vanished separately, it would look like a graphics error.
TEST_F(NoCardTest, ABurningBodyDarkensEvenlyAndThenDisappears) {
  struct Seen {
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
      // A pixel counts as part of the body if its red differs from the picture without the body.
      if (light == empty->Pixels()[i]) continue;
      ++seen.pixels;
      seen.darkest = std::min(seen.darkest, light), seen.brightest = std::max(seen.brightest, light);
    }
    return seen;
  };
  const Seen whole = seenAt(0);
  int before = whole.darkest;
  for (const float burn : {-0.3f, -0.1f, 0.1f}) {
    const Seen seen = seenAt(burn);
    EXPECT_GT(seen.pixels, 0.98 * whole.pixels) << burn;
    // Even the brightest pixel must now be darker than the darkest one of the step before. If the
    // body ranged from 120 to 140, all of it must now be below 120.
    EXPECT_LT(seen.brightest, before) << burn;
    before = seen.darkest;
  }
  EXPECT_EQ(seenAt(1).pixels, 0);
}

}
