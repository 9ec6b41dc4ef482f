// Commands for the console itself and for the device.
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/picture/quality.h"
#include "engine/scene/application.h"
#include "engine/scene/scenes.h"
#include "engine/sound/audio_clip.h"
#include "engine/storage/files.h"
#include "engine/storage/picture.h"
#include "engine/storage/settings.h"
#include "game/commands/console_commands.h"
#include "game/framework/console/console.h"
#include "game/framework/texts/localization.h"
#include "services/analytics/analytics.h"
#include "services/device/device.h"

namespace {

// Sends a line to the console straight away, so a command can print many lines before it returns
// its one short reply.
void Report(const std::string& line) {
  Console::Log(line, Console::MessageType::OUTPUT);
}

// Lists the loaded resources of one type, largest first. `sizeOf` must return bytes: the division
// by 1 << 20 turns 4194304 into "4mb". The count covers everything held, even when `most` cuts the
// list shorter.
template <class T, class SizeOf>
void ReportSizes(const std::string& kind, std::size_t most, SizeOf sizeOf) {
  auto held = Resources::Held<T>();
  std::ranges::sort(held, std::greater(), sizeOf);
  Report(kind + " Count:" + ToText(held.size()));
  for (const auto& one : held | std::views::take(most))
    Report(one->Name() + Format(" : {0:#0.##}mb", static_cast<double>(sizeOf(one)) / (1 << 20)));
}

}

std::string CMDClear(const CommandWords&) {
  Console::Clear();
  return "clear";
}

// Removes everything stored through Settings, including the "enableStackTrace" value that
// CMDEnableStackTrace saves. The console's own flag in memory isn't touched here.
std::string CMDClearPrefs(const CommandWords&) {
  Settings::DeleteAll();
  return "Prefs Cleared";
}

std::string CMDSetAge(const CommandWords& words) {
  if (words.size() < 2) return " Use argument: age count \n Example: age 10";
  const auto age = NumberIn(words);
  // A word that isn't a number sends nothing to the analytics.
  if (!age) return "Age now is 0";
  const int year = Clock::Shared().Local().Year();
  // Subtracts in 64 bits, because a very large negative age would overflow an int. In 2030, age 10
  // gives the birth year 2020; whether this year's birthday has passed isn't considered.
  Analytics::SetBirthYear(static_cast<int>(std::int64_t{year} - *age));
  return Format("Cur Year: {0}\nAge now is {1}", year, *age);
}

std::string CMDSystemInfo(const CommandWords&) {
  const DeviceFacts& facts = Device::Facts();
  Report("Norvel Ver: " + Application::VersionText());
  Report(Format("Platform: {0}", facts.platform));
  Report("Language: " + facts.languageName);
  Report(Format("Level: {0} [{1}]", Scenes::Active().name, Scenes::Active().index));
  Report("Data Path: " + Files::ContentFolder().string());
  Report("Persistent Path: " + Files::PlayerFolder().string());
  for (const auto& [name, value] : Device::SystemInformation()) Report(name + " " + value);
  const Vec2 resolution = Quality::Shared().Resolution();
  Report("CurrentResolution: " + ToText(resolution.x) + " * " + ToText(resolution.y));
  Report("Dpi: " + ToText(facts.dotsPerInch));
  Report("Profiler.enabled = : " + ToText(false));
  MemoryCounter memory;
  memory.Update(0);
  // Bytes become kilobytes with grouped digits, so 2048000 bytes are shown as "2,000 kb".
  Report(Format("Total memory: {0:###,###,###,##0} kb", static_cast<float>(memory.monoMemory) / 1024));
  return "end.";
}

std::string CMDHelp(const CommandWords&) {
  const std::string rule = "--------------------------";
  std::string list = "Command List: \n" + rule + "\n";
  for (const auto& [name, help] : Console::Instance()->CommandHelp())
    list += help + "    [enter]> " + name + "\n";
  return list + rule;
}

// Without a number, the filter goes back to all types, although the reply says "bad argument".
std::string CMDShowMessageType(const CommandWords& words) {
  const auto type = NumberIn(words);
  Console::Instance()->Window().ShowOnly(type.value_or(ConsoleWindow::kAllTypes));
  if (!type) return "bad argument";
  return type == ConsoleWindow::kAllTypes ? "ALL" : Format("{0}", static_cast<Console::MessageType>(*type));
}

std::string CMDShowFPS(const CommandWords& words) {
  if (words.size() < 2) return "Type fps [0-3]";
  const auto mode = NumberIn(words);
  if (!mode) return "";
  Console& console = *Console::Instance();
  // Only 1, 2 and 3 show the counter. Any other number, such as 0 or 7, stores mode 0 and hides
  // it, so `fpsMode` never holds a mode outside 0 to 3 from here.
  const bool isShown = *mode >= 1 && *mode <= 3;
  console.fpsMode = isShown ? *mode : 0;
  isShown ? console.DrawFPS() : console.HideFPS();
  return "";
}

std::string CMDShowMemory(const CommandWords&) {
  Report("----------TEXTURE-----------");
  ReportSizes<Texture>("Texture", 100, [](const auto& picture) {
    // An estimate of four bytes per pixel, without mip levels or compression: 1024 x 1024 gives
    // 4mb. Starting with a std::size_t keeps the whole product out of int arithmetic.
    return std::size_t{4} * picture->Width() * picture->Height();
  });
  Report("----------Sound-----------");
  ReportSizes<AudioClip>("Sound", std::string::npos, [](const auto& clip) { return clip->Memory(); });
  return "end.";
}

std::string CMDStartAsyncLoging(const CommandWords&) {
  Console& console = *Console::Instance();
  // Read once before switching, because the reply must describe the change, and the console's
  // state is different afterwards.
  const bool isWriting = console.IsAsyncWritingLog();
  isWriting ? console.StopAsyncWriteLog() : console.StartAsyncWriteLog();
  return isWriting ? "Stop Async Log" : "Start Async Log";
}

std::string CMDEnableStackTrace(const CommandWords& words) {
  if (words.size() < 2) return "Type stack 1 or stack 0";
  // Any number except 0 turns the traces on. The setting keeps the number as typed, so "stack 5"
  // saves 5, while the console only gets true. A word that isn't a number changes nothing.
  if (const auto on = NumberIn(words)) {
    Console::Instance()->enableStackTrace = *on != 0;
    Settings::SetInt("enableStackTrace", *on);
  }
  return "";
}

std::string CMDCleanCache(const CommandWords&) {
  return "Cash Clean";  // there is no cache: the game's files contain everything
}

std::string CMDLocalizationEnable(const CommandWords& words) {
  // No number counts as 2, which takes the same path as any larger number: nothing changes and the
  // reply shows the current state.
  const int on = NumberIn(words).value_or(2);
  if (on < 2) {
    // Test mode is the opposite of localization, so 1 switches it off. Negative numbers disable
    // localization just as 0 does.
    Localization::SetTestMode(on != 1);
    return on == 1 ? "Localization is Active" : "Localization is Disable";
  }
  return std::string("Localization : Use argument (0 - disable, 1 - enable)\nLocalization ") +
         (Localization::TestMode() ? "disable" : "enable") + " now!";
}
