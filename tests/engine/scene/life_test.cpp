#include "engine/scene/template.h"
#include "tests/engine/scene/recorder.h"
#include "tests/support/world_test.h"

using recorder::Take;

class LifeTest : public WorldTest {};

// A tree is built hidden and shown: each pass runs over all of it, parents first.
TEST_F(LifeTest, WakesPassByPass) {
  SceneObject& page = Create("page");
  page.SetActive(false);
  page.Add<Recorder>();
  page.AddChild("tile").Add<Recorder>();
  page.AddChild("hidden").Add<Recorder>().Owner().SetActive(false);
  page.AddChild("off").Add<Recorder>().SetEnabled(false);
  EXPECT_EQ(Take(), "");

  page.SetActive(true);
  page.SetActive(true);
  EXPECT_EQ(Take(), "page created\ntile created\noff created\npage enabled\ntile enabled\n");
  PlayFrame();
  EXPECT_EQ(Take(), "page started\ntile started\n");
  page.SetActive(false);
  EXPECT_EQ(Take(), "page disabled\ntile disabled\n");
}
