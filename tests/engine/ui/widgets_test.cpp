// Widgets, used through pointer and keys as players do.
#include "engine/ui/widgets.h"

#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/pointer.h"
#include "engine/ui/steps.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

using testing::ElementsAre;

// Buttons made here write their names to heard when clicked, so a test can compare which clicks
// arrived, and in which order.
class WidgetTest : public WorldTest {
 protected:
  Canvas& canvas = Create("Menu").Add<Canvas>();

  template <class T>
  T& Make(const std::string& name, const Place& place, const Widget* parent = nullptr) {
    T& widget = (parent ? *parent : canvas).Child<T>(name);
    widget.place = place;
    return widget;
  }
  // The position is that of the bottom left corner. A button at (100, 100) reaches to (300, 180),
  // which the points used in the tests rely on.
  Button& MakeButton(const std::string& name, Vec2 position) {
    Button& button = Make<Button>(name, {Anchor::BottomLeft, position, {200, 80}});
    button.OnClick.Add([this, name] { heard.push_back(name); });
    return button;
  }
  std::vector<std::string> heard;
};

TEST_F(WidgetTest, OnlyTheTopmostButtonIsPressed) {
  Button& below = MakeButton("below", {100, 100});
  Button& aside = MakeButton("aside", {600, 100});
  Image& cover = Make<Image>("cover", {Anchor::BottomLeft, {50, 50}, {300, 200}});
  // It fills the canvas and lies above all buttons. If texts caught taps, no button could be
  // pressed here.
  Make<Text>("title", Place::Fill()).text = "Over everything, and never in the way";

  Tap(below);
  Tap(aside);
  EXPECT_THAT(heard, ElementsAre("aside"));

  cover.Owner().SetActive(false);
  Tap(below);
  EXPECT_THAT(heard, ElementsAre("aside", "below"));

  // A canvas with a higher order covers it, too, except where its masks cut it off.
  Canvas& popup = Create("Popup").Add<Canvas>();
  popup.order = 5;
  Mask& mask = popup.Child<Mask>("mask");
  mask.place = {Anchor::BottomLeft, {0, 0}, {400, 400}};
  // The plate reaches over both buttons, but the mask ends at x = 400. So it covers "below", and
  // "aside", which begins at 600, stays free.
  mask.Child<Image>("plate").place = {Anchor::BottomLeft, {0, 0}, {1900, 400}};
  Tap(below);
  Tap(aside);
  EXPECT_THAT(heard, ElementsAre("aside", "below", "aside"));
}

TEST_F(WidgetTest, ADisabledButtonStillCatchesTaps) {
  Button& behind = MakeButton("behind", {100, 100});
  Button& front = MakeButton("front", {100, 100});
  // It must not let the tap through, or players would press something they can't see. So neither
  // button is heard.
  front.interactable = false;
  Tap(behind);
  EXPECT_THAT(heard, ElementsAre());
  // A click made by code doesn't ask whether the button is interactable.
  front.Click();
  EXPECT_THAT(heard, ElementsAre("front"));
  // Once the component itself is disabled, the button no longer catches taps, and the one behind
  // gets them.
  front.SetEnabled(false);
  Tap(behind);
  EXPECT_THAT(heard, ElementsAre("front", "behind"));
}

TEST_F(WidgetTest, AllWidgetsOfAnObjectReceiveATap) {
  Button& button = MakeButton("battle", {100, 100});
  // The image is on the same object as the button and was added after it, which is also the order
  // in which they hear the tap.
  Image& face = button.With<Image>();
  face.OnTapped.Add([this](const PointerEvent&) { heard.push_back("click sound"); });
  button.Child<Image>("icon");  // it covers the button, but has no reaction to taps
  Tap(button);
  EXPECT_THAT(heard, ElementsAre("battle", "click sound"));
}

