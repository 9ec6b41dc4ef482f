// The developers' console: lines by kind, commands by name, a window, log files and an overlay of figures.
// Made on first use.
#pragma once

#include "engine/base/log.h"
#include "engine/base/ordered_map.h"
#include "game/console/console_history.h"
#include "game/console/console_log_writer.h"
#include "game/console/console_message.h"
#include "game/console/console_window.h"
#include "game/console/figures_overlay.h"

class Console : public Component {
 public:
  using Message = ConsoleMessage;
  using MessageType = ConsoleMessage::Type;
  using Queue = std::deque<Message>;
  // Gets the words of the line, the command's own name first, and gives the reply; none shows as "<null>".
  using Handler = std::function<std::optional<std::string>(const std::vector<std::string>& words)>;

  static Console* Instance();  // none once the console has ended

  inline static bool isConsoleAllowed = false;  // else neither key nor fingers open the window
  static bool IsOpen();
  static void SetIsOpen(bool open);
  ConsoleWindow& Window() const { return *window; }

  static void Log(std::string_view message, MessageType messageType = MessageType::NORMAL);
  static void Log(std::string_view message, const std::string& customType,
                  Color color = Message::defaultColor);
  static void LogWarning(std::string_view message, const std::string& customType = {});
  static void LogError(std::string_view message, const std::string& customType = {});
  static void Clear();

  // The first registration of a name counts.
  static void RegisterCommand(const std::string& commandString, Handler commandCallback,
                              const std::string& CMD_Discribes);
  static void UnRegisterCommand(const std::string& commandString);
  void ExecCMDInputString(const std::string& inputCMD);
  const OrderedMap<std::string, std::string>& CommandHelp() const { return _cmdTableDiscribes; }

  ConsoleHistory _history;

  // Lines are kept for the whole process, up to 5,001 in each queue.
  static Queue& FindCustomQueue(const std::string& customType);
  void LogMessage(const Message& message);
  void ClearLog();

  void StartAsyncWriteLog() { writer.Start(); }
  void StopAsyncWriteLog() { writer.Stop(); }
  bool IsAsyncWritingLog() const { return writer.IsWriting(); }

  bool enableStackTrace = false;
  int fpsMode = 0;  // 1 frame rate, 2 with memory, 3 with the round trip too
  void DrawFPS() { overlay.Show(Owner()); }
  void HideFPS() { overlay.Hide(); }

 protected:
  void WhenCreated() override;
  void EachFrame() override;
  void WhenDestroyed() override;

 private:
  void Write(const Message& message);
  void HandleNorvelLog(::Log::Kind kind, const std::string& condition, const ::Log::StackTrace& stackTrace);

  inline static Ref<Console> _instance;
  inline static bool applicationIsQuitting = false;
  OrderedMap<std::string, Handler> _cmdTable;
  OrderedMap<std::string, std::string> _cmdTableDiscribes;
  Ref<ConsoleWindow> window;
  ConsoleLogWriter writer;
  FiguresOverlay overlay;
};
