/*
 * Checks where widgets end up, from single places to rows, columns, scrolling lists and page
 * strips. Most tests set places on a canvas, let a frame pass so that the layout is calculated,
 * and compare rectangles with numbers worked out by hand. The screen measures 1920 by 1080, and y
 * grows upwards, so positions counted from a top edge are negative.
 */
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "engine/ui/frame_label.h"
#include "engine/ui/shown.h"
#include "engine/ui/widgets.h"
#include "tests/support/world_test.h"

namespace {

using testing::ElementsAre;

class LayoutTest : public WorldTest {
 protected:
  Canvas& canvas = Create("Menu").Add<Canvas>();
};

TEST_F(LayoutTest, WidgetsArePlacedRelativeToTheirParents) {
  Image& panel = canvas.Child<Image>("panel");
  // The panel's top right corner is at (1900, 1040), so it begins at x = 1900 - 400 = 1500 and y =
  // 1040 - 300 = 740. The cases below are measured from there.
  panel.place = {Anchor::TopRight, {-20, -40}, {400, 300}};
  const struct {
    Place place;
    Rect screen;
  } cases[] = {
      {Place(), {1500, 740, 400, 300}},
      {Place::Fill({.left = 10, .right = 20, .top = 30, .bottom = 40}), {1510, 780, 370, 230}},
      {{Anchor::BottomRight, {-10, 10}, {100, 50}}, {1790, 750, 100, 50}},
      {{Anchor::Center, {0, 0}, {100, 50}}, {1650, 865, 100, 50}},
      {{{0, 0.3f}, {1, 0.3f}, {0, 0}, {0, 0}, {0, 30}}, {1500, 830, 400, 30}},
  };
  for (const auto& one : cases) {
    Image& child = panel.Child<Image>("child");
    child.place = one.place;
    const Rect screen = child.ScreenRect();
    EXPECT_NEAR(screen.x, one.screen.x, 0.01f);
    EXPECT_NEAR(screen.y, one.screen.y, 0.01f);
    EXPECT_NEAR(screen.width, one.screen.width, 0.01f);
    EXPECT_NEAR(screen.height, one.screen.height, 0.01f);
  }
}

TEST_F(LayoutTest, TheCanvasUsesTheUnitsOfItsReferenceSize) {
  Image& panel = canvas.Child<Image>("panel");
  // With 1 the height decides the scale, 1080 / 640 = 1.6875, and with 0 the width does, 1920 /
  // 960 = 2. Without this argument the smaller of the two is used, so that the whole reference
  // size fits on the screen.
  canvas.SetReference({960, 640}, 1);
  EXPECT_NEAR(canvas.Scale(), 1080 / 640.0f, 1e-4f);
  EXPECT_NEAR(panel.Rect().height, 640, 0.01f);
  EXPECT_NEAR(panel.Rect().width, 1920 / canvas.Scale(), 0.01f);
  canvas.SetReference({960, 640}, 0);
  EXPECT_NEAR(panel.Rect().width, 960, 0.01f);
  canvas.SetReference({960, 640});  // by height, because the screen is wider than that
  EXPECT_NEAR(panel.Rect().height, 640, 0.01f);
  // Now the height would give 1080 / 360 = 3, so the width decides with 2.
  canvas.SetReference({960, 360});
  EXPECT_NEAR(panel.Rect().width, 960, 0.01f);
  canvas.SetScale(2);
  EXPECT_EQ(panel.Rect().Size(), Vec2(960, 540));
  EXPECT_EQ(panel.ScreenRect().Size(), Vec2(1920, 1080));
}

TEST_F(LayoutTest, TurnedAndScaledWidgetsKeepTheirPivot) {
  Image& needle = canvas.Child<Image>("needle");
  needle.place = {Anchor::BottomLeft, {100, 100}, {10, 50}};
  // The pivot is the bottom left corner, at (100, 100). Scaled, the needle is 20 wide and 100
  // high. A quarter turn clockwise lays its height to the right and its width downwards, so it
  // covers y from 80 to 100.
  needle.Owner().SetLocalEulerAngles({0, 0, -90});
  needle.Owner().SetLocalScale({2, 2, 1});
  const Rect screen = needle.ScreenRect();
  EXPECT_NEAR(screen.x, 100, 0.01f);
  EXPECT_NEAR(screen.y, 80, 0.01f);
  EXPECT_NEAR(screen.width, 100, 0.01f);
  EXPECT_NEAR(screen.height, 20, 0.01f);
}

TEST_F(LayoutTest, PlacesThatArentFiniteAreRefused) {
  Image& panel = canvas.Child<Image>("panel");
  panel.place = {Anchor::BottomLeft, {10, 10}, {100, 100}};
  EXPECT_EQ(panel.ScreenRect().width, 100);
  // A NaN would spread to everything calculated from this size, so the panel keeps its last good
  // width.
  panel.place.size.x = std::numeric_limits<float>::quiet_NaN();
  EXPECT_EQ(panel.ScreenRect().width, 100);
}

TEST_F(LayoutTest, ARowSkipsHiddenAndDestroyedChildren) {
  Row& row = canvas.Child<Row>("row");
  row.spacing = 10, row.insets = {.left = 5, .right = 5, .top = 1, .bottom = 1};
  row.With<FitToContent>();
  std::vector<Image*> tiles;
  for (int i = 0; i < 6; ++i) {
    tiles.push_back(&row.Owner().AddChild("tile").Add<Image>());
    tiles.back()->place = {Anchor::Center, {0, 0}, {100, 50}};
  }
  // Of the six tiles, the row places 5, 1 and 4, in this order: 0 is hidden, 2 is left out because
  // of its LayoutElement, 3 is destroyed, and 5 has moved forward.
  tiles[0]->Owner().SetActive(false);
  tiles[2]->With<LayoutElement>();
  Destroy(&tiles[3]->Owner());
  tiles[5]->Owner().SetSiblingIndex(1);
  PlayFrame();
  // Positions are those of the tiles' centres, counted from the row's top left corner: the inset
  // of 5 and half a tile. Each further tile is 100 + 10 units to the right.
  EXPECT_EQ(tiles[5]->place.position, Vec2(5 + 50, -1 - 25));
  EXPECT_EQ(tiles[1]->place.position, Vec2(5 + 110 + 50, -1 - 25));
  EXPECT_EQ(tiles[4]->place.position, Vec2(5 + 220 + 50, -1 - 25));
  EXPECT_EQ(row.Rect().Size(), Vec2(5 + 3 * 100 + 2 * 10 + 5, 52));
}

TEST_F(LayoutTest, AChildAsWideAsHalfARowKeepsThatWidth) {
  Row& row = canvas.Child<Row>("row");
  row.place = {Anchor::TopLeft, {0, 0}, {400, 100}};
  Image& half = row.Child<Image>("half");
  // The width comes from the anchors alone, 0.5 * 400 = 200. A row that looked only at the size
  // would see a width of 0.
  half.place = {{0, 1}, {0.5f, 1}, {0.5f, 0.5f}, {0, 0}, {0, 50}};
  PlayFrame();
  EXPECT_EQ(half.Rect().Size(), Vec2(200, 50));
}

TEST_F(LayoutTest, NestedSizesAreCalculatedInOneFrame) {
  Column& column = canvas.Child<Column>("column");
  column.With<FitToContent>();
  for (const char* text : {"1234", "12345678"}) {
    Text& line = column.Owner().AddChild("line").Add<Text>();
    line.text = text, line.size = 10;
    line.With<FitToContent>();
  }
  PlayFrame();
  EXPECT_NEAR(column.Rect().width, 40, 0.01f);
  EXPECT_NEAR(column.Rect().height, 24, 0.01f);
}

TEST_F(LayoutTest, ALongListCanBeScrolledToAPosition) {
  const auto fill = [](ScrollView& view, Vec2 tileSize) {
    for (int i = 0; i < 10; ++i) PlaceOf(view.content->AddChild("tile")) = {Anchor::Center, {0, 0}, tileSize};
    PlayFrame();
    return view.content->Children()[3];  // this tile is between 300 and 400
  };
  ScrollView& tall = canvas.Child<ScrollView>("tall");
  tall.place = {Anchor::TopLeft, {0, 0}, {100, 400}};
  tall.MakeColumn();
  SceneObject* tile = fill(tall, {100, 100});
  EXPECT_EQ(PositionIn(*tall.content, *tile), Vec2(50, -350));
  EXPECT_EQ(tall.ContentSize().y, 1000);
  // The content is stretched over the view, so its size is only what it has beyond the view's 400
  // units.
  EXPECT_EQ(PlaceOf(*tall.content).size.y, 600);
  // 1 is the top and 0 the bottom. The view moves down by (1 - 0.54) * 600 = 276 units, and the
  // tile begins at 300.
  tall.SetVerticalPosition(0.54f);
  EXPECT_NEAR(tall.VerticalPosition(), 0.54f, 1e-5f);
  // The view's top edge is 24 units above the tile.
  EXPECT_NEAR(ScreenRectOf(*tile).Max().y, tall.ScreenRect().Max().y - 24, 0.01f);

  ScrollView& wide = canvas.Child<ScrollView>("wide");
  wide.place = {Anchor::TopLeft, {0, 0}, {400, 100}};
  wide.MakeRow();
  tile = fill(wide, {100, 100});
  EXPECT_EQ(PositionIn(*wide.content, *tile).x, 350);
  // Half of the 600 hidden units is 300, exactly where the tile begins.
  wide.SetHorizontalPosition(0.5f);
  EXPECT_NEAR(wide.HorizontalPosition(), 0.5f, 1e-5f);
  EXPECT_NEAR(ScreenRectOf(*tile).x, wide.ScreenRect().x, 0.01f);
}

TEST_F(LayoutTest, AListRaisesAnEventWhenItMovesOrChangesItsSize) {
  ScrollView& list = canvas.Child<ScrollView>("list");
  list.place = {Anchor::TopLeft, {0, 0}, {400, 100}};
  list.MakeRow();
  std::vector<float> told;
  list.OnChanged.Add([&](Ref<ScrollView> view) { told.push_back(view->HorizontalPosition()); });
  for (int i = 0; i < 3; ++i) PlaceOf(list.content->AddChild("tile")) = {Anchor::Center, {0, 0}, {100, 100}};
  PlayFrame();
  list.SetHorizontalPosition(1);  // all of it fits, so it can't scroll
  EXPECT_EQ(list.HorizontalPosition(), 0);
  EXPECT_THAT(told, ElementsAre());

  for (int i = 0; i < 3; ++i) PlaceOf(list.content->AddChild("tile")) = {Anchor::Center, {0, 0}, {100, 100}};
  PlayFrame();
  // The frame before has already told 0, because the content grew to 600. A disabled list can
  // still be moved by code: 7 is limited to 1, and setting 1 again changes nothing, so one event
  // follows.
  list.SetEnabled(false);
  list.SetHorizontalPosition(7);
  list.SetHorizontalPosition(1);
  EXPECT_THAT(told, ElementsAre(0, 1));

  // The content is shorter again, so the view returns to the start.
  list.SetEnabled(true);
  for (int i = 0; i < 3; ++i) Destroy(list.content->Children()[i]);
  PlayFrame();
  EXPECT_EQ(PlaceOf(*list.content).position.x, 0);
  EXPECT_THAT(told, ElementsAre(0, 1, 0));
}

TEST_F(LayoutTest, PageStripsTurnPages) {
  PageStrip& strip = canvas.Child<PageStrip>("strip");
  strip.place = {Anchor::TopLeft, {0, 0}, {400, 100}};
  strip.Owner().SetActive(false);
  std::vector<SceneObject*> pages;
  for (int i = 0; i < 3; ++i) {
    pages.push_back(&Create("page"));
    PlaceOf(*pages.back()) = {Anchor::Center, {0, 0}, {400, 100}};
    strip.AddPage(*pages.back());
  }
  EXPECT_FALSE(strip.Ready());
  EXPECT_EQ(strip.PageCount(), 3);
  strip.Owner().SetActive(true);
  // The strip has only just been activated and hasn't had a frame yet, but this step must not get
  // lost.
  strip.Next();
  Play(2);
  EXPECT_TRUE(strip.Ready());
  EXPECT_EQ(strip.CurrentPage(), pages[1]);
  EXPECT_EQ(ScreenRectOf(*pages[1]).x, 0);

  // The current page stays the same although its index falls from 1 to 0.
  strip.RemovePage(*pages[0]);
  EXPECT_EQ(strip.CurrentPage(), pages[1]);
  // An index beyond the end leads to the last page. The index changes at once, while the pages
  // still need time to move.
  strip.GoTo(9);
  EXPECT_EQ(strip.CurrentIndex(), 1);
  Play(2);
  EXPECT_EQ(ScreenRectOf(*pages[2]).x, 0);
}

TEST_F(LayoutTest, LabelsLastOneFrame) {
  FrameLabel({10, 20, 100, 30}, "AFK detected.", Color::Red);
  FrameLabel({10, 60, 100, 30}, "Kit", Color::White, true);
  ASSERT_EQ(FrameLabels().size(), 2u);
  EXPECT_EQ(FrameLabels()[1].text, "Kit");
  PlayFrame();
  EXPECT_TRUE(FrameLabels().empty());
}

TEST_F(LayoutTest, ShownObjectsAreSortedFromBackToFront) {
  // This canvas was created first but has the higher order, so the other one must be visited
  // before it.
  canvas.order = 3;
  Canvas& behind = Create("Behind").Add<Canvas>();
  behind.Child<Image>("picture");
  CanvasGroup& group = canvas.Child<CanvasGroup>("group");
  group.opacity = 0.5f;
  Mask& mask = group.Child<Mask>("mask");
  mask.place = {Anchor::BottomLeft, {0, 0}, {100, 100}};
  mask.With<CanvasGroup>().opacity = 0.5f;
  mask.Child<Image>("inside").place = {Anchor::BottomLeft, {50, 50}, {100, 100}};
  canvas.Child<Text>("last");
  std::vector<std::string> names;
  EachShown([&](const ShownObject& shown) {
    names.push_back(shown.object.name);
    if (shown.object.name != "inside") return;
    // Opacities multiply down the tree, 0.5 * 0.5. The clip is the mask's rectangle, although the
    // image reaches beyond it to 150.
    EXPECT_EQ(shown.opacity, 0.25f);
    EXPECT_EQ(shown.clip, (Rect{0, 0, 100, 100}));
  });
  EXPECT_THAT(names, ElementsAre("Behind", "picture", "Menu", "group", "mask", "inside", "last"));
}

}