TEST_F(WidgetTest, ATouchRaisesItsEventsInOrder) {
  Widget& area = Make<Widget>("area", {Anchor::BottomLeft, {100, 100}, {100, 100}});
  Vec2 moved{0};
  // Adds "after drag" to the name when the event says so, which shows that the mark is already set
  // when a drag starts and stays until it ends.
  const auto hear = [this](Event<PointerEvent>& event, const char* name) {
    event.Add([this, name](const PointerEvent& told) {
      heard.push_back(name + std::string(told.wasDragged ? " after drag" : ""));
    });
  };
  hear(area.OnEnter, "enter"), hear(area.OnLeave, "leave"), hear(area.OnDown, "down"), hear(area.OnUp, "up");
  hear(area.OnTapped, "tapped"), hear(area.OnDragStarted, "start"), hear(area.OnDragEnded, "end");
  area.OnDragged.Add([&](const PointerEvent& told) { moved += told.movement; });

  Input::FeedTouch(0, true, {150, 150});
  PlayFrame();
  EXPECT_THAT(heard, ElementsAre("enter", "down"));
  // A finger that is lifted is nowhere, so the touch also leaves the widget. A mouse would stay
  // over it.
  Input::FeedTouch(0, false, {150, 150});
  PlayFrame();
  EXPECT_THAT(heard, ElementsAre("enter", "down", "up", "tapped", "leave"));

  // A drag continues outside the widget, and no movement is lost.
  heard.clear();
  Drag(area, {300, 40});
  EXPECT_THAT(heard,
              ElementsAre("enter", "down", "leave", "start after drag", "up after drag", "end after drag"));
  // The sum includes the first part of the way, before the movement was long enough to count as a
  // drag.
  EXPECT_NEAR(moved.x, 300, 0.01f);
  EXPECT_NEAR(moved.y, 40, 0.01f);
}

TEST_F(WidgetTest, HoveringAndClicksBetweenTwoFramesAreNoticed) {
  Button& button = MakeButton("battle", {100, 100});
  button.OnEnter.Add([this](const PointerEvent&) { heard.push_back("enter"); });
  button.OnLeave.Add([this](const PointerEvent&) { heard.push_back("leave"); });
  Input::FeedPointer({150, 150});
  PlayFrame();
  EXPECT_TRUE(Pointer::IsOver(button.Owner()));
  // Press, release and the way to another place all happen before the next frame. The click still
  // counts, because both ends of it were on the button, and it comes before the pointer leaves.
  Input::FeedKey(Key::MouseLeft, true);
  Input::FeedKey(Key::MouseLeft, false);
  Input::FeedPointer({800, 800});
  PlayFrame();
  EXPECT_FALSE(Pointer::IsDown(button.Owner()));
  PlayFrame();
  EXPECT_THAT(heard, ElementsAre("enter", "battle", "leave"));
}

TEST_F(WidgetTest, ADragBeginsWhereTheMouseWasPressed) {
  // On a large screen, too, a drag must start after a short movement.
  Screen::SetSize({3840, 2160});
  Widget& area = Make<Widget>("area", {Anchor::BottomLeft, {100, 100}, {400, 400}});
  Vec2 moved{0};
  // Starts as true, so the last check fails if no tap arrives at all.
  bool wasDragged = true;
  area.OnDragged.Add([&](const PointerEvent& told) { moved += told.movement; });
  area.OnTapped.Add([&](const PointerEvent& told) { wasDragged = told.wasDragged; });
  Input::FeedPointer({220, 300});
  PlayFrame();
  Input::FeedPointer({300, 300});  // the mouse is still moving when it is pressed
  Input::FeedKey(Key::MouseLeft, true);
  PlayFrame();
  Input::FeedPointer({315, 300});
  PlayFrame();
  // Counted from the press at 300. Counted from the place in the last frame, 220, it would be 95.
  EXPECT_EQ(moved, Vec2(15, 0));
  // Something that can be both turned and tapped, such as the player's figure, is still tapped.
  Input::FeedKey(Key::MouseLeft, false);
  PlayFrame();
  EXPECT_FALSE(wasDragged);
}

