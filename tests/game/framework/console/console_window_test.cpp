/*
 * Works the console's window as a player would, with keys, touches and typed text, and checks what
 * is on the page. The fixture finds the input field, the scroll view and the page share by the
 * names of their objects, so renaming those breaks the tests. Input is fed first and then a frame
 * is played, because the window reacts during the frame. The "note" command keeps its last word,
 * which shows whether a line was run or just typed.
 */
#include "engine/scene/find.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "game/framework/console/console.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

class ConsoleWindowTest : public WorldTest {
 protected:
  ConsoleWindowTest() {
    Console::isConsoleAllowed = true;
    // The assigned word is also the command's reply, which is how "= one" gets onto the page.
    Console::RegisterCommand("note", [this](const auto& words) { return noted = words.back(); }, "");
  }
  static InputField& Field() { return *FindByName("input")->Get<InputField>(); }
  static ScrollView& View() { return *FindByName("scrollview")->Get<ScrollView>(); }
  static std::string Page() { return View().content->Get<Text>()->text; }
  static std::string Share() { return FindByName("pageamount")->Get<Text>()->text; }
  // The text gets a frame of its own so that it is in the field before the closing key arrives.
  static void Type(std::string_view text, Key end) {
    Input::FeedText(text);
    PlayFrame();
    Press(end);
  }
  // Puts all fingers down in one frame and lifts them in the next. Heights are shares of the
  // screen; the fingers stand at 0.2, 0.4 and 0.6 of its width.
  static void TouchWith(std::initializer_list<float> heights) {
    for (const bool down : {true, false}) {
      int id = 0;
      for (const float height : heights) {
        Input::FeedTouch(id, down, Screen::Size() * Vec2(0.2f * static_cast<float>(id + 1), height));
        ++id;
      }
      PlayFrame();
    }
  }
  std::string noted;
};

TEST_F(ConsoleWindowTest, OpensOnlyIfAllowed) {
  Console::isConsoleAllowed = false;
  Press(Key::BackQuote);
  EXPECT_FALSE(Console::IsOpen());
  Console::isConsoleAllowed = true;
  Press(Key::BackQuote);
  EXPECT_TRUE(Console::IsOpen());
  Press(Key::BackQuote);
  EXPECT_FALSE(Console::IsOpen());
}

TEST_F(ConsoleWindowTest, ThreeFingersInTheUpperHalfOpenAndCloseIt) {
  // A second passes first, so that the pause required between gestures can't be what keeps the
  // console shut. Only the finger at 0.4, in the lower half, is to blame.
  Play(1);
  TouchWith({0.9f, 0.8f, 0.4f});
  EXPECT_FALSE(Console::IsOpen());
  TouchWith({0.9f, 0.8f, 0.6f});
  EXPECT_TRUE(Console::IsOpen());
  TouchWith({0.9f, 0.8f, 0.6f});
  EXPECT_TRUE(Console::IsOpen()) << "the same gesture within a second must not close the console again";
  Play(1);
  TouchWith({0.9f, 0.8f, 0.6f});
  EXPECT_FALSE(Console::IsOpen());
}

TEST_F(ConsoleWindowTest, OnlyReturnRunsALine) {
  Press(Key::BackQuote);
  Type("note one", Key::Return);
  EXPECT_EQ(noted, "one");
  EXPECT_THAT(Page(), testing::HasSubstr(">>>> note one</color>\n<color=#00FFFF>= one\n"));
  Type("note two", Key::Return);
  EXPECT_EQ(noted, "two") << "the input field must keep the focus";

  // Escape, a tap outside the field and the back quote each end the typing without running the
  // line.
  Type("note three", Key::Escape);
  Tap(Field());
  Input::FeedText("note four");
  PlayFrame();
  Tap(View());
  EXPECT_EQ(Field().text, "");
  Tap(Field());
  Type("note five", Key::BackQuote);
  EXPECT_EQ(noted, "two");

  Press(Key::BackQuote);
  // The history holds just the lines that ran: Up gives "note two" and then "note one", and the
  // three abandoned lines don't appear.
  Press(Key::Up);
  EXPECT_EQ(Field().text, "note two");
  Press(Key::Up);
  Press(Key::Return);
  EXPECT_EQ(noted, "one");
}

TEST_F(ConsoleWindowTest, PagesOverlapByALineAndStayWhileThePlayerReads) {
  // Each line has 2500 characters and a numbered mark, so a page holds only a few and the marks
  // tell which.
  for (int i = 0; i < 12; ++i) Console::Log(std::string(2'500, 'x') + "<" + std::to_string(i) + ">");
  Press(Key::BackQuote);
  const auto has = [](int line) {
    return Page().find("<" + std::to_string(line) + ">") != std::string::npos;
  };
  EXPECT_TRUE(has(11) && has(9) && !has(7));
  EXPECT_EQ(Share(), "100%");
  EXPECT_EQ(View().VerticalPosition(), 0);

  // Escape leaves the input field, so that the brackets turn pages instead of being typed.
  Press(Key::Escape);
  Press(Key::LeftBracket);
  const std::string older = Page();
  EXPECT_TRUE(has(6) && !has(11));
  EXPECT_NE(Share(), "100%");
  // A new message must not move the page while an older one is being read.
  Console::Log("news");
  PlayFrame();
  EXPECT_EQ(Page(), older);
  for (int i = 0; i < 5; ++i) Press(Key::LeftBracket);
  EXPECT_THAT(Page(), testing::HasSubstr("Lumbrel Console"));
  // Nine steps forward are more than the six taken back, so the surplus must stay on the newest
  // page.
  for (int i = 0; i < 9; ++i) Press(Key::RightBracket);
  EXPECT_THAT(Page(), testing::HasSubstr("news"));

  Console::Clear();
  PlayFrame();
  EXPECT_EQ(Page() + Share(), "0%");
}

TEST_F(ConsoleWindowTest, ALineLongerThanAPageCanBePassed) {
  Console::Log("first");
  // This line alone is larger than a page. Paging must get past it in both directions and not stop
  // at it.
  Console::Log(std::string(20'000, 'x'));
  Console::Log("last");
  Press(Key::BackQuote);
  Press(Key::Escape);
  for (int i = 0; i < 3; ++i) Press(Key::LeftBracket);
  EXPECT_THAT(Page(), testing::HasSubstr("first"));
  for (int i = 0; i < 3; ++i) Press(Key::RightBracket);
  EXPECT_THAT(Page(), testing::HasSubstr("last"));
}

}
