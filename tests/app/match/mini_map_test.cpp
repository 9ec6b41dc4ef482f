// The mini map, as players read it.
#include "content/match/screen/mini_map.h"

#include "content/content.h"
#include "content/pieces.h"
#include "engine/level/build_level.h"
#include "engine/level/map_picture.h"
#include "engine/scene/find.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/hud/color_keys.h"
#include "game/match/hud/mini_map.h"
#include "tests/app/match/match_games.h"
#include "tests/support/allocations.h"
#include "tests/support/world_test.h"

namespace {

// The map is 2 * 130 = 260 units wide. The expected places below put 25 units of the world on
// these 130, so 10 in the world are 130 * 10 / 25 = 52 on the map.
constexpr float kHalf = 130;  // distance from the map's middle to its edge, in units

// Finds the icon through its bearer, since the mark itself doesn't lead to it. It throws when
// there is none, so a missing icon fails the test with a message.
Image& IconOf(const kv_MiniMapItem& mark) {
  for (const kv_IconItem* icon : FindAll<kv_IconItem>()) {
    if (icon->bearer.Get() == &mark.Owner()) return *icon->picture;
  }
  throw std::runtime_error("It has no icon");
}
float OpacityOf(const kv_MiniMapItem& mark) {
  return IconOf(mark).Get<CanvasGroup>()->opacity;
}

class MiniMapTest : public WorldTest {
 protected:
  MiniMapTest() {
    RegisterContent();
    hud = &Pieces::NewScreen("UI");
    map = &AddMiniMap(*hud, {Anchor::TopLeft, {0, 0}, {2 * kHalf, 2 * kHalf}});
    level = PaintMap(BuildLevel(Create("Level"), "yard").plan);
    map->ShowLevel(level);
    player = &Create("Player");
    player->SetPose({10, 1, 0}, Euler(0, 90, 0));  // looks along x
    map->SetTarget(player.Get());
    PlayFrame();
  }
  // The frame at the end lets the mark come into being: ShowIcon refuses marks that haven't had
  // their first frame.
  kv_MiniMapItem& AddSomeone(Vec3 place) {
    SceneObject& someone = Create("Someone");
    someone.SetPosition(place);
    auto& mark = someone.Add<kv_MiniMapItem>();
    PlayFrame();
    return mark;
  }
  static bool IsNear(Vec2 one, Vec2 other) { return glm::distance(one, other) < 0.1f; }