// At ten frames a second, whole gestures fit between two of them.
TEST_F(WidgetTest, MouseGesturesWithinOneFrameCountWhereTheyWereMade) {
  Button& first = MakeButton("first", {100, 100});
  MakeButton("second", {400, 100});
  Slider& slider = Make<Slider>("volume", {Anchor::BottomLeft, {100, 300}, {100, 20}});
  PageStrip& strip = Make<PageStrip>("offers", {Anchor::BottomLeft, {100, 400}, {400, 100}});
  for (int i = 0; i < 3; ++i) {
    SceneObject& page = Create("page");
    With<Image>(page).place = {Anchor::Center, {0, 0}, {400, 100}};
    strip.AddPage(page);
  }
  Play(0.1f);
  const auto press = [](bool down, Vec2 position) {
    Input::FeedPointer(position);
    Input::FeedKey(Key::MouseLeft, down);
  };
  const Vec2 onFirst{150, 150}, onSecond{450, 150}, beside{800, 800};

  press(true, onFirst), press(false, beside);  // the player has changed their mind
  PlayFrame();
  EXPECT_THAT(heard, ElementsAre());
  EXPECT_FALSE(Pointer::IsOver(first.Owner()));

  press(true, onFirst);
  PlayFrame();
  // Two different clicks share this frame: the end of the first and the beginning of the second.
  // Neither may replace the other.
  press(false, onFirst), press(true, onSecond);
  PlayFrame();
  press(false, onSecond);
  PlayFrame();
  EXPECT_THAT(heard, ElementsAre("first", "second"));

  heard.clear();
  // Five clicks in one frame count as one, since the player hasn't yet seen an answer to the
  // first.
  for (int i = 0; i < 5; ++i) press(true, onFirst), press(false, onFirst);  // nothing seems to happen
  PlayFrame();
  EXPECT_THAT(heard, ElementsAre("first"));

  press(true, {120, 310}), press(false, {170, 310});
  PlayFrame();
  // The value follows the place of the release, not that of the press: (170 - 100) / 100 = 0.7.
  EXPECT_FLOAT_EQ(slider.Value(), 0.7f);

  // The drag of 100 units is a quarter of a page, and enough to turn it.
  press(true, {400, 450}), press(false, {300, 450});
  PlayFrame();
  EXPECT_EQ(strip.CurrentIndex(), 1);
}

TEST_F(WidgetTest, TheSecondClickOfADoubleClickOnlyHitsTheSameControl) {
  // The first point is on both "first" and "below", which lie on top of each other. The second is
  // only 40 units away, but on "beside".
  const Vec2 place{280, 120}, beside{320, 120};
  struct Case {
    const char* name;
    std::function<void(Button& first)> answer;  // what the first click does
    std::vector<float> pauses;                  // in seconds; another click follows each of them
    Vec2 place;                                 // of these clicks
    std::vector<std::string> heard;
    bool isPrice = false;
  };
  const auto nothing = [](Button&) {};
  const auto close = [](Button& first) { first.Owner().SetActive(false); };
  // The rows that close a popup show two conditions for a click that would hit another control in
  // the same place. After 0.4 s it is still ignored, after 0.6 s it counts. With pauses of 0.3 s
  // the third click counts, but with pauses of 0.2 s even the fifth doesn't, 0.8 s after the
  // first, because each follows too soon after the one before. A neighbour is hit on purpose and
  // always counts, and so does whatever the player has scrolled there. For a price, the same
  // control is protected as well.
  const Case cases[]{
      {"the next page",
       [](Button& first) { first.Child<Text>("number").text = "2"; },
       {0.1f, 0.1f},
       place,
       {"first", "first", "first"}},
      {"a neighbour", nothing, {0.1f}, beside, {"first", "beside"}},
      {"a neighbour of a control that disappears", close, {0.1f}, beside, {"first", "beside"}},
      {"a popup closes", close, {0.4f}, place, {"first"}},
      {"a row moves up", [](Button& first) { first.place.position.y += 80; }, {0.1f}, place, {"first"}},
      {"the player scrolls",
       [](Button& first) {
         first.place.position.y += 80;
         Input::FeedWheel(-1);
       },
       {0.1f},
       place,
       {"first", "below"}},
      {"impatient clicks", close, {0.2f, 0.2f, 0.2f, 0.2f}, place, {"first"}},
      {"three clicks a second", close, {0.3f, 0.3f}, place, {"first", "below"}},
      {"two clicks", close, {0.6f}, place, {"first", "below"}},
      {"an ignored click is repeated", close, {0.3f, 0.4f}, place, {"first", "below"}},
      {"a price", nothing, {0.2f, 0.4f}, place, {"first", "first"}, true},
      {"impatient clicks on a price", nothing, {0.2f, 0.2f, 0.2f, 0.2f}, place, {"first"}, true},
  };
  const auto click = [](Vec2 at) {
    for (const bool isDown : {true, false}) {
      Input::FeedTouch(0, isDown, at);
      PlayFrame();
    }
  };
  for (const Case& one : cases) {
    MakeButton("below", {100, 100});
    MakeButton("beside", {300, 100});
    // Made last, so it covers "below" until the answer hides or moves it.
    Button& first = MakeButton("first", {100, 100});
    // Added after the handler of MakeButton, so the name is heard before the answer takes effect.
    first.OnClick.Add([&] { one.answer(first); });
    if (one.isPrice) first.With<Priced>();
    // Keeps the last click of the case before from counting as the first half of a double click.
    Play(0.6f);
    click(place);
    for (const float pause : one.pauses) {
      Play(pause);
      click(one.place);
    }
    EXPECT_EQ(std::exchange(heard, {}), one.heard) << one.name;
    // Destroyed at once, so the next case starts without old buttons in the same places. The
    // handler above, which refers to this round's variables, goes with them.
    for (const char* name : {"below", "beside", "first"}) DestroyNow(canvas.Owner().FindChild(name));
  }
}

