// What players see after their death.
#include "engine/base/text.h"
#include "engine/physics/casts.h"
#include "engine/physics/rigid_body.h"
#include "engine/picture/camera.h"
#include "engine/sound/sound.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/match/damage_info.h"
#include "game/match/player/kill_cam.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_movement.h"
#include "game/match/player/ragdoll.h"
#include "game/match/player/spectator.h"
#include "game/match/rules/afk_detect.h"
#include "game/match/rules/live_score.h"
#include "game/match/rules/round_time.h"
#include "game/menu/results/match_results.h"
#include "game/menu/results/reward_strips.h"
#include "game/menu/results/scoreboard.h"
#include "game/widgets/gameplay_timer.h"
#include "tests/app/match/match_games.h"
#include "tests/support/blocks.h"

namespace {

// Kills players in a running match and checks what the dead player's game shows: the card with the
// killer, the camera's way and the return to the arena's camera. Mostly Ann strikes and Bob
// checks, or a player dies by Fall. Both games run the same body, so time must pass outside the
// branches for one of them. Many checks depend on the time since the death, as the camera first
// leaves the body, then stays with the killer and finally gives way to the room's camera.
class DeathTest : public MatchGames {
 protected:
  // Kills the other player.
  static void Strike() { Strike(*FindByTag("Enemy")); }
  // Works on the victim's avatar in the striker's own game, so the victim's game learns of the hit
  // only after some time has passed. The default name is read anew at each call.
  static void Strike(SceneObject& victim, const std::string& from = Rooms::LocalPlayer()->nickname) {
    kv_OnDamageInfo hit;
    hit.mFrom = from;
    hit.mDamage = 500;
    victim.Get<kv_PlayerDamageManager>()->GetDamage(hit);
  }
  static void Fall() { Manager().OurPlayer->Get<kv_PlayerDamageManager>()->Suicide(); }
  static const SpectatorController& Screen() { return *Menu()->Spectator; }
  static const SpectatorView& View() { return Screen().View(); }
  static bool IsShown() { return View().Panels->Owner().Active(); }
  // The main camera changes during a test, from the player's to the one that follows the killer
  // and then to the room's. This is the place of whichever is in use.
  static Vec3 Eye() { return Camera::Main()->Owner().Position(); }

