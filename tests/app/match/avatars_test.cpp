/*
 * Checks which of the two avatars in a match a game controls, and how hardware input moves that
 * avatar and its camera. The own avatar is found by the tag Player and the other one by Enemy,
 * once Enter has put both into the scene. The two input tests choose the hardware source and build
 * what they need in the scene before they call Enter. They then feed input, let Play advance the
 * time, and read the result from the transforms.
 */
#include "content/match/screen/screen.h"
#include "content/pieces.h"
#include "engine/physics/colliders.h"
#include "engine/picture/camera.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "game/account/character/player_settings_storage.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/player/body_part_manager.h"
#include "game/match/player/player_movement.h"
#include "game/match/player/player_settings.h"
#include "tests/app/match/avatar_games.h"

namespace {

using AvatarsTest = AvatarGames;

}

TEST_F(AvatarsTest, OnlyTheOwnAvatarHasCameraAndListener) {
  Enter();
  ASSERT_EQ(FindAll<kv_PlayerSettings>().size(), 2u);
  const SceneObject& own = *FindByTag("Player");
  // The two games expect different teams: Delta in Ann's, Recon in the other.
  EXPECT_EQ(own.Get<kv_PlayerSettings>()->m_Team, isAnn ? Team::Delta : Team::Recon);
  EXPECT_EQ(own.GetBelow<kv_BodyPartManager>()->HitBoxTag, "LocalPlayer");
  EXPECT_TRUE(own.Get<kv_PlayerMovement>()->Enabled());
  EXPECT_EQ(AppController::Instance()->PlayerCamera(), own.GetBelow<Camera>());
  const auto body = own.GetBelow<kv_BodyPartManager>()->Owner().GetAllBelow<Renderer>();
  // Without this check, the loop below would also pass for a body that has no renderers.
  EXPECT_FALSE(body.empty());
  for (const Renderer* part : body) EXPECT_EQ(part->castsShadows, Renderer::Shadows::Only);

  const SceneObject& other = *FindByTag("Enemy");
  EXPECT_EQ(other.GetBelow<Camera>(), nullptr);
  EXPECT_EQ(other.GetBelow<kv_BodyPartManager>()->HitBoxTag, "BodyPart");
  EXPECT_FALSE(other.Get<kv_PlayerMovement>()->Enabled());
  EXPECT_FALSE(other.Get<PlayerSettingsStorage>()->Enabled());
}

TEST_F(AvatarsTest, TheViewHardlySwaysWhileRunning) {
  CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
  SceneObject& ground = Create("Ground");
  // The box is 1 high and centred at -0.5, so its top lies at y = 0.
  ground.SetPosition({0, -0.5f, 0});
  ground.Add<BoxCollider>().size = {200, 1, 200};
  Enter();
  const SceneObject& own = *FindByTag("Player");
  const SceneObject& eyes = own.GetBelow<Camera>()->Owner();
  Input::FeedKey(Key::W, true);
  // The swing is measured only after a second of running, so the start doesn't count.
  Play(1);
  float swing = 0;
  for (int frame = 0; frame < 100; ++frame) {
    Play(0.02f);
    // In the avatar's own space, x is the sideways offset alone, so the distance that it runs
    // doesn't matter.
    swing = std::max(swing, std::abs(own.ToLocal(eyes.Position()).x));
  }
  EXPECT_GT(own.Position().z, 20);
  EXPECT_GT(swing, 0.01f);
  EXPECT_LT(swing, 0.04f);
}

TEST_F(AvatarsTest, OneMousePixelTurnsATenthOfADegree) {
  CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
  AddTouchControls(Pieces::NewScreen("UI"));
  Enter();
  const SceneObject& own = *FindByTag("Player");
  for (int frame = 0; frame < 10; ++frame) {
    // Ten frames add up to 300 pixels sideways and 100 up or down, which gives 30 and 10 degrees.
    Input::FeedMouseMovement({30, 10});
    Play(0.02f);
  }
  EXPECT_NEAR(own.EulerAngles().y, 30, 0.1f);
  EXPECT_NEAR(Angle(own.GetBelow<Camera>()->Owner().Forward(), own.Forward()), 10, 0.5f);
}