TEST_F(WidgetTest, ADoubleClickDoesntCloseAPopupThatHasJustAppeared) {
  Button& close = MakeButton("close", {100, 100});
  close.With<Deliberate>();
  Play(0.1f);
  // A drag of no length is a quick press, without the delay of Tap. The two come about 0.1 s and
  // 0.4 s after the button has appeared, both too early for a control marked as Deliberate.
  for (int click = 0; click < 2; ++click, Play(0.3f)) Drag(close, {0, 0});
  EXPECT_THAT(heard, ElementsAre());
}

TEST_F(WidgetTest, ShotsDontPressThePageThatOpensMeanwhile) {
  const auto click = [] {
    for (const bool isDown : {true, false}) {
      Input::FeedKey(Key::MouseLeft, isDown);
      Play(0.1f);
    }
  };
  Input::FeedPointer({200, 140});
  // While the pointer is held, clicks belong to the match. The button appears just afterwards,
  // right under the pointer, and the next click is taken for one more shot. Only after a pause is
  // it pressed.
  Input::HoldPointer(true);
  click();
  Input::HoldPointer(false);
  MakeButton("quit", {100, 100});
  click();
  EXPECT_THAT(heard, ElementsAre());
  Play(0.3f);
  click();
  EXPECT_THAT(heard, ElementsAre("quit"));
}

TEST_F(WidgetTest, APressEndsWithoutATapWhenTheMatchBegins) {
  Button& button = MakeButton("leave", {100, 100});
  button.OnUp.Add([this](const PointerEvent&) { heard.push_back("up"); });
  button.OnDragged.Add([this](const PointerEvent&) { heard.push_back("drag"); });
  const auto hold = [](bool down, bool inMatch) {
    Input::FeedKey(Key::MouseLeft, down);
    Input::HoldPointer(inMatch);
    PlayFrame();
  };
  Input::FeedPointer({150, 150});
  hold(true, false);
  // The match takes the pointer during the press. The button hears "up", so that it doesn't stay
  // pressed, but no click.
  hold(true, true);
  EXPECT_THAT(heard, ElementsAre("up"));
  hold(false, true);
  hold(true, true);  // the player fires while the page appears again
  // The mouse button was already down when the pointer became free, so this is no press. Moving
  // and releasing it must raise neither a drag nor a tap.
  hold(true, false);
  Input::FeedPointer({200, 150});
  PlayFrame();
  hold(false, false);
  EXPECT_THAT(heard, ElementsAre("up"));
  Tap(button);
  EXPECT_THAT(heard, ElementsAre("up", "up", "leave"));
}

