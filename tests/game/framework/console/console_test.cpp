/*
 * Tests the console without its window. Text goes in through Log, through executed command lines
 * or through the engine's own log, and is read back from a message queue, the overlay or the log
 * file. Lines joins a queue's formatted messages so that a test can search them at once. The clock
 * in the messages stands at 12:30:00, which makes their text and the log file's name predictable,
 * but the file itself is awaited in real time.
 */
#include "game/framework/console/console.h"

#include "engine/scene/find.h"
#include "engine/storage/files.h"
#include "tests/support/world_test.h"

namespace {

class ConsoleTest : public WorldTest {
 protected:
  static std::string Lines(const std::string& queue = {}) {
    std::string all;
    for (const auto& message : Console::FindCustomQueue(queue)) all += message.ToString();
    return all;
  }
};

TEST_F(ConsoleTest, EachKindOfMessageHasItsFormat) {
  using Message = ConsoleMessage;
  using Type = Message::Type;
  // The first three kinds carry the time, the others don't. OUTPUT drops the outer line breaks and
  // marks each line, so "\na\nb\n" gives two marked lines. In the last row 0.5 of 255 is 127.5,
  // cut to 127, which is 7F.
  const std::pair<Message, std::string> cases[] = {
      {{"a", Type::NORMAL, Message::defaultColor}, "<color=#FFFFFF>[12:30:00] a</color>\n"},
      {{"a", Type::WARNING, Message::warningColor}, "<color=#FFEB04>* [12:30:00] a</color>\n"},
      {{"a", Type::ERROR, Message::errorColor}, "<color=#FF0000>** [12:30:00] a</color>\n"},
      {{"a", Type::SYSTEM, Message::systemColor}, "<color=#00FF00># a</color>\n"},
      {{"a", Type::INPUT, Message::inputColor}, "<color=#00FF00>>>> a</color>\n"},
      {{"\na\nb\n", Type::OUTPUT, Message::outputColor}, "<color=#00FFFF>= a\n= b\n</color>"},
      {{"a\n", Type::NORVEL, {0.5f, 0.5f, 0.5f, 1}}, "<color=#7F7F7F>*** a\n</color>"},
  };
  for (const auto& [message, form] : cases) EXPECT_EQ(message.ToString(), form);
}

TEST_F(ConsoleTest, CommandsWorkOnceRegistered) {
  const auto reply = [](std::string text) {
    return [text](const auto& words) { return text + words.back(); };
  };
  Console::RegisterCommand("greet", reply("Hello "), "Greets");
  // A name that is taken keeps its first command, so the reply below is still "Hello you".
  Console::RegisterCommand("greet", reply("Bye "), "Leaves");
  Console& console = *Console::Instance();
  console.ExecCMDInputString("  greet  you ");
  EXPECT_NE(Lines().find("= Hello you\n"), std::string::npos);
  Console::UnRegisterCommand("greet");
  // Removing a command that is already gone must do no harm.
  Console::UnRegisterCommand("greet");
  console.ExecCMDInputString("greet me");
  EXPECT_EQ(Lines().find("Hello me"), std::string::npos);
  // "greet me" ran after the command was removed and isn't in the history, so the first step back
  // gives the older line, with its spaces as typed. A further step back stays on it, and a step
  // forward returns to the text being edited.
  EXPECT_EQ(console._history.Fetch("edited", true), "  greet  you ");
  EXPECT_EQ(console._history.Fetch("", true), "  greet  you ");
  EXPECT_EQ(console._history.Fetch("edited", false), "edited");
}

TEST_F(ConsoleTest, AFailingCommandGivesNoReply) {
  // The exception must end up as a logged error and not leave ExecCMDInputString.
  Console::RegisterCommand(
      "fail", [](const auto&) -> std::optional<std::string> { throw std::runtime_error("broken"); }, "");
  ExpectError("broken");
  Console::Instance()->ExecCMDInputString("fail");
  for (const auto& message : Console::FindCustomQueue({}))
    EXPECT_NE(message.type, ConsoleMessage::Type::OUTPUT);
}

TEST_F(ConsoleTest, TheEnginesLogIsShownToo) {
  Console& console = *Console::Instance();
  const auto lastLine = [] { return Console::FindCustomQueue({}).back().ToString(); };
  // Counts the stack traces in the last line by their size tag. A first and a last position that
  // differ mean more than one, reported as 2.
  const auto traces = [&] {
    const std::string line = lastLine();
    return line.find("<size=9>") == line.npos ? 0 : line.find("<size=9>") == line.rfind("<size=9>") ? 1 : 2;
  };
  Log::Warning("careful");
  EXPECT_EQ(lastLine(), "<color=#FFEB04>*** careful\n</color>");
  ExpectError("broken");
  // An error has exactly one trace under both settings; a plain line has one only when
  // enableStackTrace is on.
  for (const bool everyTrace : {false, true}) {
    console.enableStackTrace = everyTrace;
    Log::Error("broken");
    EXPECT_EQ(traces(), 1);
    Log::Write("plain");
    EXPECT_EQ(traces(), everyTrace ? 1 : 0);
  }
}

TEST_F(ConsoleTest, TheOverlayShowsTheFrameRate) {
  Console& console = *Console::Instance();
  console.DrawFPS();
  console.fpsMode = 3;
  // Each stretch of play is long enough for a new measurement, so the two checks read different
  // ones.
  Play(0.55f);
  const Text& overlay = *FindByName("fps")->FindChild("text")->Get<Text>();
  EXPECT_THAT(overlay.text, testing::StartsWith("10;  MEM(TOTAL):"));  // the first measurement is too low
  Play(0.5f);
  EXPECT_THAT(overlay.text, testing::StartsWith("50;  "));
  EXPECT_THAT(overlay.text, testing::EndsWith(";  PING:0"));
}

TEST_F(ConsoleTest, QueuesAreLimitedAndSeparate) {
  // Of 5100 messages 5001 are kept. The queue is filled as "Net" and found as "net", so case
  // doesn't matter.
  for (int i = 0; i < 5100; ++i) Console::Log("x", "Net");
  EXPECT_EQ(Console::FindCustomQueue("net").size(), 5001u);
  Console::Clear();
  EXPECT_TRUE(Console::FindCustomQueue("net").empty());
}

TEST_F(ConsoleTest, LinesReachTheLogFile) {
  Console& console = *Console::Instance();
  console.StartAsyncWriteLog();
  for (int i = 0; i < 25; ++i) Console::Log("line " + std::to_string(i));
  const auto file = Files::PlayerFolder() / "Log" / "2024-05-17-12-30-00.log";
  const auto isThere = [&] { return Files::Read(file).value_or("").find("line 24") != std::string::npos; };
  // The lines are written in the background, so the file is polled for the last of them, for at
  // most 1200 times 50 ms, which is one minute.
  for (int i = 0; i < 1200 && !isThere(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(50));
  EXPECT_TRUE(isThere());
  console.StopAsyncWriteLog();
  EXPECT_FALSE(console.IsAsyncWritingLog());
}

TEST_F(ConsoleTest, LoggingDoesntRecreateADestroyedConsole) {
  Console::Log("a");
  DestroyNow(&Console::Instance()->Owner());
  Console::Log("b");
  // After the destruction Instance gives null as well, so callers have to expect that.
  EXPECT_EQ(Console::Instance(), nullptr);
}

}
