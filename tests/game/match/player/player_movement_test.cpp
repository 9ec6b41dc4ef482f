/*
 * Checks running, jumping, crouching, falling and sprinting by pressing keys, playing frames and
 * comparing places, speeds and states. Tests of AtEachRate repeat at four frame rates, as the
 * results must not depend on how often the game is drawn. Most tests first play half a second, so
 * that the player has settled on the ground.
 */
#include "engine/ui/image.h"
#include "game/match/hud/hud.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/widgets/gameplay_timer.h"
#include "tests/game/match/player/movement_test.h"

namespace {

class AtEachRate : public MovementTest, public testing::WithParamInterface<int> {
 protected:
  // Replaces the default rate before any frame is played.
  AtEachRate() { rate = GetParam(); }
};
INSTANTIATE_TEST_SUITE_P(MovementTest, AtEachRate, testing::Values(20, 30, 60, 144));

}

TEST_P(AtEachRate, RunsEquallyFastStraightAndDiagonally) {
  AddPlayer();
  PlaySeconds(0.5f);
  for (const bool diagonal : {false, true}) {
    Input::FeedKey(Key::W, true);
    // The second round adds D to W. Adding up both directions would give about 14 m in a second
    // instead of 10.
    Input::FeedKey(Key::D, diagonal);
    // Leaves out the time in which the player speeds up.
    PlaySeconds(0.2f);
    const Vec3 start = Place();
    PlaySeconds(1);
    EXPECT_NEAR(Distance(Place(), start), 10, 0.1f);
  }
  EXPECT_TRUE(player->run);
  EXPECT_FALSE(player->sprint);
}

TEST_P(AtEachRate, JumpHeightsDontDependOnTheFrameRate) {
  AddPlayer();
  PlaySeconds(0.5f);
  Tap(Key::Space);
  EXPECT_NEAR(HighestJump(), 1.53f, 0.02f);

  PlaySeconds(0.5f);
  Tap(Key::Space);
  PlaySeconds(0.3f);
  Tap(Key::Space);
  EXPECT_EQ(player->m_PlayerState, PlayerState::SuperJump);
  // The tolerance is wider than above because the moment of the second press is rounded to whole
  // frames.
  EXPECT_NEAR(HighestJump(), 6.2f, 0.15f);
}

TEST_P(AtEachRate, TheSecondJumpWorksOnceAndAfterAMoment) {
  AddPlayer();
  PlaySeconds(0.5f);
  Tap(Key::Space);
  PlaySeconds(0.1f);
  // Too early: the press is ignored, but doesn't use up the second jump, which works 0.2 s later.
  Tap(Key::Space);
  EXPECT_EQ(player->m_PlayerState, PlayerState::Jump);
  PlaySeconds(0.2f);
  Tap(Key::Space);
  EXPECT_EQ(player->m_PlayerState, PlayerState::SuperJump);
  const float rising = player->Get<CharacterMover>()->Velocity().y;
  PlayFrames(2);
  // Without another boost the player just rises more slowly than before.
  Tap(Key::Space);
  EXPECT_LT(player->Get<CharacterMover>()->Velocity().y, rising);
}

TEST_P(AtEachRate, TheNextJumpNeedsAFrameOnTheGround) {
  AddPlayer();
  PlaySeconds(0.5f);
  for (const int framesOnGround : {0, 1}) {
    Tap(Key::Space);
    // Waits until the player has left the ground, since the loop below would otherwise end at
    // once.
    PlayFrames(2);
    while (!player->grounded) PlayFrames(1);
    PlayFrames(framesOnGround);
    Tap(Key::Space);
    // Pressed right on landing, the key does nothing and the player stays on the ground; a frame
    // later it starts a jump.
    EXPECT_EQ(player->grounded, framesOnGround == 0);
    PlaySeconds(2);
  }
}