TEST_F(WidgetTest, AButtonDraggedInsideAListScrollsIt) {
  ScrollView& list = Make<ScrollView>("list", {Anchor::BottomLeft, {100, 100}, {400, 400}});
  list.MakeColumn();
  Button* first = nullptr;
  for (int i = 0; i < 10; ++i) {
    Button& row = list.content->AddChild("row").Add<Button>();
    row.place = {Anchor::TopLeft, {0, 0}, {400, 100}};
    row.OnClick.Add([this, i] { heard.push_back(std::to_string(i)); });
    if (!first) first = &row;
  }
  PlayFrame();
  EXPECT_EQ(list.VerticalPosition(), 1);

  // It looks pressed only while letting go would tap it.
  const Vec2 middle = first->ScreenRect().Centre();
  // At 10 units the press could still be a tap. At 40 it has become a drag of the list, and going
  // back to the start doesn't turn it into a tap again, so the release isn't heard either.
  for (const float way : {0.0f, 10.0f, 40.0f, 0.0f}) {
    Input::FeedTouch(0, true, middle + Vec2(0, way));
    PlayFrame();
    heard.push_back(Pointer::IsDown(first->Owner()) ? "pressed" : "free");
  }
  Input::FeedTouch(0, false, middle);
  PlayFrame();
  EXPECT_THAT(heard, ElementsAre("pressed", "pressed", "free", "free"));
  heard.clear();
  list.SetVerticalPosition(1);

  // The ten rows are 1000 units high and the view 400, so 60 of 600 hidden units move the position
  // from 1 to about 0.9.
  Drag(*first, {0, 60});
  EXPECT_THAT(heard, ElementsAre());
  EXPECT_LT(list.VerticalPosition(), 0.95f);
  EXPECT_GT(list.velocity.y, 0);  // the list continues to scroll
  const float released = list.VerticalPosition();
  // Long enough for the list to come to rest: it goes on in the same direction, then its velocity
  // must be exactly 0, not just small.
  Play(10);
  EXPECT_LT(list.VerticalPosition(), released);
  EXPECT_EQ(list.velocity, Vec2(0, 0));

  list.SetVerticalPosition(1);
  Tap(*first);
  EXPECT_THAT(heard, ElementsAre("0"));
  Screen::SetSize({3840, 2160});
  Drag(*first, {0, 20});  // less than 2 mm on such a screen, so it still counts as a tap
  EXPECT_THAT(heard, ElementsAre("0", "0"));
}

TEST_F(WidgetTest, AFlickTurnsOnePage) {
  PageStrip& strip = Make<PageStrip>("offers", {Anchor::BottomLeft, {100, 100}, {400, 100}});
  for (int i = 0; i < 4; ++i) {
    SceneObject& page = Create("page");
    With<Image>(page).place = {Anchor::Center, {0, 0}, {400, 100}};
    strip.AddPage(page);
  }
  Play(0.1f);
  // A fifth of the page's width is enough for a quick drag.
  Drag(strip, {-80, 0});
  EXPECT_EQ(strip.CurrentIndex(), 1);
  Play(2);
  EXPECT_EQ(ScreenRectOf(*strip.CurrentPage()).x, 100);
  Drag(strip, {250, 0});
  EXPECT_EQ(strip.CurrentIndex(), 0);
  Play(2);

  // The wheel turns one page at a time, too, even on a slow machine.
  Input::FeedPointer(strip.ScreenRect().Centre());
  for (const int page : {1, 2, 3, 2, 1, 0}) {
    const float notch = page > strip.CurrentIndex() ? -1 : 1;
    // Three notches in successive frames are one turn of the wheel, so they must turn one page,
    // not three. Odd pages are tried with short frames, even ones with frames of 0.1 s.
    for (int i = 0; i < 3; ++i) {
      Input::FeedWheel(notch);
      Frame::Run(page % 2 ? Frame::kPhysicsStep : 0.1f);
    }
    Play(2);
    EXPECT_EQ(strip.CurrentIndex(), page);
  }

  // While a finger rests on it, the strip stays where it was moved.
  const Vec2 middle = strip.ScreenRect().Centre();
  for (const float way : {0.0f, 60.0f, 150.0f}) {
    Input::FeedTouch(0, true, middle - Vec2(way, 0));
    PlayFrame();
  }
  const float drawn = ScreenRectOf(*strip.CurrentPage()).x;
  // The page began at 100 and has followed the finger by more than 50 units. The touch isn't fed
  // again, so it goes on, and the strip must not slide back to a page.
  EXPECT_LT(drawn, 50);
  Play(0.5f);
  EXPECT_EQ(ScreenRectOf(*strip.CurrentPage()).x, drawn);
}