  Ref<SceneObject> hud, player;
  Ref<kv_MiniMap> map;
  MapPicture level;
};

TEST_F(MiniMapTest, TheDirectionOfViewPointsUp) {
  // This one stands 10 ahead of the player, so the icon belongs at (0, 52), whatever the
  // difference in height. The next stands 15 to the left, which gives (-78, 0).
  auto& ahead = AddSomeone({20, 3, 0});
  auto& left = AddSomeone({10, 0, 15});
  ahead.ShowIcon(1, false);
  left.ShowIcon(0, true);
  PlayFrame();
  EXPECT_TRUE(IsNear(IconOf(ahead).place.position, {0, kHalf * 10 / 25}));
  EXPECT_TRUE(IsNear(IconOf(left).place.position, {-kHalf * 15 / 25, 0}));
  EXPECT_EQ(IconOf(ahead).tint, ColorKeys::MyTeamColor);
  EXPECT_EQ(IconOf(left).tint, ColorKeys::OtherTeamColor);
  // The picture of the level has the same scale as the marks.
  EXPECT_TRUE(IsNear(map->ground->place.size, level.area.Size() * kHalf / 25.0f));
  EXPECT_LT(ScreenSpaceOf(map->ground->Owner()).up.x, -0.1f);  // north is on the left

  // Without its target the map must keep the marks where they were.
  DestroyNow(player.Get());
  PlayFrame();
  EXPECT_TRUE(IsNear(IconOf(ahead).place.position, {0, kHalf * 10 / 25}));
}

TEST_F(MiniMapTest, ShootersAreMarkedForFiveSecondsEvenDuringAPause) {
  auto& shooter = AddSomeone({20, 0, 0});
  EXPECT_EQ(OpacityOf(shooter), 0);
  EXPECT_TRUE(shooter.ShowIcon(0, true));
  Play(4);
  EXPECT_EQ(OpacityOf(shooter), 1);
  // This shot comes 4 seconds after the first and starts the five seconds again. That is why the
  // icon is still visible 8 seconds after the first shot.
  EXPECT_TRUE(shooter.ShowIcon(1, true));  // another shot doesn't change the colour
  Play(4);
  EXPECT_EQ(OpacityOf(shooter), 1);
  EXPECT_EQ(IconOf(shooter).tint, ColorKeys::OtherTeamColor);
  hud->SetActive(false);
  // A refused call doesn't prolong the time. 4 + 2 seconds after the last accepted shot the icon
  // must be gone, although the map was hidden for the last two.
  EXPECT_FALSE(shooter.ShowIcon(0, true));
  Play(2);
  hud->SetActive(true);
  PlayFrame();
  EXPECT_EQ(OpacityOf(shooter), 0);
}

TEST_F(MiniMapTest, NewMarksFadeInAndFriendsStayAtTheEdge) {
  kv_MiniMapItem::SimpleMiniMapItem = false;
  // 100 ahead and 50 to the left would be (-260, 520) on the map. The friend's icon is pulled
  // towards the middle until it fits: a quarter of that is (-65, 130). Limiting x and y separately
  // would give (-130, 130) instead.
  auto& friendly = AddSomeone({110, 0, 50});
  auto& other = AddSomeone({110, 0, 50});
  friendly.ShowIcon(1, false);
  other.ShowIcon(0, true);
  Play(0.25f);
  EXPECT_NEAR(OpacityOf(other), 0.5f, 0.05f);
  EXPECT_EQ(OpacityOf(friendly), 1);
  EXPECT_TRUE(IsNear(IconOf(friendly).place.position, {-kHalf / 2, kHalf}));
  EXPECT_GT(IconOf(other).place.position.y, kHalf);
  const Vec2 up = ScreenSpaceOf(IconOf(friendly).Owner()).up;  // looks north, which is on the left
  EXPECT_LT(up.x, -0.1f);
  EXPECT_NEAR(up.y, 0, 0.01f);
}

TEST_F(MiniMapTest, AMarkDisappearsWithItsObjectAndAllocatesNothing) {
  auto& someone = Create("Someone").Add<kv_MiniMapItem>();
  EXPECT_FALSE(someone.WasCreated() || someone.ShowIcon(1, false));
  PlayFrame();
  EXPECT_TRUE(someone.ShowIcon(1, false));
  // The icon has settled after this frame, so the next one measures the steady state.
  PlayFrame();
  EXPECT_EQ(AllocationsOf([] { PlayFrame(); }), 0);
  Destroy(&someone);  // as dead bodies do
  PlayFrame();
  PlayFrame();
  EXPECT_TRUE(FindAll<kv_IconItem>().empty());
}

class SharedMapTest : public MatchGames {
 protected:
  static float OpacityOfTheOther() { return OpacityOf(*FindByTag("Enemy")->GetBelow<kv_MiniMapItem>()); }
};

// Both games run this body, but just Ann shoots. Ann's map must stay empty, because Bob hasn't
// fired. The first check comes at most 4.8 seconds after a shot, the second 6 seconds after the
// trigger was released.
TEST_F(SharedMapTest, ShootersAppearOnOtherPlayersMapsForFiveSeconds) {
  Enter(GameMode::FFA);
  Deploy();
  Play(0.5f);
  EXPECT_EQ(OpacityOfTheOther(), 0);
  auto& controls = CrossPlatformInputManager::Touch();
  if (isAnn) controls.Press("Attack");
  Play(0.3f);
  controls.Release("Attack");
  Play(4.5f);
  EXPECT_EQ(OpacityOfTheOther(), isBob ? 1 : 0);
  Play(1.5f);
  EXPECT_EQ(OpacityOfTheOther(), 0);
}

}