TEST_F(MovementTest, JumpingWhileCrouchingLandsCrouching) {
  AddPlayer();
  PlaySeconds(0.5f);
  Tap(Key::C);
  PlaySeconds(1);
  EXPECT_NEAR(player->cameraHolder->LocalPosition().y, player->crouchHeight, 0.02f);
  const auto height = [&] { return player->Get<CharacterMover>()->height; };
  Tap(Key::Space);
  EXPECT_EQ(player->m_PlayerState, PlayerState::Jump);
  // In the air the body keeps its crouching height of 1.4, and a second after the jump it is back
  // at 1.8.
  PlaySeconds(0.4f);
  EXPECT_EQ(height(), 1.4f);
  PlaySeconds(0.6f);
  EXPECT_EQ(height(), 1.8f);
}

TEST_F(MovementTest, CrouchingSpeedDoesntDependOnTheFrameRate) {
  AddPlayer();
  std::vector<float> eyes;
  for (const int frames : {30, 60, 180}) {
    rate = frames;
    // Gives the eyes time to return to standing height after the previous round.
    PlaySeconds(2);
    Tap(Key::C);
    PlaySeconds(0.2f);
    eyes.push_back(player->cameraHolder->LocalPosition().y);
    Tap(Key::C);
  }
  EXPECT_NEAR(eyes[0], eyes[1], 0.03f);
  EXPECT_NEAR(eyes[0], eyes[2], 0.03f);
  // Equal heights alone would also pass if the eyes never moved, so they must be more than halfway
  // down.
  EXPECT_LT(eyes[0], (player->normalHeight + player->crouchHeight) / 2);
}

TEST_F(MovementTest, PlayersDontStandUpIntoTheCeiling) {
  AddPlayer();
  PlaySeconds(0.5f);
  Tap(Key::C);
  PlaySeconds(0.5f);
  // The standing player is 1.8 m tall and would just fit, but needs more room above than these
  // 0.15 m.
  BoxCollider& roof = AddBlock({0, 2.45f, 0}, {100, 1, 100});  // its lower side is 1.95 m above the ground
  Tap(Key::C);
  EXPECT_EQ(player->m_PlayerState, PlayerState::Crouch);
  Input::FeedKey(Key::W, true);
  PlaySeconds(0.5f);
  EXPECT_EQ(player->m_PlayerState, PlayerState::Crouch);
  Input::FeedKey(Key::W, false);
  Tap(Key::Space);
  PlaySeconds(1);
  EXPECT_EQ(player->m_PlayerState, PlayerState::Crouch);
  Input::FeedKey(Key::W, true);
  // The lower side is now at 2.1 m, and with W held the player stands up within one frame.
  roof.Owner().SetPosition({0, 2.6f, 0});
  PlayFrames(1);
  EXPECT_EQ(player->m_PlayerState, PlayerState::Stand);
}

TEST_F(MovementTest, FallsHurtFromTenMetres) {
  struct Case {
    float height;
    int landings, falls;
  };
  for (const Case& fall : {Case{5, 1, 0}, {10.5f, 0, 1}}) {
    // Both counters belong to the fixture, so they are reset for each case.
    landings = 0;
    falls.clear();
    AddPlayer({0, 0.9f + fall.height, 0});
    PlaySeconds(3);
    EXPECT_EQ(landings, fall.landings) << fall.height;
    ASSERT_EQ(static_cast<int>(falls.size()), fall.falls) << fall.height;
    // 10.5 m times 2.3 for each metre.
    for (const float amount : falls) EXPECT_NEAR(amount, 24.15f, 0.1f);
    // The old avatar must not stay behind and add its own landings or falls to the next case.
    DestroyNow(&player->Owner());
  }
  // The ground ends at 1000 m. A player who drops out of the world gets a negative amount,
  // whatever the depth.
  AddPlayer({5000, 0, 0});  // next to the ground, so the player falls
  PlaySeconds(4);
  ASSERT_FALSE(falls.empty());
  EXPECT_NEAR(falls.back(), -2.3f, 0.01f);
}