  // The fatal hit arrives when Bob's match has already ended.
  void DieAfterTheEnd(GameMode mode, const std::string& killer) {
    Enter(mode);
    Deploy();
    // Only Bob's round ends. Ann's game goes on, so her hit is still sent.
    if (isBob) Menu()->RoundTime()->FinishRoundNow();
    Play(0.1f);
    if (isAnn) Strike(*FindByTag("Enemy"), killer);
    Play(0.1f);
    // Ann may leave here because no more time passes below, so the two games can't get out of
    // step.
    if (!isBob) return;
    EXPECT_FALSE(kv_GameManager::isAlive || IsShown() || Find<kv_KillCam>());
    EXPECT_EQ(Camera::Main(), Manager().m_RoomCamera.Get());
  }
};

TEST_F(DeathTest, TheKillerIsShownUntilTheRespawn) {
  Enter(GameMode::FFA);
  Deploy();
  const Vec3 eyes = Eye();
  if (isAnn) Strike();
  Play(0.06f);
  EXPECT_EQ(IsShown(), isBob);
  if (isBob) {
    // The camera starts close to the dead player's eyes instead of jumping to the killer.
    EXPECT_LT(Distance(Eye(), eyes), 1);
    EXPECT_EQ(View().KillerName->text, "Ann");
    EXPECT_TRUE(View().playerGO->Active());
    EXPECT_FALSE(View().suicideGO->Active() || View().bottomMenuButtons->Active());
  }
  const auto& plate = With<CanvasGroup>(View().Panels->Owner());
  Menu()->ResultsPanel->ShowPopupResults();
  Play(0.1f);
  // isAnn stands for an opacity of 1 in her game and 0 in Bob's. Ann has no card to hide, so hers
  // keeps its full opacity.
  EXPECT_EQ(plate.opacity, isAnn) << "the card must be hidden while the table of players covers it";
  Menu()->ResultsPanel->HidePopupResults();
  Play(2.4f);
  EXPECT_EQ(plate.opacity, 1);
  if (isBob) {
    // About 2.6 seconds have passed since the hit.
    EXPECT_EQ(Screen().timer->currentValueText->text, "02");
    const SceneObject& killer = *FindByTag("Enemy");
    EXPECT_LT(Distance(Eye(), killer.Position()), 3.6f);
    EXPECT_GT(glm::dot(Camera::Main()->Owner().Forward(), Normalize(killer.Position() - Eye())), 0.9f);
    EXPECT_FALSE(Manager().m_RoomCamera->Owner().Active());
  }
  // This brings the time since the death to about 5.4 seconds, which is past the wait for the
  // respawn. Bob then sees the arena, while Ann still plays.
  Play(2.8f);
  EXPECT_FALSE(IsShown() || Find<kv_KillCam>());
  EXPECT_EQ(Manager().m_RoomCamera->Owner().Active(), isBob);
}

TEST_F(DeathTest, KillsAreHeardEvenIfTheKillerDiesToo) {
  const auto clip = Resources::Load<AudioClip>("Sounds/Interface/kill");
  // Counts the voices that play this clip right now, so a sound that has ended no longer counts.
  const auto heard = [&] { return std::ranges::count(Sound::Voices(), clip, &Voice::clip); };
  Enter(GameMode::FFA);
  Deploy();
  if (isAnn) {
    // Ann dies first, so both of the following kills must be credited to a player who is already
    // dead.
    Fall();
    Strike();
    Strike(*Manager().Bots().front());
  }
  Play(0.06f);
  EXPECT_EQ(heard(), isAnn ? 1 : 0) << "two hits at the same time must play one sound";
  // Looks for the weapon with the most kills, so the test needn't know which one Ann carries. Both
  // kills must be credited to the same one.
  const auto kills = std::ranges::max(Own::Profile()->Weapons, {}, &WeaponState::KillsNumber);
  EXPECT_EQ(kills->KillsNumber, isAnn ? 2 : 0);
  Play(0.5f);
  EXPECT_EQ(heard(), 0);
}

TEST_F(DeathTest, TheCameraStaysOnTheKillersSideOfAWall) {
  constexpr float kThick = 1, kGap = 0.1f;
  Enter(GameMode::FFA);
  Deploy();
  if (isAnn) Strike();
  Play(0.1f);
  if (isBob) {
    const SceneObject& killer = *FindByTag("Enemy");
    SceneObject& wall = Create("Wall");
    // The wall's centre is 0.6 metres behind the killer and half its thickness is 0.5, so its near
    // face is 0.1 metres behind the killer's back.
    wall.SetPose(killer.Position() - killer.Forward() * (kGap + kThick / 2), killer.Rotation());
    wall.Add<BoxCollider>().size = {6, 6, kThick};
  }
  Play(2.5f);
  if (isBob) {
    const SceneObject& killer = *FindByTag("Enemy");
    // The product is the camera's distance in front of the killer, negative behind. Above -0.1 the
    // camera is still on the near side of the wall.
    EXPECT_GT(glm::dot(Eye() - killer.Position(), killer.Forward()), -kGap);
  }
}

TEST_F(DeathTest, TheCameraDoesntPassThroughWallsOnItsWayToTheKiller) {
  Enter(GameMode::FFA);
  Deploy();
  if (isAnn) Strike();
  Play(1);
  Ref<Collider> wall;
  if (isBob) {
    // One second after the death the camera is still on its way, so there is room for a wall ahead
    // of it.
    const Vec3 way = FindByTag("Enemy")->Position() - Eye();
    SceneObject& between = Create("Wall");
    between.SetPose(Eye() + way / 2.0f, LookRotation(way));
    auto& box = between.Add<BoxCollider>();
    // The wall fills the middle third of the way: with six metres to go, it reaches from two to
    // four. It is too wide to be passed at the side, so the camera has to get across without being
    // inside it in any checked frame.
    box.size = {40, 40, Length(way) / 3};
    wall = &box;
  }
  for (int i = 0; i < 25; ++i) {
    Play(0.04f);
    if (isAnn) continue;
    std::vector<Ref<Collider>> touched;
    // A small sphere around the camera is tested after each step, because a check at the end alone
    // would miss a passage through the wall.
    Physics::Overlap(Eye(), 0.05f, touched);
    ASSERT_EQ(std::ranges::count(touched, wall), 0) << i;
  }
  if (isBob) {
    EXPECT_LT(Distance(Eye(), FindByTag("Enemy")->Position()), 3.6f);
  }
}

// The wall reaches from behind the camera's way to shortly behind the killer's.
TEST_F(DeathTest, TheCameraFollowsTheKillerAroundCorners) {
  constexpr float kStep = 0.02f, kSpeed = 5;  // seconds, and metres per second
  Enter(GameMode::FFA);
  Deploy();
  if (isAnn) Strike();
  Play(2.5f);
  if (isBob) {
    const SceneObject& killer = *FindByTag("Enemy");
    SceneObject& wall = Create("Wall");
    // Relative to the killer, the wall lies 1.8 to 2.2 metres to the right and reaches from one to
    // six metres behind. Walking to the right brings it between the killer and a camera that
    // follows.
    wall.SetPose(killer.Position() + killer.Rotation() * Vec3(2, 0, -3.5f), killer.Rotation());
    wall.Add<BoxCollider>().size = {0.4f, 6, 5};
  }
  for (int i = 0; i < 75; ++i) {
    if (isAnn) {
      SceneObject& killer = *Manager().OurPlayer;
      // A tenth of a metre per step, 7.5 metres in all.
      killer.SetPosition(killer.Position() + killer.Rotation() * Vec3(kSpeed * kStep, 0, 0));
    }
    const Vec3 before = Eye();
    Play(kStep);
    if (isBob) {
      // The camera may hurry around the corner but must not jump. The limit is nine times the
      // killer's own step.
      ASSERT_LT(Distance(Eye(), before), 0.9f) << i;
    }
  }
  if (isBob) {
    const SceneObject& killer = *FindByTag("Enemy");
    EXPECT_LT(Distance(Eye(), killer.Position()), 3.6f);
  }
}

TEST_F(DeathTest, TheCameraStaysCalmIfTheKillerTurnsQuickly) {
  Enter(GameMode::FFA);
  Deploy();
  if (isAnn) Strike();
  Play(2.5f);
  const Vec3 before = Camera::Main()->Owner().Forward();
  for (int turn = 0; turn < 3; ++turn) {
    // Each turn reverses the killer's direction. A camera that kept strictly behind the back would
    // swing by 180 degrees.
    if (isAnn) Manager().OurPlayer->Turn({0, 180, 0});
    Play(0.3f);
    if (isBob) {
      EXPECT_LT(Angle(Camera::Main()->Owner().Forward(), before), 40);
    }
  }
}

// By then, the player's own body has burnt away.
TEST_F(DeathTest, IfTheKillerDiesTooTheCameraStaysWithThem) {
  Enter(GameMode::FFA);
  Deploy();
  if (isAnn) Strike();
  Play(2.5f);
  // Noted while the killer is still alive, since the avatar can't be relied on later.
  const Vec3 killer = isBob ? FindByTag("Enemy")->Position() : Vec3(0);
  if (isAnn) Fall();
  for (const float seconds : {0.5f, 0.6f}) {
    Play(seconds);
    if (isAnn) continue;
    EXPECT_LT(Distance(Eye(), killer), 4);
    // Aims half a metre lower than the living killer's position, as the body sinks to the ground.
    // A product of 0.9 allows about 26 degrees.
    EXPECT_GT(glm::dot(Camera::Main()->Owner().Forward(), Normalize(killer - kUp * 0.5f - Eye())), 0.9f);
  }
}

TEST_F(DeathTest, IfTheKillerLeavesTheCameraStaysThereForAMoment) {
  Enter(GameMode::FFA);
  Deploy();
  if (isAnn) Strike();
  Play(2.5f);
  // Must be read before Ann leaves, because her avatar is gone from Bob's game afterwards.
  const Vec3 killer = isBob ? FindByTag("Enemy")->Position() : Vec3(0);
  if (isAnn) Rooms::Leave();
  Play(0.6f);
  if (isBob) {
    EXPECT_FALSE(FindByTag("Enemy"));
    EXPECT_LT(Distance(Eye(), killer), 4);
  }
}

TEST_F(DeathTest, AfterAFatalFallThePlayerSeesTheirOwnBody) {
  Enter(GameMode::FFA);
  Deploy();
  const Vec3 place = Manager().OurPlayer->Position();
  if (isBob) Fall();
  Play(1);
  if (isBob) {
    // After a fall the player counts as their own killer, so the card carries their own name with
    // the suicide panel.
    EXPECT_EQ(View().KillerName->text, "Bob");
    EXPECT_TRUE(View().suicideGO->Active());
    EXPECT_FALSE(View().playerGO->Active());
    EXPECT_LT(Distance(Eye(), place), 6);
  }
  Play(1);
  if (isBob) {
    EXPECT_EQ(Camera::Main(), Manager().m_RoomCamera.Get()) << "the body has burnt away";
  }
  Menu()->ShowPause();  // to choose another weapon for the next life
  Play(0.1f);
  EXPECT_FALSE(IsShown() || Find<kv_Ragdoll>());
}

TEST_F(DeathTest, DyingNextToAWallShowsTheBodyFromADistance) {
  Enter(GameMode::FFA);
  Deploy();
  const Vec3 eyes = Eye();
  if (isBob) {
    const SceneObject& player = *Manager().OurPlayer;
    SceneObject& wall = Create("Wall");
    // The wall's near face is half a metre behind the player, so the camera can't simply draw
    // back.
    wall.SetPose(player.Position() - player.Forward(), player.Rotation());
    wall.Add<BoxCollider>().size = {6, 6, 1};
    Fall();
    // Checked before any time passes, so the camera must already be placed well during the death
    // itself.
    EXPECT_GT(Eye().y, eyes.y + 0.3f) << "the frame of the death must not show the inside of the head";
  }
  Play(0.06f);
  if (isBob) {
    EXPECT_GT(Eye().y, eyes.y + 0.3f) << "the camera must be above the player's head, which is visible now";
  }
  Play(0.9f);
  if (isBob) {
    // One metre below the former eyes is roughly where the body is.
    EXPECT_GT(Distance(Eye(), eyes - kUp), 2);
  }
}

TEST_F(DeathTest, BelowALowRoofTheCameraDoesntStartInsideTheBody) {
  constexpr float kRoof = 2, kThick = 0.2f;  // metres
  Enter(GameMode::FFA);
  Deploy();
  if (isBob) {
    // An avatar's position is its root, which lies above the ground by kRootHeight.
    const Vec3 eyes = Eye(), feet = Manager().OurPlayer->Position() - kUp * kv_PlayerMovement::kRootHeight;
    // The block's centre is half its thickness above kRoof, so its underside is exactly two metres
    // above the ground.
    AddBlock(feet + kUp * (kRoof + kThick / 2), {6, kThick, 6});
    Fall();
    // No time has passed since the fall, so this is the camera's very first place: away from the
    // body, yet below the roof.
    EXPECT_GT(Distance(Eye(), eyes - kUp), 2);
    EXPECT_LT(Eye().y, feet.y + kRoof);
  }
}

TEST_F(DeathTest, ABodyThatFallsAgainstAWallIsShownFromADistance) {
  Enter(GameMode::FFA);
  Deploy();
  if (isBob) Fall();
  // Gives the body time to fall and the camera time to move away before the wall is added.
  Play(0.7f);
  Vec3 body{0};
  if (isBob) {
    body = Find<kv_Ragdoll>()->Owner().GetBelow<RigidBody>()->Owner().Position();
    // The level direction from the body to the camera. The wall is turned to face along it, with
    // its near face one metre from the body, so it blocks the side on which the camera is.
    const Vec3 ahead = Normalize(ProjectOnPlane(Eye() - body, kUp));
    AddBlock(body + ahead * 1.5f, {6, 6, 1}, {0, SignedAngle(kForward, ahead, kUp), 0});
  }
  Play(1);
  if (isBob) {
    EXPECT_GT(Distance(Eye(), body), 2);
  }
}

// The wall appears where the camera is moving to.
TEST_F(DeathTest, TheBodyIsSoonInViewEvenIfTheCameraChangesSidesOnItsWay) {
  Enter(GameMode::FFA);
  Deploy();
  if (isBob) Fall();
  // Finds the body again at each call, because it moves while it falls. The ragdoll must exist by
  // then.
  const auto body = [] { return Find<kv_Ragdoll>()->Owner().GetBelow<RigidBody>()->Owner().Position(); };
  Play(0.2f);
  if (isBob) {
    const Vec3 ahead = Normalize(ProjectOnPlane(Eye() - body(), kUp));
    AddBlock(body() + ahead * 1.5f, {6, 6, 1}, {0, SignedAngle(kForward, ahead, kUp), 0});
  }
  Play(0.3f);
  if (isBob) {
    // Half a second after the death the body must be within 30 degrees of the view's middle, even
    // though the camera had to choose another side.
    EXPECT_LT(Angle(Camera::Main()->Owner().Forward(), body() - Eye()), 30);
  }
}

// The dead player's avatar exists a little longer.
TEST_F(DeathTest, TheArenaIsShownIfTheRoundEndsRightAfterADeath) {
  Enter(GameMode::FFA);
  Deploy();
  if (isBob) Fall();
  // Ends the round in both games in the same frame as Bob's death, before any of its effects have
  // had time to run.
  Menu()->RoundTime()->FinishRoundNow();
  Play(0.06f);
  if (isBob) {
    EXPECT_EQ(Camera::Main(), Manager().m_RoomCamera.Get());
  }
}

TEST_F(DeathTest, TheArenaIsShownAfterADeathAtTheEndOfTheRound) {
  DieAfterTheEnd(GameMode::FFA, "Ann");
}
TEST_F(DeathTest, TheArenaIsShownAfterADeathAtTheEndOfAMatchAgainstMonsters) {
  // The hit names a killer who is neither of the two players.
  DieAfterTheEnd(GameMode::GV, "Morkin");
}

TEST_F(DeathTest, AgainstMonstersDeadPlayersWatchTheSurvivors) {
  Enter(GameMode::GV);
  Deploy();
  if (isAnn) {
    // The results at the end show 185 points, 15 fewer, because Ann dies after this.
    PlayerProperties::PostScore(Rooms::LocalPlayer(), 200);
    // Shorter than the nine seconds of waiting below, so a dead player who is counted as inactive
    // would lose the match. The check for the menu notices that.
    Find<kv_AFKDectect>()->m_AFKTime = 5;
    Fall();
  }
  Play(9);  // the body has disappeared, and Ann hasn't pressed anything
  ASSERT_TRUE(Menu());
  // Checks that the camera is near the named survivor. The button for switching must work only if
  // there is another one to switch to.
  const auto expectSeen = [](const std::string& name, bool othersLeft) {
    EXPECT_TRUE(IsShown() && View().watchingGO->Active());
    EXPECT_EQ(View().KillerName->text, name);
    EXPECT_EQ(View().switchButton->interactable, othersLeft);
    EXPECT_LT(Distance(Eye(), FindByName(name)->Position()), 3.6f);
  };
  if (isAnn) {
    expectSeen("Bob", false);
    // For the camera, an object with this tag is a survivor. It stands 20 metres from Bob, so the
    // distance shows clearly which of them is being watched.
    SceneObject& third = Create("Cid");
    third.tag = "Enemy";
    third.SetPosition(FindByName("Bob")->Position() + Vec3(20, 0, 0));
  }
  // The card needs a moment to notice the new survivor before its button works.
  Play(0.6f);
  if (isAnn) Tap(View().switchButton);
  Play(1.2f);
  if (isAnn) {
    expectSeen("Cid", true);
    DestroyNow(FindByName("Cid"));  // Cid leaves the match
  }
  Play(1.2f);
  if (isAnn) {
    expectSeen("Bob", false);
    // Ends the match for Ann alone. Bob is alive and plays on.
    Tap(*View().bottomMenuButtons->FindChild("continue"));
  }
  const auto balances = [] {
    const auto& currency = *Own::Profile()->Currency;
    return std::array{currency.Get("GD"), currency.Get("CS")};
  };
  // Read before time passes and the results appear, so the difference covers what is credited
  // until the next button has been tapped.
  const auto before = balances();
  Play(2);
  EXPECT_EQ(Menu()->IsFinish, isAnn);
  if (isAnn) {
    EXPECT_EQ(Find<PopupResultsController>()->View().playersScoreText->text, "185");
    Tap(Find<MatchResultsController>()->View().NextButton);
    const auto after = balances();
    const auto rewards = FindAll<MatchRewards::TournamentRewardItemView>();
    // Relies on the same order in both lists: the first reward belongs to the first balance, the
    // second to the other.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(rewards[i]->RewardItemCount->text, ToText(after[i] - before[i]));
    EXPECT_GT(after[0], before[0]);
  }
}

// Cid leaves shortly before the dead player's own body has burnt away.
TEST_F(DeathTest, AgainstMonstersTheCameraFindsAnotherSurvivorAfterTheBodyHasBurntAway) {
  Enter(GameMode::GV);
  Deploy();
  if (isAnn) {
    Create("Cid").tag = "Enemy";
    Fall();
    // Either survivor may be shown first. With two of them, one tap is enough to reach Cid.
    if (View().KillerName->text != "Cid") Tap(View().switchButton);
    EXPECT_EQ(View().KillerName->text, "Cid");
  }
  Play(1.2f);
  if (isAnn) DestroyNow(FindByName("Cid"));
  // About 2.7 seconds after the death, the own body is gone and so is Cid. Bob is the only one
  // left to watch.
  Play(1.5f);
  if (isAnn) {
    EXPECT_EQ(View().KillerName->text, "Bob");
    EXPECT_LT(Distance(Eye(), FindByName("Bob")->Position()), 3.6f);
  }
}

// Each game warns its own player, no matter which one controls the monsters.
TEST_F(DeathTest, GuestsOutOfTheMonstersReachDieToo) {
  Enter(GameMode::GV);
  Deploy();
  if (isBob) Manager().OurPlayer->SetPosition({-20, 5.5f, 13});
  Play(3);
  // After three seconds only Bob is warned, although he isn't the master. Four seconds later he
  // must be dead and the warning gone.
  EXPECT_EQ(kv_GameManager::KillZone->ActiveSelf(), isBob);
  Play(4);
  EXPECT_EQ(kv_GameManager::isAlive, isAnn);
  EXPECT_FALSE(kv_GameManager::KillZone->ActiveSelf());
}

TEST_F(DeathTest, TheMonstersWinWhenNobodyIsLeft) {
  Enter(GameMode::GV);
  Deploy();
  if (isAnn) Fall();
  Play(1);
  // One player is still alive, so the match must go on.
  EXPECT_FALSE(Menu()->IsFinish);
  if (isBob) {
    Fall();
    // Checked in the frame of the last death, before any time passes.
    EXPECT_EQ(Camera::Main(), Manager().m_RoomCamera.Get()) << "the death camera must not flash up";
  }
  Play(1);
  // Holds in both games, so Ann, who died earlier, learns of the end as well.
  EXPECT_TRUE(Menu()->IsFinish);
  EXPECT_FALSE(IsShown() || Find<kv_KillCam>());
  EXPECT_TRUE(Manager().m_RoomCamera->Owner().Active());
}

}
