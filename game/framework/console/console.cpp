/*
 * Keeps one console object alive across scenes and gathers the game's own messages and the
 * engine's log lines in it. Messages pass through Write, which stores them in a queue, then tells
 * the window and, while it runs, the file writer. A typed line goes through ExecCMDInputString,
 * which echoes it, looks up its first word among the registered commands and writes the reply. The
 * queues are static, so they outlive the console object.
 */
#include "game/framework/console/console.h"

#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "engine/storage/settings.h"

namespace {

// Write compares with > before it adds, so a full queue goes from 5,001 to 5,000 and back to
// 5,001.
constexpr std::size_t kMostLines = 5000;
constexpr Color kEngineLines{0.3882f, 0.7725f, 1, 1};

std::string StackBlock(const Log::StackTrace& stackTrace) {
  return "<i><color=#7F7F7F><size=9>" + stackTrace() + " </size> </color></i>";
}

OrderedMap<std::string, Console::Queue>& CustomQueues() {
  static OrderedMap<std::string, Console::Queue> queues;
  return queues;
}

}

Console* Console::Instance() {
  // Checked first, so that a late Log call during shutdown gets null instead of building a new
  // console.
  if (applicationIsQuitting) return nullptr;
  if (!_instance) _instance = Find<Console>();
  if (!_instance) {
    SceneObject& object = Create("(singleton) Lumbrel.Debuger.Console");
    _instance = &object.Add<Console>();
  }
  return _instance.Get();
}

void Console::WhenCreated() {
  _instance = this;
  KeepAcrossScenes(Owner());
  window = &Owner().Add<ConsoleWindow>();
  // The window must exist by now, because Write ends in window->WhenLogged.
  Write({"Lumbrel Console\nEnter> '?' For Help", MessageType::SYSTEM, Message::systemColor});
  enableStackTrace = Settings::GetInt("enableStackTrace") != 0;
  // SetHook returns the earlier hook only after the lambda has been made, so both share a pointer
  // that is filled afterwards. The earlier hook still gets each line first, and the check of self
  // skips a console that is gone.
  const auto previous = std::make_shared<::Log::Hook>();
  *previous = ::Log::SetHook([self = Ref<Console>(this), previous](::Log::Kind kind, const std::string& text,
                                                                   const ::Log::StackTrace& trace) {
    if (*previous) (*previous)(kind, text, trace);
    if (self) self->HandleNorvelLog(kind, text, trace);
  });
}

bool Console::IsOpen() {
  return _instance && _instance->window->IsOpen();
}
void Console::SetIsOpen(bool open) {
  if (Console* console = Instance()) console->window->SetOpen(open);
}

void Console::EachFrame() {
  writer.SwitchFileWhenFull();
  overlay.Refresh(fpsMode);
}

void Console::WhenDestroyed() {
  applicationIsQuitting = true;
  _instance = {};
  writer.Stop();
}

// --- lines ---

Console::Queue& Console::FindCustomQueue(const std::string& customType) {
  // Names are matched without regard to case, so "Net" and "net" share a queue, and an unknown
  // name gets a new one here.
  static Queue messages;
  return customType.empty() ? messages : CustomQueues()[ToLower(customType)];
}

void Console::Write(const Message& message) {
  Queue& queue = FindCustomQueue(message.customType);
  if (queue.size() > kMostLines) queue.pop_front();
  queue.push_back(message);
  LogMessage(message);
}

void Console::LogMessage(const Message& message) {
  window->WhenLogged();
  if (writer.IsWriting()) writer.Add(message.ToString());
}

void Console::ClearLog() {
  FindCustomQueue({}).clear();
  // This removes the custom queues themselves, so a reference to one from FindCustomQueue mustn't
  // be kept across this call.
  CustomQueues().Clear();
  window->ShowNewest();
}

void Console::Log(std::string_view message, MessageType messageType) {
  if (Console* console = Instance()) console->Write({message, messageType, Message::defaultColor});
}
void Console::Log(std::string_view message, const std::string& customType, Color color) {
  if (Console* console = Instance()) console->Write({message, MessageType::NORMAL, color, customType});
}
void Console::LogWarning(std::string_view message, const std::string& customType) {
  if (Console* console = Instance())
    console->Write({message, MessageType::WARNING, Message::warningColor, customType});
}
void Console::LogError(std::string_view message, const std::string& customType) {
  if (Console* console = Instance())
    console->Write({message, MessageType::ERROR, Message::errorColor, customType});
}
void Console::Clear() {
  if (Console* console = Instance()) console->ClearLog();
}

// Errors and exceptions always include a stack trace.
void Console::HandleNorvelLog(::Log::Kind kind, const std::string& condition,
                              const ::Log::StackTrace& stackTrace) {
  // Engine lines get the type NORVEL whatever their severity, which only the colour and the trace
  // still show. A warning with enableStackTrace off becomes its text and a line break, in yellow.
  const bool isError = kind == ::Log::Kind::Error || kind == ::Log::Kind::Exception;
  std::string line = condition + "\n";
  if (enableStackTrace || isError) line += StackBlock(stackTrace);
  const Color color = isError                        ? Message::errorColor
                      : kind == ::Log::Kind::Warning ? Message::warningColor
                                                     : kEngineLines;
  Write({line, MessageType::NORVEL, color});
}

// --- commands ---

void Console::RegisterCommand(const std::string& commandString, Handler commandCallback,
                              const std::string& CMD_Discribes) {
  Console* console = Instance();
  if (!console || console->_cmdTable.Contains(commandString)) return;
  console->_cmdTable.Set(commandString, std::move(commandCallback));
  console->_cmdTableDiscribes.Set(commandString, CMD_Discribes);
}

void Console::UnRegisterCommand(const std::string& commandString) {
  Console* console = Instance();
  if (!console) return;
  console->_cmdTable.Erase(commandString);
  console->_cmdTableDiscribes.Erase(commandString);
}

void Console::ExecCMDInputString(const std::string& inputCMD) {
  // " goss  12 " becomes {"goss", "12"}: extra spaces leave empty words, which are dropped so that
  // words[0] is the command.
  std::vector<std::string> words = Split(inputCMD, " ");
  std::erase(words, "");
  Write({words.empty() ? std::string() : inputCMD, MessageType::INPUT, Message::inputColor});
  if (words.empty() || !_cmdTable.Contains(words[0])) return;
  const Handler handler = _cmdTable.Get(words[0]);  // a copy, because a command may unregister itself
  // If the handler throws, neither the reply nor the history entry follows.
  Guarded(this, [&] {
    const std::optional<std::string> reply = handler(words);
    Write({reply.value_or("<null>"), MessageType::OUTPUT, Message::outputColor});
    _history.Add(inputCMD);
  });
}