TEST_F(MovementTest, SprintingGoesStraightAhead) {
  AddPlayer();
  PlaySeconds(0.5f);
  Input::FeedKey(Key::A, true);
  Input::FeedKey(Key::LeftShift, true);
  PlaySeconds(0.3f);
  const Vec3 start = Place();
  PlaySeconds(1);
  // Sprinting leads along the z axis although A is held, and W isn't needed.
  EXPECT_NEAR(Place().z - start.z, 14, 0.1f);
  EXPECT_NEAR(Place().x, start.x, 0.01f);
  EXPECT_TRUE(player->sprint);
}

TEST_F(MovementTest, SprintingUsesEnergyThatRestingRestores) {
  SceneObject& root = Create("GameManager");
  root.Add<kv_GameManager>();
  auto& menu = root.Add<kv_RoomMenu>();
  // Movement just needs the menu to reach the display, so the menu itself doesn't run.
  menu.SetEnabled(false);
  SceneObject& page = Create("HUD");
  page.SetActive(false);
  auto& hud = page.Add<GamePlayHUDController>();
  menu.GamePlayHUD = &hud;
  // Either timer lasts 2 s. Its object is inactive while the image and the time are set.
  for (auto* timer : {&hud.EnergyTimer, &hud.EnergyCooldownTimer}) {
    SceneObject& object = Create("Timer");
    object.SetActive(false);
    *timer = &object.Add<GameplayTimer>();
    (*timer)->progressImage = &object.Add<Image>();
    (*timer)->InitialValue = 2;
  }
  AddPlayer();
  PlaySeconds(0.5f);
  const auto speed = [&] { return RoundToInt(player->velMagnitude); };

  Input::FeedKey(Key::LeftShift, true);
  // Within the 2 s of energy the speed is 14. Half a second later it is used up, and the speed of
  // 7 is even below the 10 of normal running.
  PlaySeconds(1.8f);
  EXPECT_EQ(speed(), 14);
  PlaySeconds(0.5f);
  EXPECT_EQ(speed(), 7);
  Input::FeedKey(Key::LeftShift, false);
  PlaySeconds(1);  // half of the energy returns in this time
  Input::FeedKey(Key::LeftShift, true);
  // The half that returned is enough for 1 s: 0.8 s still works, 1.3 s doesn't.
  PlaySeconds(0.8f);
  EXPECT_EQ(speed(), 14);
  PlaySeconds(0.5f);
  EXPECT_EQ(speed(), 7);

  Input::FeedKey(Key::LeftShift, false);
  PlaySeconds(2);
  Input::FeedKey(Key::LeftShift, true);
  PlaySeconds(0.5f);
  EXPECT_TRUE(hud.EnergyTimer->Activated());
  Input::HoldPointer(false);  // a message over the match, during which the display stays visible
  PlaySeconds(0.1f);
  EXPECT_FALSE(hud.EnergyTimer->Activated());
}

TEST_F(MovementTest, APlatformCarriesThePlayer) {
  AddPlayer();
  PlaySeconds(0.5f);
  player->isMovePlatform(true, {2, 0.5f, 0}, true);
  const Vec3 start = Place();
  PlaySeconds(1);
  EXPECT_NEAR(Place().x - start.x, 2, 0.05f);
  // The speed counts the player's own steps and not the motion of the platform.
  EXPECT_EQ(player->velMagnitude, 0);
  Input::FeedKey(Key::W, true);
  PlaySeconds(0.2f);
  EXPECT_NEAR(player->velMagnitude, 10, 0.05f);
  Input::FeedKey(Key::W, false);
  PlaySeconds(0.2f);
  Tap(Key::Space);
  // Elsewhere 0.3 s are enough for a second jump, so this press isn't refused for being early.
  PlaySeconds(0.4f);
  Tap(Key::Space);
  EXPECT_EQ(player->m_PlayerState, PlayerState::Jump);  // players can't jump a second time there
}

TEST_F(MovementTest, OtherPlayersAvatarsDontMove) {
  auto& other = AddPlayer();
  // Set after AddPlayer has already activated the avatar, so the component has to switch itself
  // off while playing.
  other.IsAI = true;
  Input::FeedKey(Key::W, true);
  PlaySeconds(0.5f);
  EXPECT_FALSE(other.Enabled());
  EXPECT_EQ(Place(), Vec3(0, 0.9f, 0));
}
