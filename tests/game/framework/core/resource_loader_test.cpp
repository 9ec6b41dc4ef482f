/*
 * Follows one pooled and one single object of the same template through Create, Delete and Clear,
 * and checks which of them outlives each step.
 */
#include "game/framework/core/resource_loader_pooled.h"
#include "tests/support/world_test.h"

namespace {

class ResourceLoaderTest : public WorldTest {};

TEST_F(ResourceLoaderTest, PooledObjectsAreReusedAndOthersDestroyed) {
  Template::Register("Props/Crate", [](SceneObject&) {});
  ResourceLoaderPooled loader("Props");
  loader.Add("pooled", "Props/Crate", true);
  loader.Add("single", "Props/Crate", false);
  EXPECT_THROW(loader.Add("single", "Props/Crate", false), std::invalid_argument);
  EXPECT_EQ(loader.Create("unknown", {}, kNoTurn), nullptr);

  const Ref<SceneObject> pooled = loader.Create("pooled", {}, kNoTurn);
  const Ref<SceneObject> single = loader.Create("single", {}, kNoTurn);
  loader.Delete(pooled.Get());
  loader.Delete(single.Get(), -1);
  PlayFrame();
  EXPECT_FALSE(single);
  // Getting the same address back proves that Delete only put the pooled object aside; Clear is
  // what ends it.
  EXPECT_EQ(loader.Create("pooled", {}, kNoTurn), pooled.Get());
  loader.Clear();
  PlayFrame();
  EXPECT_FALSE(pooled);
}

}
