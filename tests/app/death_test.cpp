// What the dead see.
#include "engine/picture/camera.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "game/match/round_time.h"
#include "game/match_ui/gameplay_timer.h"
#include "game/match_ui/kill_cam.h"
#include "game/match_ui/spectator.h"
#include "game/player/player_damage_manager.h"
#include "game/player/ragdoll.h"
#include "game/weapons/damage_info.h"
#include "tests/app/match_games.h"

namespace {

// The same test body runs as Ann and as Bob. The calls of Play stand outside the branches, so that
// both games pass through the same stretch of time.
class DeathTest : public MatchGames {
 protected:
  // The other one, in the game of whoever strikes.
  static void Strike() {
    // The hit carries the striker's nickname, which the victim's screen then shows as the killer's
    // name. One blow of 500 is enough to kill.
    kv_OnDamageInfo hit;
    hit.mFrom = Rooms::LocalPlayer()->nickname;
    hit.mDamage = 500;
    FindByTag("Enemy")->Get<kv_PlayerDamageManager>()->GetDamage(hit);
  }
  static void Fall() { Manager().OurPlayer->Get<kv_PlayerDamageManager>()->Suicide(); }
  static const SpectatorController& Screen() { return *Menu()->Spectator; }
  static const SpectatorView& View() { return Screen().View(); }
  static bool IsShown() { return View().Panels->Owner().Active(); }
  static Vec3 Eye() { return Camera::Main()->Owner().Position(); }
};

TEST_F(DeathTest, TheKillerIsSeenUntilTheNextLife) {
  Enter(GameMode::FFA);
  Deploy();
  const Vec3 eyes = Eye();
  if (isAnn) Strike();
  Play(0.06f);
  EXPECT_EQ(IsShown(), isBob);
  if (isBob) {
    // Right after the hit the camera is still near the victim's own eyes, and only later goes over
    // to the killer.
    EXPECT_LT(Distance(Eye(), eyes), 1);
    EXPECT_EQ(View().KillerName->text, "Ann");
    EXPECT_TRUE(View().playerGO->Active());
    EXPECT_FALSE(View().suicideGO->Active() || View().bottomMenuButtons->Active());
  }
  Play(2.5f);
  if (isBob) {
    // This is 2.56 seconds after the hit. At 5.36 seconds, further down, the screen has gone.
    EXPECT_EQ(Screen().timer->currentValueText->text, "02");
    const SceneObject& killer = *FindByTag("Enemy");
    EXPECT_LT(Distance(Eye(), killer.Position()), 3.6f);
    // Above 0.9 means that the killer is within about 26 degrees of the middle of the view.
    EXPECT_GT(glm::dot(Camera::Main()->Owner().Forward(), Normalize(killer.Position() - Eye())), 0.9f);
    EXPECT_FALSE(Manager().m_RoomCamera->Owner().Active());
  }
  Play(2.8f);
  EXPECT_FALSE(IsShown() || Find<kv_KillCam>());
  // Ann still lives and sees through her own camera, so only Bob is back at the room's camera.
  EXPECT_EQ(Manager().m_RoomCamera->Owner().Active(), isBob);
}

TEST_F(DeathTest, WhoFallsByHimselfSeesHisOwnBody) {
  Enter(GameMode::FFA);
  Deploy();
  const Vec3 place = Manager().OurPlayer->Position();
  if (isBob) Fall();
  Play(3);
  if (isBob) {
    EXPECT_EQ(View().KillerName->text, "Bob");
    EXPECT_TRUE(View().suicideGO->Active());
    EXPECT_FALSE(View().playerGO->Active());
    EXPECT_LT(Distance(Eye(), place), 6);
  }
  // Opening the menu must end the death screen early and clear the body away too.
  Menu()->ShowPause();  // another weapon for the next life
  Play(0.1f);
  EXPECT_FALSE(IsShown() || Find<kv_Ragdoll>());
}

TEST_F(DeathTest, AgainstTheMonstersOneWatchesTheOthersUntilTheEnd) {
  Enter(GameMode::GV);
  Deploy();
  if (isAnn) Fall();
  Play(9);  // the ragdoll has gone
  if (isAnn) {
    EXPECT_TRUE(IsShown() && View().watchingGO->Active());
    EXPECT_EQ(View().KillerName->text, "Bob");
    // Bob is the only one left to watch, so there is nobody to switch to.
    EXPECT_FALSE(View().switchButton->interactable || View().eliminatedGO->Active());
    EXPECT_LT(Distance(Eye(), FindByTag("Enemy")->Position()), 3.6f);
    EXPECT_FALSE(Menu()->IsFinish);
  }
  // With Bob down too nobody is left, and the match must finish in both games.
  if (isBob) Fall();
  Play(1);
  EXPECT_TRUE(Menu()->IsFinish);
  EXPECT_FALSE(IsShown() || Find<kv_KillCam>());
  EXPECT_TRUE(Manager().m_RoomCamera->Owner().Active());
}

}