TEST_F(WidgetTest, ASlidersHandlerMayChangeItsValue) {
  Slider& slider = Make<Slider>("volume", {Anchor::BottomLeft, {100, 100}, {100, 20}});
  slider.SetRange(0, 100);
  slider.OnChanged.Add([&](float value) {
    heard.push_back(std::to_string(static_cast<int>(value)));
    EXPECT_EQ(value, slider.Value());
    // The tap in the middle gives 50, which becomes floor(2.5) * 20 = 40. This raises the event
    // again from inside itself. The second round sets 40 once more, which changes nothing, and so
    // the recursion ends.
    slider.SetValue(std::floor(value / 20) * 20);
  });
  slider.OnChanged.Add(
      [&](float value) { heard.push_back("then " + std::to_string(static_cast<int>(value))); });
  Tap(slider);
  EXPECT_EQ(slider.Value(), 40);
  // The inner event is finished before the outer one goes on, so the second handler hears 40 first
  // and 50 last, although the slider is at 40. A handler that needs the current value must ask the
  // slider.
  EXPECT_THAT(heard, ElementsAre("50", "40", "then 40", "then 50"));
}

TEST_F(WidgetTest, OnlyOneToggleInAGroupIsOn) {
  ToggleGroup& group = Make<ToggleGroup>("dots", Place::Fill());
  std::vector<Toggle*> dots;
  for (int i = 0; i < 3; ++i) {
    Toggle& dot = Make<Toggle>("dot" + std::to_string(i),
                               {Anchor::BottomLeft, {100.0f * static_cast<float>(i), 0}, {50, 50}}, &group);
    dot.SetGroup(&group);
    // Counts the toggles that are on at the moment of the event. It is 1 even when one goes off,
    // so the group has to change both toggles before it raises the first event.
    dot.OnChanged.Add([this, i, &group](bool on) {
      const int count = static_cast<int>(std::count_if(group.Toggles().begin(), group.Toggles().end(),
                                                       [](auto& dot) { return dot->IsOn(); }));
      heard.push_back(std::to_string(i) + (on ? " on" : " off") + " of " + std::to_string(count));
    });
    dots.push_back(&dot);
  }
  dots[0]->SetOn(true);
  Tap(*dots[2]);
  // A tap on the toggle that is on must not leave the group without one. As nothing changes, there
  // is no event for it, nor for the call below.
  Tap(*dots[2]);  // it stays on
  dots[2]->SetOn(true);
  EXPECT_THAT(heard, ElementsAre("0 on of 1", "0 off of 1", "2 on of 1"));
  EXPECT_EQ(group.On(), dots[2]);
}

TEST_F(WidgetTest, EscapeCancelsAnEditAndPressingElsewhereEndsIt) {
  InputField& field = Make<InputField>("nickname", {Anchor::BottomLeft, {100, 100}, {400, 60}});
  Button& aside = MakeButton("aside", {900, 100});
  field.text = "Guest";
  // Empties the field when an edit begins. Escape must therefore bring back the text from before
  // this handler ran.
  field.OnPressed.Add([&] { field.text.clear(); });
  field.OnEditEnded.Add(
      [&](const std::string& text) { heard.push_back((field.Cancelled() ? "x " : "") + text); });

  // The first backspace has to remove the whole "ë", which takes two bytes in UTF-8, and the
  // second the "o" before it.
  Type(&field, "Zoë\b\bo");
  EXPECT_EQ(field.text, "Zo");
  Type(&field, "nobody", Key::Escape);
  EXPECT_EQ(field.text, "Zo");
  EXPECT_FALSE(field.Focused());

  Tap(field);
  Input::FeedText("Max");
  // Pressing elsewhere ends the edit before the button hears its click, so a handler of the button
  // can already use the new text.
  Tap(aside);
  EXPECT_THAT(heard, ElementsAre("Zo", "x Zo", "Max", "aside"));

  field.readOnly = true;
  Type(&field, "more");
  EXPECT_EQ(field.text, "Max");
}

