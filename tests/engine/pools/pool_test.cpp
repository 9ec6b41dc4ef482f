/*
 * Exercises pools that hand out instances of a template and take them back at once, after a delay
 * or when a sound ends. Taken and idle instances both stay below the pool's group, which is why
 * its number of children is their total. Delays are checked by playing to just before and just
 * after the due time.
 */
#include "engine/pools/pool.h"

#include "engine/scene/find.h"
#include "engine/sound/audio_source.h"
#include "tests/support/world_test.h"

namespace {

class PoolTest : public WorldTest {
 protected:
  SceneObject& Take() { return pool.Take(hole, {1, 2, 3}, kNoTurn); }

  Template hole{[](SceneObject& root) { root.name = "Hole"; }};
  Pool& pool = Pools::Create("BulletHoles");
};

TEST_F(PoolTest, InstancesAreReused) {
  pool.For(hole).preload = 3;
  SceneObject& first = Take();
  EXPECT_EQ(pool.Group().Children().size(), 3u);
  EXPECT_EQ(first.Position(), Vec3(1, 2, 3));
  EXPECT_TRUE(first.Active());
  EXPECT_EQ(pool.TemplateOf(first), &hole);
  pool.Return(first);
  EXPECT_FALSE(first.Active());
  EXPECT_EQ(&Take(), &first);
  EXPECT_EQ(pool.TemplateOf(pool.Group()), nullptr);
}

TEST_F(PoolTest, TheOldestIsReusedAtTheLimitAndItsReturnCancelled) {
  SceneObject& first = Take();
  pool.For(hole).limit = 2;
  pool.Return(first, 1);
  SceneObject& second = Take();
  pool.Return(second, 1);
  Play(0.9f);
  // At 0.9 seconds both places are taken, so the oldest instance is handed out again and its
  // return at 1.0 is dropped. Its new return is due at 1.9, so it is still active at 1.1 and idle
  // at 2.0.
  EXPECT_EQ(&Take(), &first);
  pool.Return(first, 1);
  Play(0.2f);
  EXPECT_TRUE(first.Active());
  EXPECT_FALSE(second.Active());
  Play(0.9f);
  EXPECT_FALSE(first.Active());
}

TEST_F(PoolTest, NewTemplatesGetThePoolsLimits) {
  Pool& sounds = Pools::Create("Sounds", {.limit = 1});
  // Both functions do the same, yet the pool counts their instances separately, because templates
  // are told apart as objects.
  const Template step{[](SceneObject&) {}}, shot{[](SceneObject&) {}};
  const auto take = [&](const Template& what) { return &sounds.Take(what, Vec3{0}, kNoTurn); };
  SceneObject* const first = take(step);
  EXPECT_EQ(take(step), first);
  SceneObject* const other = take(shot);
  EXPECT_NE(other, first);
  sounds.For(shot).limit = 2;
  EXPECT_NE(take(shot), other);
}

TEST_F(PoolTest, IdleInstancesAreDestroyedAndDestroyedOnesForgotten) {
  pool.For(hole) = {0, 0, 1, 0.5f};
  SceneObject *first = &Take(), *second = &Take(), *third = &Take();
  DestroyNow(third);
  pool.Return(*first);
  pool.Return(*second);
  Play(0.4f);
  EXPECT_EQ(pool.Group().Children().size(), 2u);
  Play(0.2f);
  ASSERT_EQ(pool.Group().Children().size(), 1u);
  // The instance returned first has been destroyed, and the one returned last is kept for reuse.
  EXPECT_EQ(&Take(), second);
}

TEST_F(PoolTest, ASoundReturnsAutomaticallyAtItsEnd) {
  const Template sound{[](SceneObject& root) { root.Add<AudioSource>(); }};
  const auto play = [&]() -> SceneObject& {
    SceneObject& object = pool.Take(sound, Vec3{0}, kNoTurn);
    auto* source = object.Get<AudioSource>();
    source->clip = std::make_shared<AudioClip>(0.5f, 1000);
    source->Play();
    return object;
  };
  SceneObject &alone = play(), &timed = play();
  // An explicit delay takes precedence: the sound ends between the two checks below, but this
  // instance waits for its own time.
  pool.Return(timed, 1);
  Play(0.4f);
  EXPECT_TRUE(alone.Active());
  Play(0.2f);
  EXPECT_FALSE(alone.Active());
  EXPECT_TRUE(timed.Active());
}

TEST_F(PoolTest, APoolIsDestroyedWithItsGroup) {
  EXPECT_EQ(&Pools::Create("BulletHoles"), &pool);
  EXPECT_EQ(Pools::Find("BulletHoles"), &pool);
  EXPECT_EQ(Pools::Find("Shells"), nullptr);
  // Frees the name at once. From here on only the name is used, because the fixture's reference
  // belongs to the destroyed pool.
  Pools::Destroy("BulletHoles");
  EXPECT_EQ(Pools::Find("BulletHoles"), nullptr);
  PlayFrame();
  EXPECT_TRUE(Pools::Create("BulletHoles").Group().Active());
}

}
