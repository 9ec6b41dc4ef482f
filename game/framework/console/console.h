// The developer console: messages, commands, a window, log files, and an overlay with statistics. Created on
// first use.
#pragma once

#include "engine/base/log.h"
#include "engine/base/ordered_map.h"
#include "game/framework/console/console_history.h"
#include "game/framework/console/console_log_writer.h"
#include "game/framework/console/console_message.h"
#include "game/framework/console/console_window.h"
#include "game/framework/console/figures_overlay.h"

class Console : public Component {
 public:
  using Message = ConsoleMessage;
  using MessageType = ConsoleMessage::Type;
  using Queue = std::deque<Message>;
  // Gets the words of the line, starting with the command's name, and returns the reply. Without a reply, the
  // console shows "<null>".
  using Handler = std::function<std::optional<std::string>(const std::vector<std::string>& words)>;

  static Console* Instance();  // null after the console has been destroyed

  inline static bool isConsoleAllowed = false;  // if false, no key or gesture opens the window
  static bool IsOpen();
  static void SetIsOpen(bool open);
  ConsoleWindow& Window() const { return *window; }

  static void Log(std::string_view message, MessageType messageType = MessageType::NORMAL);
  static void Log(std::string_view message, const std::string& customType,
                  Color color = Message::defaultColor);
  static void LogWarning(std::string_view message, const std::string& customType = {});
  static void LogError(std::string_view message, const std::string& customType = {});
  static void Clear();

  // Ignored if the name is already registered.
  static void RegisterCommand(const std::string& commandString, Handler commandCallback,
                              const std::string& CMD_Discribes);
  static void UnRegisterCommand(const std::string& commandString);
  void ExecCMDInputString(const std::string& inputCMD);
  const OrderedMap<std::string, std::string>& CommandHelp() const { return _cmdTableDiscribes; }

  ConsoleHistory _history;

  // Messages are kept until the game ends, up to 5,001 in each queue.
  static Queue& FindCustomQueue(const std::string& customType);
  void LogMessage(const Message& message);
  void ClearLog();

  void StartAsyncWriteLog() { writer.Start(); }
  void StopAsyncWriteLog() { writer.Stop(); }
  bool IsAsyncWritingLog() const { return writer.IsWriting(); }

  bool enableStackTrace = false;
  int fpsMode = 0;  // 1 frame rate, 2 also memory, 3 also the round-trip time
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