TEST_F(WidgetTest, TypingReplacesASelectedText) {
  InputField& field = Make<InputField>("nickname", {Anchor::BottomLeft, {100, 100}, {400, 60}});
  const auto typeOver = [&](std::string_view typed) {
    field.text = "Guest";
    field.SelectAll();
    Input::FeedText(typed);
    PlayFrame();
    return field.text;
  };
  // Typing nothing keeps the selected text. Any letter replaces all of it, and one backspace
  // deletes all of it.
  EXPECT_EQ(typeOver(""), "Guest");
  EXPECT_EQ(typeOver("Zoë"), "Zoë");
  EXPECT_EQ(typeOver("\b"), "");
  field.text = "Guest";
  Input::FeedText("s");
  PlayFrame();
  EXPECT_EQ(field.text, "Guests") << "the text was only selected at first";
}

TEST_F(WidgetTest, ATapOnAChildReachesItsButton) {
  Button& tile = MakeButton("tile", {100, 100});
  Image& badge = tile.Child<Image>("badge");
  badge.place = {Anchor::TopRight, {60, 60}, {40, 40}};  // partly outside the button
  // The badge's centre is at (340, 220), beyond the button's corner at (300, 180). It has no
  // reaction of its own, so the tap goes up to its parent, wherever that is on the screen.
  Tap(badge);
  EXPECT_THAT(heard, ElementsAre("tile"));
}

// Gets the point in units of the screen, not of the widget.
struct Sieve : HitFilter {
  bool Accepts(Vec2 point) const override { return point.x < 200; }
};

TEST_F(WidgetTest, AFilterCanRejectTaps) {
  Button& behind = MakeButton("behind", {150, 100});
  Button& front = MakeButton("front", {150, 100});
  front.With<Sieve>();
  // The middle of both buttons is at x = 250, which the filter rejects, so the tap falls through
  // to the one behind. At 180 the front button is still found.
  Tap(front);
  EXPECT_THAT(heard, ElementsAre("behind"));
  EXPECT_EQ(Pointer::ObjectAt({180, 110}), &front.Owner());
  (void)behind;
}

// Steps with a gamepad's directional pad.
class StepTest : public WidgetTest {
 protected:
  Button& MakeArea(const std::string& name, Rect area) {
    Button& button = Make<Button>(name, {Anchor::BottomLeft, area.Min(), area.Size()});
    button.With<Image>();
    return button;
  }
  // Gives the name of the control at the place where the step ends, or an empty string if there is
  // none.
  static std::string Step(Vec2 from, Vec2 direction) {
    const SceneObject* next = Pointer::ControlAt(StepFrom(from, direction));
    return next ? next->name : "";
  }
  static std::string Step(const Button& from, Vec2 direction) {
    return Step(from.ScreenRect().Centre(), direction);
  }
  static constexpr Vec2 kLeft{-1, 0}, kRight{1, 0}, kUp{0, 1}, kDown{0, -1};
};

TEST_F(StepTest, TheFirstStepAlsoFollowsItsDirection) {
  MakeArea("left", {100, 300, 200, 80});
  MakeArea("right", {700, 300, 200, 80});
  // "right" is only 100 units away and "left" 300, so the direction has to outweigh the distance.
  EXPECT_EQ(Step({600, 340}, kLeft), "left");
  EXPECT_EQ(Step({400, 340}, kRight), "right");
  EXPECT_EQ(Step({600, 340}, kUp), "right")
      << "there is nothing above, so the step must lead to the nearest control";
}

