/*
 * Tests two components of a match: one that sends idle players out of the room, and a zone that
 * counts down while a player is inside. The room is an offline one, so no service is needed, but
 * its messages must still be received in each frame. Time is played in steps just below and just
 * above the limits.
 */
#include "game/match/match_components.h"

#include "engine/input/input.h"
#include "engine/physics/character_mover.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/ui/frame_label.h"
#include "engine/ui/text.h"
#include "game/player/player_damage_manager.h"
#include "services/panels/panel.h"
#include "services/rooms/client.h"
#include "tests/support/world_test.h"

namespace {

class MatchComponentsTest : public WorldTest {
 protected:
  MatchComponentsTest() {
    Rooms::SetOffline(true);
    Rooms::Create("room", {});
    Frame::At(Phase::Messages, Rooms::Receive);
  }
};

TEST_F(MatchComponentsTest, WhoPlaysNoMoreIsWarnedAndSentHome) {
  Create("match").Add<kv_AFKDectect>();
  const auto playWith = [](const auto& input) {
    // Each kind of input goes on for 41 s, longer than an idle player may stay, so the player
    // remains only if it counts as activity.
    for (int second = 0; second < 41; ++second) {
      input();
      Play(1);
    }
    return Rooms::InRoom();
  };
  // All that counts as playing, one after the other.
  EXPECT_TRUE(playWith([] { Input::FeedPointer({Input::PointerPosition().x + 1, 0}); }));
  EXPECT_TRUE(playWith([] { Input::FeedMouseMovement({1, 0}); }));  // the pointer itself is held
  Input::FeedKey(Key::W, true);
  // Nothing is fed here: a key that is held counts without new events. It has to be released
  // before the idle time is measured.
  EXPECT_TRUE(playWith([] {}));
  Input::FeedKey(Key::W, false);

  // There is no warning after 29 s, a warning after 31 s, and after 41 s the player is out of the
  // room. The panel appears only with that last step.
  Play(29);
  EXPECT_TRUE(FrameLabels().empty());
  Play(2);
  EXPECT_FALSE(FrameLabels().empty());
  EXPECT_TRUE(Rooms::InRoom());
  EXPECT_FALSE(Panel::Top());
  Play(10);
  EXPECT_FALSE(Rooms::InRoom());
  EXPECT_TRUE(Panel::Top()) << "who was away doesn't know why he is in the menu";
}

TEST_F(MatchComponentsTest, ADeathZoneCountsOnlyWhileItsVisitorIsThere) {
  SceneObject& place = Create("zone");
  place.Add<BoxCollider>().size = Vec3(4);
  auto& zone = place.Add<kv_DeathZone>();
  zone.KillZoneUI = &Create("warning");
  Text& warning = zone.KillZoneUI->Add<Text>();
  zone.KillZoneUI->SetActive(false);

  const auto enter = [] {
    SceneObject& avatar = Create("avatar");
    avatar.tag = "Player";
    avatar.Add<CharacterMover>();
    avatar.Add<kv_PlayerDamageManager>();
    return Ref<SceneObject>(&avatar);
  };
  auto avatar = enter();
  // The count starts at 5 and has lost two whole seconds after 2.5 s.
  Play(2.5f);
  EXPECT_TRUE(warning.text.ends_with(">3</size>s</color>")) << warning.text;
  avatar->SetPosition({50, 0, 0});
  Play(0.1f);
  EXPECT_FALSE(zone.KillZoneUI->ActiveSelf());

  avatar->SetPosition({0, 0, 0});
  // The second visit shows 3 again, not less, so leaving has reset the count.
  Play(2.5f);
  EXPECT_TRUE(warning.text.ends_with(">3</size>s</color>")) << warning.text;
  Destroy(avatar.Get());  // he has died of something else
  Play(1.1f);
  EXPECT_FALSE(zone.KillZoneUI->ActiveSelf());
  EXPECT_EQ(zone.TimeToDeat, 5);
}

}