TEST_F(StepTest, AButtonInARowIsPreferredToTheBarAboveIt) {
  const Button& row = MakeArea("row", {100, 100, 900, 100});
  MakeArea("bar", {620, 210, 200, 80});
  const Button& unblock = MakeArea("unblock", {850, 110, 140, 80});
  // The bar is nearer to the row's middle, (550, 150), but lies above it. The other button is
  // inside the row itself and straight ahead, 300 units to the right.
  EXPECT_EQ(Step(row, kRight), "unblock");
  EXPECT_EQ(Step(unblock, kUp), "bar");
}

// In the friends list, the cross in a card's corner removes the friend without asking.
TEST_F(StepTest, StepsBetweenCardsSkipTheirCornerButtons) {
  const Button& card = MakeArea("card", {100, 100, 300, 500});
  MakeArea("cross", {300.01f, 500, 100, 100});  // on some screens, rounding leaves this gap
  const Button& last = MakeArea("last", {420, 100, 300, 500});
  const Button& lastCross = MakeArea("last cross", {620, 500, 100, 100});
  // The cross begins nearer, but belongs to the card that the step comes from. The gap makes it
  // stick out by 0.01, so a test for lying completely inside the card would miss it.
  EXPECT_EQ(Step(card, kRight), "last");
  // Nothing else is on this side, so the step stays where it is instead of choosing the corner
  // button.
  EXPECT_EQ(Step(last, kRight), "last");
  EXPECT_EQ(Step(last, kLeft), "card");
  EXPECT_EQ(Step(last, kUp), "last cross");
  // The first card's cross is exactly on this line, yet the step leads to the card. A cross can
  // only be reached on purpose, from its own card.
  EXPECT_EQ(Step(lastCross, kLeft), "card");
}

// As on the armour page, where the figure reaches below the tabs.
TEST_F(StepTest, ControlsStraightAheadArePreferredToThoseInACorner) {
  MakeArea("figure", {232, 24, 496, 444});
  MakeArea("tab", {640, 420, 142, 48});
  MakeArea("upgrade", {654, 97, 268, 55});
  // The tab begins 160 units to the right and the other button 174, so the tab is nearer in this
  // direction. But it is 150 units above the starting point, while the other is 118 below it.
  EXPECT_EQ(Step({480, 270}, kRight), "upgrade");
}

TEST_F(StepTest, StepsLeadThroughALongListAndOutOfIt) {
  // Shows three and a half of the fifteen rows, so most steps have to scroll the list as well.
  ScrollView& list = Make<ScrollView>("list", {Anchor::BottomLeft, {100, 300}, {400, 350}});
  list.MakeColumn();
  for (int i = 0; i < 15; ++i) {
    auto& row = Child<Button>(*list.content, "row " + std::to_string(i));
    row.place = {Anchor::Center, {0, 0}, {400, 100}};
    row.With<Mask>();
    row.OnClick.Add([this, i] { heard.push_back("row " + std::to_string(i)); });
  }
  Button& below = MakeButton("below", {200, 100});
  PlayFrame();
  Vec2 at = ScreenRectOf(*list.content->Children().front()).Centre();
  const auto step = [&](float down) {
    // The control is looked up only after a frame, when the list has scrolled, so the point must
    // already be where the row will be then.
    at = StepFrom(at, {0, -down});
    PlayFrame();
    return Pointer::ControlAt(at);
  };
  for (int i = 1; i < 15; ++i) {
    const SceneObject& row = *list.content->Children()[i];
    EXPECT_EQ(step(1), &row) << i;
    EXPECT_GE(ScreenRectOf(row).y, list.ScreenRect().y - 0.01f);  // the whole row is visible
    Drag(row, {0, 0});                                            // a quick press, which Tap would delay
    EXPECT_EQ(heard.back(), row.name) << "the list has scrolled the row to the place of the last press";
  }
  // Only the last row leads out of the list. The way back enters it at that same row and must pass
  // each of them again.
  EXPECT_EQ(step(1), &below.Owner());
  for (int i = 14; i >= 0; --i) EXPECT_EQ(step(-1), list.content->Children()[i]) << i;
}

}
